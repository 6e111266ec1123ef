#pragma once

#include "engine/core/component.h"
#include "engine/render/distance_bands.h"
#include "engine/render/model.h"

namespace KelboGame::Streaming {

/// On the root of a cell: hides its small things where they would only be specks.
class WorldStreamCell final : public Engine::Component {
public:
    struct Surface {
        Engine::Ref<Engine::Render::Model> renderer;
        Engine::Vec3 center;
        float radius = 0;
        int hideBand = 5;    // 1 to 5: from there on it is hidden

        FIELDS(Surface, renderer, center, radius, hideBand)
    };

    // set in the scene
    std::vector<Surface> bakedSurfaces;    // in place of a search, when hasBakedCulling
    bool hasBakedCulling = false;
    std::vector<Engine::Ref<Engine::Render::Model>> occlusionBlockers;    // never hidden

    int HiddenCount() const;

    void Started() override;
    void LateFrame() override;
    void Destroyed() override;

private:
    Engine::Sequence Begin();
    std::vector<Surface> CollectSurfaces() const;
    void Track(const std::vector<Surface>& surfaces);
    void Changed(std::size_t surface, int band);
    void ApplyQuality();

    struct Kept {
        Engine::Ref<Engine::Render::Model> renderer;
        bool original;    // hidden before we came
        int hideBand;
    };
    std::vector<Kept> kept;    // in the order of the bands' places
    Engine::Render::DistanceBands group;
    int quality = -1;
    double nextCheck = 0;

public:
    FIELDS(WorldStreamCell, bakedSurfaces, hasBakedCulling, occlusionBlockers, HiddenCount)
};

}
