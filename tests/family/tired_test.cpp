#include "engine/core/job.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "tests/test_house.h"

#include <set>

using namespace KelboGame::Family;

/// At noon nobody may sleep, and at 22 h some don't want to: all ten at once, in their own house.
TEST(FamilyNpc, FindsRestAtAnyHour)
{
    constexpr float Tired = 0.2f, Rested = 0.5f;
    constexpr double Longest = 8 * 60, Step = 0.05;    // seconds
    const Engine::Restore atOnce(Engine::Jobs::atOnce, true);
    for (const double hour : {12, 22}) {
        SCOPED_TRACE(hour);
        House house;
        auto& life = *house.First<FamilyLife>();
        std::set<std::string> tired;
        for (const auto& member : life.actors) {
            member->object.SetActive(true);
            member->needs.energy = Tired;
            tired.insert(member->profile->actorId);
        }
        ASSERT_EQ(tired.size(), 10u);
        for (double t = 0; t < Longest && !tired.empty(); t += Step) {
            life.gameMinutes = hour * 60;    // as on the phone, where a long day has no evening
            house.Step(Step);
            for (const auto& member : life.actors)
                if (member->needs.energy >= Rested) tired.erase(member->profile->actorId);
        }
        EXPECT_EQ(tired, std::set<std::string>());
    }
}
