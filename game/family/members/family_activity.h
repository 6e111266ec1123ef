#pragma once

#include "game/spoken/family_activity.h"

/// How far members are with what they do.
namespace KelboGame::Family {

enum class FamilyPhase : std::int32_t {
    Travelling,    // to the approach of the held point, or to whoever is welcomed
    Aligning,      // turning, sitting or lying down there
    Active,
    Leaving,    // getting up, then to the point's exit
    Following,
    Talking,
    Waiting,    // for the next choice
    Yielding    // stepping aside
};

}
