#pragma once

#include <cstdint>

/// What members do and where one talks with them. Saves, scenes, profiles and dialogues hold these numbers.
namespace KelboGame::Family {

enum class FamilyActivity : std::int32_t { Desk, Walk, Leisure, Study, Garden, Rest, Meal, Drink, Privacy };

enum class FamilySpokenPlace : std::int32_t {
    Any,
    Hall,
    Kitchen,
    Room,
    Sofa,
    Television,
    Garden,
    Terrace,
    Balcony,
    Studio,
    Garage,
    Office,
    Following
};
enum class FamilySpokenMotion : std::int32_t { Any, Staying, Travelling };

}
