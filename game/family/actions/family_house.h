#pragma once

#include "engine/maths/vector.h"

#include <array>
#include <string>

namespace KelboGame::Family::Actions {

class FamilyDiningTable;

/// Where things are done in the family's house, in the world. Points to stand at lie on the floor.
class FamilyHouse {
public:
    static constexpr float Ground = 0.54f, First = 4.03f;    // heights of the floors

    static constexpr Engine::Vec3 WorktopStand{4.85f, Ground, 10.42f}, WorktopSpot{4.85f, 1.465f, 10.98f};
    static constexpr Engine::Vec3 PlateStand{3.65f, Ground, 10.42f}, PlateSpot{3.62f, 1.465f, 10.95f};
    static constexpr Engine::Vec3 HobStand{3.98f, Ground, 10.42f}, HobPoint{3.98f, 1.5f, 11.18f};
    static constexpr Engine::Vec3 CoffeeStand{1.52f, First, 3.19f};
    static constexpr Engine::Vec3 CoffeeTray{0.9f, 4.987f, 3.19f};    // of the machine: cups are filled there

    /// The way of a walk through the house. Its second point is outside, its fourth in the garden.
    static constexpr std::array<Engine::Vec3, 5> Tour{
        {{7.1f, Ground, 7.25f}, {8, 0.05f, -6.2f}, {5.8f, 0.05f, -8}, {3, 0.07f, -4.6f}, {7.1f, Ground, 6.4f}}};

    static FamilyDiningTable* Dining();    // may be none
    static bool SameFloor(Engine::Vec3 a, Engine::Vec3 b);
    static std::string FloorName(float height);
};

}
