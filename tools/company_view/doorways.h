#pragma once

#include "engine/maths/vector.h"

#include <optional>
#include <span>

namespace Engine {
class World;
}
namespace KelboGame::Family {
class FamilyActivityPoint;
class FamilyLife;
class FamilyNpc;
}

/// Tavren stands in every door of the house, and somebody wants to get through.
class Doorways {
public:
    Doorways(Engine::World& world, KelboGame::Family::FamilyLife& life) : world(world), life(life) {}
    bool Pass();    // with a table; false where he holds somebody up for long

private:
    struct Door {
        Engine::Vec3 at, before;    // where he stands; where the other one begins
    };
    std::optional<Door> DoorOn(std::span<const Engine::Vec3> way) const;
    float Width(Engine::Vec3 at, Engine::Vec3 along) const;
    double Takes(KelboGame::Family::FamilyNpc& member, const Door& door, KelboGame::Family::FamilyActivityPoint& goal,
                 bool stands);

    Engine::World& world;
    KelboGame::Family::FamilyLife& life;
};
