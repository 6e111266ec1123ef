#include "engine/maths/random.h"
#include "game/family/household/family_life.h"
#include "tools/company_view/doorways.h"
#include "tools/company_view/outing.h"
#include "tools/unseen_house.h"

#include <iostream>

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr const char* Help = R"(What the player sees of whoever comes along, and whom he keeps from passing.
    company-view [MEMBER [SEED]]
The member walks with Tavren, who halts and looks round in the house, the yard and the street: how long its head is before
the lens. Then he stands in doors, and the family wants to pass. Fails where either takes too long.
)";

}

int main(int count, char** arguments)
{
    if (count > 1 && arguments[1][0] == '-') return std::cerr << Help, 2;
    Dice = Random(count > 2 ? std::stoul(arguments[2]) : 1);
    UnseenHouse world;
    auto* life = world.First<Family::FamilyLife>();
    if (!life) return std::cerr << "the scene has no household\n", 1;
    for (int i = 0; i < 600; i++) world.Step(1 / 60.);    // until all rooms are there
    life->AutoConversations = false;
    const bool alone = Outing(world, *life, count > 1 ? arguments[1] : "dorwenna").Walk();
    const bool passed = Doorways(world, *life).Pass();
    return !(alone && passed);
}
