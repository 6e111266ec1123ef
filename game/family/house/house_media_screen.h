#pragma once

#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::House {

/// Screens that show a moving picture while somebody sits at their desk, and a dim still one otherwise. They rest while
/// the camera can't see them.
class HouseMediaScreen final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Render::Model>> screens;
    Engine::Ref<Engine::Render::Camera> viewer;       // none: the main one
    Engine::Ref<Family::FamilyActivityPoint> desk;    // none: somebody always sits there
    Engine::Vec3 outward{0, 0, -1};
    int columns = 8, rows = 8;    // frames of their picture, from its top left corner on
    float framesPerSecond = 12;
    float range = 12;         // metres
    float phaseOffset = 0;    // seconds

    bool Animating() const { return animating; }
    int ShownFrame() const { return std::max(appliedFrame, 0); }

    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    bool InSight() const;
    bool Occupied() const;
    void Apply(int frame, float light);

    bool animating = false, visible = false;
    double nextVisibility = 0;    // unscaled
    float clock = 0;
    int appliedFrame = -1;
    float brightness = -1;

public:
    FIELDS(HouseMediaScreen, screens, viewer, desk, outward, columns, rows, framesPerSecond, range, phaseOffset,
           Animating, ShownFrame)
};

}
