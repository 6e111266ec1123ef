#pragma once

#include "game/challenges/poses/sports_motions.h"

namespace KelboGame::Challenges {

/// Somebody who stands ready, then sends a ball off. It stands beside his figure and brings the motions along.
class SportsShotPose : public Engine::Component {
public:
    void ResetPose();    // he stands ready again

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override { animator = object.Get<Engine::Animation::Figure>(); }
    void Enabled() override { motions = {*animator, ready}; }
    void Frame() override;
    void Disabled() override;

protected:
    explicit SportsShotPose(const char* ready) : ready(ready) {}
    void Begin(const char* clip, float fade);    // seconds

    Engine::Ref<Engine::Animation::Figure> animator;
    float timer = -1;    // seconds since the shot began; below 0 there is none

private:
    const char* const ready;    // the clip
    SportsMotions motions;
};

}
