#include "engine/maths/ground.h"
#include "game/family/tasks/family_action_tasks.h"

#include "tests/family/household.h"

using namespace Engine;
using KelboGame::Family::Actions::FamilyActionTasks;
using KelboGame::Family::Actions::FamilyTask;
using KelboGame::Family::Actions::FamilyTaskQueue;

namespace {

void Send(FamilyNpc& member, Vec3 there)
{
    const auto task = std::make_shared<FamilyTask>("go");
    const auto spot = [there](FamilyNpc& m) { return FamilyActionTasks::FreeSpot(m, there, Forward, 0); };
    FamilyActionTasks::Go(*task, "there", FamilyActionTasks::WhileFree(spot), false, 0.2f, 30);
    FamilyActionTasks::Wait(*task, 30);
    ASSERT_TRUE(FamilyTaskQueue::Of(member).Queue(task));
}

}

TEST(Errand, LeadsThroughANarrowDoorInWhichTavrenStands)
{
    Household house;
    house.Solid({-7.5f, 1, 0}, {14, 2, 0.3f});
    house.Solid({7.5f, 1, 0}, {14, 2, 0.3f});
    FamilyNpc& dadi = house.Member("dadi", house.Place("home", FamilyActivity::Leisure, {0, 0, -3}));
    house.man.SetPosition({});
    house.Open();
    Send(dadi, {0, 0, 3});
    for (int i = 0; i < 15 * 60; i++) house.Step(house.Frame);
    EXPECT_LT(Distance(dadi.object.Position(), {0, 0, 3}), 0.4f);
    EXPECT_EQ(FamilyTaskQueue::Of(dadi).FailedTasks, 0);
}

TEST(Errand, LeadsOutFromBehindAnArmchair)
{
    Household house;
    house.Solid({0, 0.43f, 0}, {0.8f, 0.85f, 0.8f});
    house.Solid({0.75f, 0.3f, 0.6f}, {0.3f, 0.6f, 0.7f});    // a low table beside it
    house.Solid({0, 1, 1.01f}, {8, 2, 0.12f});               // the plan has no floor before this wall, only beyond it
    FamilyNpc& dadi = house.Member("dadi", house.Place("home", FamilyActivity::Leisure, {0.3f, 0, 0.67f}));
    house.Open();
    Send(dadi, {0, 0, -3});
    for (int i = 0; i < 15 * 60; i++) house.Step(house.Frame);
    EXPECT_LT(Distance(dadi.object.Position(), {0, 0, -3}), 0.4f);
    EXPECT_EQ(FamilyTaskQueue::Of(dadi).FailedTasks, 0);
}

TEST(Errand, OfSeveralToOnePlaceEachFindsRoom)
{
    Household house;
    std::vector<FamilyNpc*> all;
    for (const char* id : {"dadi", "papa", "neka", "mirvan"}) {
        const float side = 1.5f * float(all.size());
        all.push_back(&house.Member(id, house.Place(id, FamilyActivity::Leisure, {side, 0, -4})));
    }
    house.Open();
    for (FamilyNpc* member : all) Send(*member, {0, 0, 3});
    for (int i = 0; i < 15 * 60; i++) house.Step(house.Frame);
    for (FamilyNpc* member : all) {
        EXPECT_LT(Distance(member->object.Position(), {0, 0, 3}), 2);
        EXPECT_GT(FamilyTaskQueue::Of(*member).RoomAt(member->object.Position()), 0.5f);
    }
}
