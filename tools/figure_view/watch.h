#pragma once

#include "tools/figure_view/flesh.h"

#include <functional>

/// Follows feet, knees and hands through an act, and notes what a viewer would dislike.
class Watch {
public:
    using Ground = std::function<float(Engine::Vec3)>;    // height below a point

    Watch(const Engine::Animation::Figure& figure, const Flesh& flesh, Ground ground);

    void Look(float seconds);    // after each frame
    void Draw(Sketch& sketch) const;

    float slid = 0;                                // metres that a point of a sole moved at most while it stood
    float sunk = 0;                                // metres that a sole went below the ground
    float knee = 0;                                // degrees a second, squared, in 1000s: how hard a knee snapped
    float inside = 0;                              // metres that a hand went into trunk or legs
    float slidAt = 0, kneeAt = 0, insideAt = 0;    // seconds

private:
    struct Sole {
        Engine::Object* bone;
        Engine::Vec3 offset;
        Engine::Vec3 touched, now;
        bool stands = false;
    };
    struct Streak {
        Engine::Vec3 from, to;
    };

    const Engine::Animation::Figure& figure;
    const Flesh& flesh;
    const Ground ground;
    std::vector<Sole> soles;
    std::vector<Streak> streaks;
    Engine::Quat knees[2];
    float speeds[2] = {};
    std::vector<Engine::Vec3> buried;
    float time = 0;
    int looks = 0;
};
