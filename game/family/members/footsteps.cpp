#include "game/family/members/footsteps.h"

#include <algorithm>
#include <utility>

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Stride = 1, InStep = 0.7f;            // metres between two of them; to one
constexpr float LongestDetour = 6, MostDetour = 2;    // metres; times his way

}

void Footsteps::Note(Vec3 player)
{
    if (steps.empty() || Distance(steps.back(), player) > Stride) steps.push_back(player);
}

void Footsteps::BeginAt(Vec3 place) { steps.assign(1, place); }

std::optional<Vec3> Footsteps::Next(Vec3 here)
{
    const auto reached = [here](Vec3 step) { return Distance(step, here) < InStep; };
    steps.erase(steps.begin(), std::find_if(steps.rbegin(), steps.rend(), reached).base());
    return steps.empty() ? std::nullopt : std::optional(steps.front());
}

float Footsteps::Metres(Vec3 here, Vec3 goal) const
{
    float metres = 0;
    for (const Vec3 step : steps) metres += Distance(std::exchange(here, step), step);
    return metres + Distance(here, goal);
}

bool LeadsAstray(float planned, float his) { return planned > LongestDetour + MostDetour * his; }

}
