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
    /// From where a thing so high above that place shows whole, at best with `behind` behind it. None: walls hide it.
    static std::optional<Engine::Place> Find(const Character::OrbitCamera& orbit, Engine::Vec3 ground, float high,
                                             Engine::Vec3 behind);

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
