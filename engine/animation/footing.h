#pragma once

#include "engine/animation/rig.h"

#include <functional>

namespace Engine::Animation {

/// The ground below a point.
struct Ground {
    float height = 0;
    Vec3 normal = Up;
};
using FindGround = std::function<Ground(Vec3 from)>;

/// Keeps feet where they stand while clips fade, the body turns or the game carries it along, and puts them on stairs
/// and slopes. A foot that was left behind takes a small step.
class Footing {
public:
    /// What a foot would do by itself in this frame, in the world.
    struct Wish {
        Place ankle;
        std::array<Vec3, 3> sole;    // below heel, ball and toes
        float height = 0;            // of the lowest one above the figure's floor
        bool led = false;            // by a goal
        float grip = 0;              // told by Plant: 1 while it stands
    };

    /// Moves the ankles.
    void Plant(std::array<Wish, 2>& wishes, float floor, const FindGround& ground, float seconds);
    void Forget() { known = false; }    // the figure was unseen or jumps elsewhere

private:
    struct Foot {
        Wish wish;           // of the last frame
        Vec3 off;            // from there to where the foot is shown
        float yaw = 0;       // degrees, likewise
        float astray = 0;    // seconds that it has stood wrongly under a resting body
        float step = 1;      // share done of a small step that starts at:
        Vec3 stepOff;
        float stepYaw = 0;
        Ground ground;
    };
    static void Stay(Foot& foot, const Wish& now, float seconds);
    static void Step(Foot& foot, const Foot& other, float seconds);
    void Settle(Foot& foot, Wish& wish, float floor, const FindGround& find, float seconds) const;

    Foot feet[2];
    bool known = false;
};

}
