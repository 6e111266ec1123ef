#pragma once

#include "engine/render/lightmaps.h"
#include "engine/render/model.h"

namespace KelboGame::Shell {

using Textures = std::vector<Engine::Asset<Engine::Render::LightPicture>>;

/// A model and its piece of one of the component's lightmaps.
struct LightmapBinding {
    Engine::Ref<Engine::Render::Model> renderer;
    int map = 0;
    Engine::Vec2 scale{1, 1}, offset;

    bool Fits(std::size_t maps) const { return renderer && map >= 0 && std::size_t(map) < maps; }
    void Bind(std::size_t first = 0) const;    // the component's own first lightmap

    FIELDS(LightmapBinding, renderer, map, scale, offset)
};

/// The light that was baked for a scene: lightmaps, in place of whatever is there.
class MobileBakedLighting final : public Engine::Component {
public:
    Textures colors, directions;
    std::vector<LightmapBinding> bindings;    // models of scenes that come later bring their own

    bool Apply();    // false: something is missing, and nothing has changed

    static constexpr int Order = -7000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(MobileBakedLighting, colors, directions, bindings)
};

}
