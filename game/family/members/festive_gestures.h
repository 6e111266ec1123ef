#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Family {

/// What somebody's hands do at the fireworks: now and then they wave, at a burst they clap, and children throw their arms
/// up. For a pose pass.
class FestiveGestures {
public:
    struct Person {
        Engine::Place feet;
        float head = 1.5f;      // metres above them
        float offset = 1.7f;    // seconds: nobody waves in step with another one
        bool child = false, speaks = false;
    };

    void Cheer(double from, double until) { begins = from, ends = until; }    // game time
    void Pose(Engine::Animation::Figure& figure, const Person& person, double now) const;

private:
    void Wave(Engine::Animation::Goals& goals, const Person& person, float now) const;
    void Clap(Engine::Animation::Goals& goals, const Person& person, float now, float weight) const;
    void ThrowArmsUp(Engine::Animation::Goals& goals, const Person& person, float now, float weight) const;

    double begins = 0, ends = 0;
};

}
