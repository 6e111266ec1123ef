#pragma once

#include "game/family/tasks/posture.h"

namespace KelboGame::Family {

/// What arms and upper body do in a workout and at a turn on the spot. Seconds count from the begin of each part.
namespace Exercise {

constexpr float SquatDown = 0.75f;    // seconds; the clip "crouch" brings the body down

Posture Stretch(float t, bool elder);
Posture Squat();
Posture JumpingJack(float t);
Posture CatchBreath(float t);

constexpr float SpinSeconds = 1.4f;
float SpinAt(float t);    // degrees
Posture Spin();

}

}
