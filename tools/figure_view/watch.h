#pragma once

#include "tools/figure_view/flesh.h"

#include <functional>

/// Follows feet, knees and hands through an act, and notes what a viewer would dislike.
class Watch {
public:
    using Ground = std::function<float(Engine::Vec3)>;    // height below a point

    Watch(const Engine::Animation::Figure& figure, const Flesh& flesh, Ground ground);

    void Look(float seconds);    // after each frame
    void LookAtCup(const Engine::Object& cup, float radius, float length);
    void Draw(Sketch& sketch) const;

    int Tell(const char* act) const;    // prints what was measured and gives the number of faults

private:
    struct Sole {
        Engine::Object* bone;
        Engine::Vec3 offset;
        Engine::Vec3 touched, now;
        float since = 0, under = 0;    // seconds
        bool stands = false;
    };
    struct Streak {
        Engine::Vec3 from, to;
    };

    /// The worst of something, and when.
    struct Worst {
        float value = 0, at = 0;
        void Meet(float other, float time)
        {
            if (other > value) value = other, at = time;
        }
    };
    Worst slid;      // metres that a point of a sole moved while it stood
    Worst sunk;      // metres that a sole went below the ground
    Worst knee;      // degrees a second, squared, in thousands: how hard it snapped
    Worst arm;       // degrees a second that any joint of an arm turned
    Worst inside;    // metres that a hand or an elbow went into trunk or legs
    Worst inCup;     // metres that a hand went into the cup that it holds

    const Engine::Animation::Figure& figure;
    const Flesh& flesh;
    const Ground ground;
    std::vector<Sole> soles;
    std::vector<Streak> streaks;
    Engine::Quat knees[2], arms[6];
    float speeds[2] = {};
    std::vector<Engine::Vec3> buried;
    float time = 0;
    int looks = 0;
};
