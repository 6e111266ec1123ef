#pragma once

#include "game/character/moment.h"

#include <optional>

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Festival {

/// What somebody sees who stands far off and looks up: the sky above a place, and the people and houses below it. It lasts
/// until the player looks round or walks.
class FarSight {
public:
    struct Scenery {
        Engine::Vec3 ground;
        float high;             // metres above it: what must show whole
        Engine::Vec3 behind;    // what stands behind it at best
        bool eitherSide;        // or well before it, but never beside it
    };
    /// None: walls hide it from everywhere.
    static std::optional<Engine::Place> Find(const Character::OrbitCamera& orbit, const Scenery& scenery);

    FarSight(Character::OrbitCamera& orbit, const Engine::Place& from);
    ~FarSight();
    bool Left();    // he wants to see something else

private:
    Character::TakenOver taken;
    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<Engine::Render::Camera> camera;
    float fieldOfView;
};

}
