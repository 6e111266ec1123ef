#pragma once

#include "game/challenges/poses/sports_shot_pose.h"

namespace KelboGame::Challenges {

/// A throw at the hoop: the ball before the chest, then over the head, then away.
class SportsThrowPose final : public SportsShotPose {
public:
    static constexpr float Release = 0.45f;    // seconds until the ball leaves his hands

    SportsThrowPose() : SportsShotPose("Before the throw") {}
    void Throw() { Begin("Throw", 0.08f); }

    Engine::Vec3 HoldPosition() const;       // of the ball's middle, in the world
    Engine::Vec3 ReleasePosition() const;    // from where it flies
    bool Released() const { return timer >= Release; }
    void Pose(int layer) override;

    FIELDS(SportsThrowPose, Released)
};

}
