#pragma once

#include "engine/maths/rotation.h"

namespace KelboGame::Family::Actions {

class FamilyArmIK;

/// One bite from the plate to the mouth and back.
struct Bite {
    static constexpr float Seconds = 1.9f;
    static constexpr int Count = 5;    // to a plate

    /// How far the spoon is on its way to the mouth; phase: share of the bite.
    static float Raised(float phase)
    {
        if (phase < 0.35f) return 0;
        if (phase < 0.6f) return Engine::Smooth((phase - 0.35f) * 4);
        return phase < 0.75f ? 1 : 1 - Engine::Smooth((phase - 0.75f) * 4);
    }
};

/// One drink: the cup goes up, is sipped from and comes down again.
struct Sip {
    static constexpr float Seconds = 4.6f, Lifted = 0.7f, Lowers = 3.8f, Lowering = 0.3f;

    float raised = 0;                     // share of the way to the lips
    float tilt = 0, yaw = 0, chin = 0;    // degrees

    static Sip At(float t)
    {
        const float sips =
            Engine::Smooth((t - Lifted) * 2) * Engine::Smooth((Lowers - t) * 2);    // begins and ends softly
        const float gulp = sips * (0.5f + 0.5f * std::sin((t - Lifted) * 2.9f));
        const float raised = t < Lifted   ? Engine::Smooth(t / Lifted)
                             : t < Lowers ? 1
                                          : 1 - Engine::Smooth((t - Lowers) / (Seconds - Lowers));
        return {raised, raised * (32 + 26 * gulp), raised * 30, raised * (5 + 10 * gulp)};
    }
};

/// A spoon between plate and mouth.
struct Spoon {
    Engine::Vec3 bowl, way;    // where it is, and where its end points

    static Spoon At(const FamilyArmIK& body, Engine::Vec3 food, float t);    // seconds since the first bite
    Engine::Quat Rotation() const;    // y along it, and what lies in it does not fall out
    Engine::Vec3 Grip() const { return bowl - way * 0.09f; }
};

// Where a hand grips a cup.
Engine::Quat TiltedCup(const FamilyArmIK& body, float tilt);
Engine::Vec3 CupAtLips(const FamilyArmIK& body, Engine::Quat cup, float radius, float above);    // above: up to the rim
Engine::Vec3 LoweredCup(const FamilyArmIK& body);                                                // before the chest

}
