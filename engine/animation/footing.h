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
        bool stands = false;         // told by Plant
    };

    /// Moves the ankles.
    void Plant(std::array<Wish, 2>& wishes, Vec3 root, const FindGround& ground, float seconds);
    void Forget() { known = false; }    // the figure was unseen or jumps elsewhere

private:
    struct Foot {
        Wish wish;    // of the last frame
        Vec3 off;     // from there to where the foot is shown
        Vec3 speed;
        float yawSpeed = 0;
        bool stands = false;
        float yaw = 0;           // degrees, likewise
        float astray = 0;        // seconds that it has stood wrongly under a resting body
        bool hurries = false;    // through the air, back to its clip
        float step = 1;          // share done of a small step:
        Vec3 from;
        float heading = 0;
        Place to;
        float lift = 0;    // metres above the ground, at least
        Vec3 speedOn;      // m/s, over the ground
        Ground ground;
    };
    static void Stay(Foot& foot, const Wish& now, float seconds);
    static void Step(Foot& foot, const Foot& other, float pace, float seconds);
    void Settle(Foot& foot, Wish& wish, float rise, const FindGround& find, float seconds) const;

    Foot feet[2];
    Vec3 stood;    // the figure, in the last frame
    bool known = false;
};

}
