#pragma once

#include "engine/core/object.h"
#include "engine/maths/vector.h"

namespace KelboGame::Family::Actions {

/// What is hot steams: a pot on the hob, a cup of tea. From that height above it, and so wide.
void LetSteam(Engine::Object& hot, float high, float wide, float seconds);

inline constexpr const char* SteamPart = "Steam";    // the child that does

}
