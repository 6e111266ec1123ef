#pragma once

#include "game/character/orbit_camera.h"

namespace KelboGame::Festival {

/// Turns the player's eyes to what he has lit: to the lawn while it burns there, and up when a shell has left. He may look
/// elsewhere at any time.
class FireworkSight {
public:
    using Sight = Character::OrbitCamera::Sight;

    /// So that `fire` stands in the middle of the picture, and he beside it.
    static Sight OnTheLawn(const Character::OrbitCamera& orbit, Engine::Vec3 fire, float yaw);

    void Lit(Character::OrbitCamera* orbit, Engine::Vec3 fire);                    // while he stands wherever he was
    void Rises(Character::OrbitCamera* orbit, Engine::Vec3 from, double until);    // then the sky is dark again
    void Frame(bool burns, double now);
    bool Holds() const { return burning && orbit && orbit->Shows(); }    // his eyes are still there

private:
    Sight InTheSky() const;

    Engine::Ref<Character::OrbitCamera> orbit;
    std::optional<Engine::Vec3> rose;    // a shell, from there, and he hasn't looked up yet
    double darkAt = INFINITY;
    bool burning = false;
};

}
