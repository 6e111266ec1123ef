#pragma once

#include <cstdint>

/// What members do and how far they are with it. Saves, scenes and profiles hold these numbers.
namespace KelboGame::Family {

enum class FamilyActivity : std::int32_t { Desk, Walk, Leisure, Study, Garden, Rest, Meal, Drink, Privacy };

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
