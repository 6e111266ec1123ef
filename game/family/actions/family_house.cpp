#include "game/family/actions/family_house.h"

#include "engine/maths/ground.h"
#include "game/family/actions/family_dining_table.h"

namespace KelboGame::Family::Actions {

namespace {

constexpr float Storey = 1.6f;    // metres between what counts as two floors

}

FamilyDiningTable* FamilyHouse::Dining() { return FamilyDiningTable::Current(); }

bool FamilyHouse::SameFloor(Engine::Vec3 a, Engine::Vec3 b) { return HeightBetween(a, b) < Storey; }

std::string FamilyHouse::FloorName(float height)
{
    return height < -1 ? "basement" : height < 2.5f ? "ground" : height < 6 ? "first" : "terrace";
}

}
