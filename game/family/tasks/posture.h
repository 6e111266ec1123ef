#pragma once

#include "engine/maths/vector.h"
#include "game/family/actions/hand_pose.h"

#include <optional>

namespace KelboGame::Family {

/// How somebody holds arms and upper body at one moment of a gesture, a dance or a chore. Metres are those of a person
/// of Tavren's size.
struct Posture {
    enum class From { Shoulder, Chest, Head, Feet };

    /// Directions are those of the arm's owner: x outwards to its own side, y up, z ahead.
    struct Hand {
        From from = From::Shoulder;
        Engine::Vec3 at;    // where the wrist is, seen from there
        Actions::HandPose shape = Actions::HandPose::Open;
        Engine::Vec3 fingers, palm;                 // where they look
        float blend = 0.3f;                         // seconds until the hand is there
        Engine::Vec3 elbow{0.3f, -0.5f, -0.25f};    // where it looks, seen from the shoulder
        std::optional<Engine::Vec3> thing = {};     // in the world: the hand goes to it, and `at` is beside it
        float share = 1;                            // how far it goes
    };

    std::optional<Hand> right, left;                 // none: as the animation has it
    float bow = 0, lean = 0, twist = 0, chin = 0;    // degrees: ahead, to the right, to the right, up
    float smile = 0;                                 // share; above 1 a laugh
    int way = 0;    // another number: the hands go there anew, in their time, and don't just follow

    static Posture Both(const Hand& hand) { return {hand, hand}; }
    static Hand OnHip()
    {
        return {From::Feet, {0.2f, 0.98f, -0.03f}, Actions::HandPose::Open, {0, -0.6f, -0.4f}, {-1, 0, 0},
                0.3f,       {0.5f, 0, -0.15f}};
    }
};

/// Directions of hands.
namespace OwnWays {
inline constexpr Engine::Vec3 Out{1, 0, 0}, In{-1, 0, 0}, Up{0, 1, 0}, Down{0, -1, 0}, Ahead{0, 0, 1}, Back{0, 0, -1};
}

}
