#pragma once

#include "game/character/orbit_camera.h"
#include "game/festival/far_sight.h"

namespace KelboGame::Festival {

/// Turns the player's eyes to what he has lit: to the lawn while it burns there. What bursts in the sky he sees from afar,
/// or looks up to it with his phone in hand. He may look elsewhere at any time.
class FireworkSight {
public:
    using Sight = Character::OrbitCamera::Sight;

    /// So that `fire` stands in the middle of the picture, and he beside it.
    static Sight OnTheLawn(const Character::OrbitCamera& orbit, Engine::Vec3 fire, float yaw);

    void Lit(Character::OrbitCamera* orbit, Engine::Vec3 fire);    // while he stands wherever he was
    struct Shell {
        Engine::Vec3 from;
        float high = 0;             // metres, where it bursts
        Engine::Vec3 fan;           // the way in which others fly beside it, or none
        double until = INFINITY;    // then the sky is dark again
    };
    void Rises(Character::OrbitCamera* orbit, const Shell& shell);
    void Frame(bool burns, bool busy, double now);
    void End() { far.reset(), rose.reset(); }
    bool Holds() const { return far || (burning && orbit && orbit->Shows()); }    // his eyes are still there

    Engine::Vec3 Home;    // what stands well behind a firework

private:
    Sight InTheSky(const Shell& shell) const;
    void LookUp(bool busy);
    void LeaveSky(double now);

    Engine::Ref<Character::OrbitCamera> orbit;
    std::optional<Shell> rose;    // and he hasn't looked up yet
    std::optional<FarSight> far;
    double darkAt = INFINITY, levelAt = INFINITY;
    bool burning = false;
};

}
