/*
 * Keeps the clock of one shot: it starts at 0 together with its clip, grows by the frame time, and
 * returns to -1 when he stands ready or is disabled.
 */
#include "game/challenges/poses/sports_shot_pose.h"

namespace KelboGame::Challenges {

void SportsShotPose::Begin(const char* clip, float fade)
{
    timer = 0;
    animator->Fade(clip, fade);
}

void SportsShotPose::ResetPose()
{
    // Without a running shot nothing fades, so a repeated call does not start the ready clip
    // again.
    if (std::exchange(timer, -1.f) >= 0) animator->Fade(ready, 0.2f);
}

void SportsShotPose::Frame()
{
    if (timer >= 0) timer += Clock().Delta();
}

void SportsShotPose::Disabled()
{
    timer = -1;
    motions = {};
}

}
