#pragma once

#include "game/challenges/poses/sports_shot_pose.h"

namespace KelboGame::Challenges {

/// A penalty kick: one long step to the ball, 1.1 m ahead, the right leg swings through it, and he steps back.
class SportsKickPose final : public SportsShotPose {
public:
    static constexpr float Contact = 0.38f;    // seconds until his foot meets the ball
    Engine::Vec3 ball;                         // its middle as it lies there, in the world

    SportsKickPose() : SportsShotPose("Before the kick") {}
    void Kick() { Begin("Kick", 0); }
    void Pose(int layer) override;

    FIELDS(SportsKickPose, ball)
};

}
