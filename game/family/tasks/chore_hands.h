#pragma once

#include "game/family/tasks/posture.h"

namespace KelboGame::Family {

/// Where the hands are at chores. Points are those of the world, seconds count from the begin of the step. What hands do
/// while they wipe the floor, water plants, press a button or telephone is up to the clips.
namespace Chores {

Posture FilmsWithPhone();
Posture SmoothsSheet(Engine::Vec3 sheet, float t);    // the nearest of the bed that he reaches
Posture SetsDownBowl(Engine::Vec3 bowl);
Posture Strokes(Engine::Vec3 back);    // wherever the hand is by now
Posture Wakes(Engine::Vec3 shoulder, float bow, float t);
constexpr Engine::Vec3 BesideShoulder{0, 0.05f, -0.07f};    // the wrist: right, up, ahead
constexpr float ShoulderFirst = -35;                        // degrees of twist
/// With a ladle, which is held at this point of its model and stands as upright as the cook.
Posture Stirs(Engine::Vec3 pot, float t);
constexpr Engine::Vec3 LadleGrip{0.028f, 0.2224f, -0.132f};
Posture AimsRemote(Engine::Vec3 way);    // to the fitting, as the person himself sees it
Posture Telephones();
float CanTilts(float t);    // degrees, at each run of the clip "watering"

}

}
