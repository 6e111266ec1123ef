#pragma once

#include "game/town/world/city_road_router.h"

#include <span>

namespace KelboGame::Town {

/// What one is told on the way. It holds for the place where it was asked.
struct CityGuidance {
    std::string instruction, icon;

    bool operator==(const CityGuidance&) const = default;
};

/// From the first point of a way along the roads: the next turn, or what else matters first.
CityGuidance Guide(std::span<const Engine::Vec2> way, CityRoadRouter::Gaps gaps, float heading, float kph);

float LengthOf(std::span<const Engine::Vec2> way);    // metres
std::string FormatDistance(float metres);             // "145 m", "1.2 km"

}
