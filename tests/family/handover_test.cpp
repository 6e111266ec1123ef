#include "household.h"

#include <set>

#include "game/family/actions/family_house.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/house/house_thing.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/family_task_queue.h"

using namespace KelboGame::Family::Actions;
using Engine::Distance;
using Engine::Object;
using Engine::Ref;
using Engine::Vec3;
using KelboGame::House::HouseThing;
using Kind = FamilyPlayerActions::OfferKind;
using Tasks = FamilyActionTasks;

namespace {

/// Somebody of the family and the player near worktop and hob. Watches all things that hands can hold.
class Handover : public Household {
public:
    explicit Handover(const std::string& giver = "dadi", const std::string& another = "")
        : giver(Member(giver, Place("home", FamilyActivity::Leisure, {3, FamilyHouse::Ground, 8})))
    {
        if (!another.empty()) second = Member(another, Place("else", FamilyActivity::Leisure, {6, FamilyHouse::Ground, 5}));
        Solid({0, FamilyHouse::Ground / 2, 0}, {30, FamilyHouse::Ground, 30});
        Open();
        man.SetPosition({4.4f, FamilyHouse::Ground, 7});
        for (const auto& item : Tasks::Items)
            if (item.from != Vec3{}) Lay(FamilyActionLibrary::Get()->*item.thing);
        Run(0.5);
        actions = FamilyPlayerActions::Get(&life);
    }

    void Lay(const std::string& thing)
    {
        Object& object = Create("Lies");
        object.SetPlace({{6, FamilyHouse::Ground + 0.42f, 7}, Engine::Turn(90, Engine::Right)});
        object.Add<HouseThing>().thing = thing;
    }
    HouseThing* Lying(const std::string& thing) { return HouseThing::Find(*this, "Props/" + thing); }

    /// Steps until that is so; false when it never is. Keeps the largest jump of a thing, in metres a frame.
    bool Until(const std::function<bool()>& so, double longest = 60)
    {
        for (int i = 0; i < int(longest / Frame) && !so(); i++) {
            Step(Frame);
            Watch();
        }
        return so();
    }
    bool Press(const std::string& label)
    {
        const auto offered = [&] {
            return std::ranges::find(actions->Prompts(), label, &FamilyPlayerActions::Prompt::label);
        };
        if (!Until([&] { return offered() != actions->Prompts().end(); })) return false;
        return offered()->act(), true;
    }
    bool Idle() const { return !FamilyTaskQueue::Of(giver).TaskActive(); }
    std::string Step() const { return FamilyTaskQueue::Of(giver).TaskStep(); }
    using Household::Step;

    std::vector<Object*> Things() const
    {
        std::vector<Object*> things;
        for (const auto& root : man.InScene().Roots())
            if (Handled.contains(root->name)) things.push_back(root.get());
        return things;
    }

    const std::set<std::string> Handled{"glass-of-water", "coffee-mug", "remote", "book", "keys", "phone", "pot", "ladle"};
    FamilyNpc& giver;
    Ref<FamilyNpc> second;
    Ref<FamilyPlayerActions> actions;
    float jump = 0;
    std::string jumped;

private:
    struct Seen {
        Vec3 at, step;
        int frames = 0;
    };
    void Watch()    // only changes of its way count, and none by steps and turns of who carries it
    {
        const Engine::Place now = giver.object.WorldPlace(), last = std::exchange(stood, now);
        if (Distance(now.position, last.position) > 1e-4f || Angle(now.rotation, last.rotation) > 0.1f) all.clear();
        for (Object* thing : Things()) {
            Seen& seen = all[thing->Id()];
            const Vec3 step = thing->Position() - seen.at;
            const float now = Length(step - seen.step);
            if (seen.frames++ > 1 && now > jump) jump = now, jumped = thing->name + " while " + Step();
            seen.step = step;
            seen.at = thing->Position();
        }
    }
    std::map<std::uint32_t, Seen> all;
    Engine::Place stood;
};

constexpr float Smoothly = 0.01f;    // metres a frame
constexpr const char* Givers[] = {"papa", "oskira", "dada"};    // a tall, a small and an old one

}

TEST(Handover, ACupGoesToHimAndBackWithoutAJump)
{
    struct { Kind kind; const char* label; } drinks[] = {{Kind::Water, "Drink water"}, {Kind::Tea, "Drink chai"}};
    for (const char* giver : Givers)
        for (const auto& drink : drinks) {
            SCOPED_TRACE(std::string(giver) + ", " + drink.label);
            Handover home(giver);
            ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::BringCup(home.giver, drink.kind)));
            ASSERT_TRUE(home.Press(drink.label));
            ASSERT_TRUE(home.Until([&] { return home.actions->HoldingCup(); }));
            const Ref<Object> cup = home.actions->HeldCup();
            ASSERT_TRUE(home.Until([&] { return !home.actions->HoldingCup(); }));
            EXPECT_EQ(FamilyTaskQueue::Of(home.giver).Arms().Held(FamilyArmIK::Right), cup.Get());
            ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
            EXPECT_LT(home.jump, Smoothly) << home.jumped;
            ASSERT_TRUE(cup);
            EXPECT_NEAR(cup->Position().y, FamilyHouse::WorktopSpot.y, 0.001f);
            home.Run(41);
            EXPECT_FALSE(cup);
        }
}

TEST(Handover, AThingComesFromWhereItLies)
{
    for (const char* giver : Givers)
        for (const auto& item : Tasks::Items) {
            SCOPED_TRACE(std::string(giver) + ", " + item.label);
            Handover home(giver);
            const std::string thing = (FamilyActionLibrary::Get()->*item.thing).substr(6);
            ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::GiveItem(home.giver, item)));
            ASSERT_TRUE(home.Press("Take " + item.label));
            EXPECT_FALSE(home.Lying(thing));
            ASSERT_TRUE(home.Until([&] { return home.actions->HoldingCup(); }));
            ASSERT_TRUE(home.Until([&] { return !home.actions->HoldingCup() && home.Idle(); }));
            EXPECT_LT(home.jump, Smoothly) << home.jumped;
            home.Run(0.5);
            EXPECT_TRUE(home.Things().empty());
            EXPECT_EQ(bool(home.Lying(thing)), item.from != Vec3{}) << "nobody looked";
        }
}

TEST(Handover, WhatHeDoesNotWantGoesBack)
{
    for (const bool answers : {true, false}) {
        SCOPED_TRACE(answers ? "Not now" : "no answer");
        Handover home;
        auto& queue = FamilyTaskQueue::Of(home.giver);
        ASSERT_TRUE(queue.Queue(Tasks::BringCup(home.giver, Kind::Water)));
        ASSERT_TRUE(home.Until([&] { return !home.actions->Prompts().empty(); }));
        if (answers) home.Press("Not now");
        EXPECT_TRUE(home.Until([&] { return home.Step() != "offer"; }, answers ? 0.1 : 30.5));
        EXPECT_TRUE(home.Until([&] { return home.actions->Prompts().empty(); }, 0.1));
        ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
        ASSERT_EQ(home.Things().size(), 1u);
        EXPECT_LT(Distance(home.Things()[0]->Position(), FamilyHouse::WorktopSpot), 0.4f);
        EXPECT_LT(home.jump, Smoothly) << home.jumped;
        home.Run(41);
        EXPECT_TRUE(home.Things().empty());
        EXPECT_EQ(queue.FailedTasks, 0);
    }
    Handover home;
    ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::GiveItem(home.giver, Tasks::Items[0])));
    ASSERT_TRUE(home.Press("Not now"));
    ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
    EXPECT_TRUE(home.Lying("remote"));
    EXPECT_TRUE(home.Things().empty());
    EXPECT_LT(home.jump, Smoothly) << home.jumped;
}

TEST(Handover, WhoseHandsAreFullGetsNothing)
{
    const struct {
        const char* label;
        std::function<Tasks::Task(FamilyNpc&)> brings;
        float lies;
    } cases[] = {{"Take remote", [](FamilyNpc& m) { return Tasks::GiveItem(m, Tasks::Items[0]); }, 0},
                 {"Drink water", [](FamilyNpc& m) { return Tasks::BringCup(m, Kind::Water); }, FamilyHouse::WorktopSpot.y}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.label);
        Handover home;
        ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(c.brings(home.giver)));
        ASSERT_TRUE(home.Press(c.label));
        home.Run(0.02);
        EXPECT_TRUE(home.actions->Prompts().empty()) << "his hand is wanted";
        home.actions->ShakeHand([] { return Vec3{}; }, 3);
        ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
        EXPECT_FALSE(home.actions->OfferedBy());
        home.Run(0.1);
        EXPECT_EQ(bool(home.Lying("remote")), true);
        for (const Object* thing : home.Things()) EXPECT_NEAR(thing->Position().y, c.lies, 0.05f) << thing->name;
    }
}

TEST(Handover, WhoeverIsCalledAwayLeavesNothingInTheAir)
{
    for (const char* step : {"make chai", "clip pick_up", "go to player", "offer", "handed over", "take back"}) {
        SCOPED_TRACE(step);
        Handover home;
        auto& queue = FamilyTaskQueue::Of(home.giver);
        ASSERT_TRUE(queue.Queue(Tasks::BringCup(home.giver, Kind::Tea)));
        const std::string until = step;
        const bool drinks = until == "handed over" || until == "take back";
        ASSERT_TRUE(!drinks || home.Press("Drink chai"));
        ASSERT_TRUE(home.Until([&] { return home.Step() == until; }));
        home.Run(0.3);
        ASSERT_TRUE(queue.Queue(Tasks::Come(home.giver)));
        home.Run(10);
        EXPECT_TRUE(home.actions->Prompts().empty());
        EXPECT_FALSE(home.actions->Busy());
        EXPECT_FALSE(home.actions->HoldingCup());
        EXPECT_FALSE(queue.Arms().Held(FamilyArmIK::Right));
        for (const Object* thing : home.Things())    // what already stood somewhere may stay for a while
            EXPECT_NEAR(thing->Position().y, FamilyHouse::WorktopSpot.y, 0.05f) << thing->name;
        home.Run(41);
        EXPECT_TRUE(home.Things().empty());
    }
}

TEST(Handover, WhoGetsIntoACarIsAskedNoMore)
{
    Handover home;
    ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::BringCup(home.giver, Kind::Water)));
    ASSERT_TRUE(home.Until([&] { return !home.actions->Prompts().empty(); }));
    home.man.Get<KelboGame::Character::ThirdPersonMotor>()->SetEnabled(false);
    EXPECT_TRUE(home.Until([&] { return home.actions->Prompts().empty(); }, 0.1));
    EXPECT_TRUE(home.Until([&] { return home.Step() != "offer"; }, 0.1));
    EXPECT_TRUE(home.Until([&] { return home.Idle(); }));
    EXPECT_FALSE(home.actions->OfferedBy());
}

TEST(Handover, OneOfferAfterTheOther)
{
    Handover home("dadi", "dada");
    FamilyNpc& second = *home.second;
    ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::BringCup(home.giver, Kind::Water)));
    ASSERT_TRUE(FamilyTaskQueue::Of(second).Queue(Tasks::GiveItem(second, Tasks::Items[3])));
    ASSERT_TRUE(home.Press("Take phone")) << "he has it in his pocket";
    ASSERT_TRUE(home.Press("Drink water"));
    ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
    EXPECT_EQ(FamilyTaskQueue::Of(second).FailedTasks + FamilyTaskQueue::Of(home.giver).FailedTasks, 0);
}

TEST(Handover, HeMayAnswerFromAFewStepsAway)
{
    Handover home("papa");
    ASSERT_TRUE(FamilyTaskQueue::Of(home.giver).Queue(Tasks::BringCup(home.giver, Kind::Water)));
    ASSERT_TRUE(home.Until([&] { return !home.actions->Prompts().empty(); }));
    const Vec3 away = Normal(home.man.Position() - home.giver.object.Position());
    home.man.SetPosition(home.man.Position() + away * 1.6f);
    ASSERT_TRUE(home.Press("Drink water"));
    ASSERT_TRUE(home.Until([&] { return home.actions->HoldingCup(); }));
    EXPECT_LT(Distance(home.man.Position(), home.giver.object.Position()), 0.95f);
    ASSERT_TRUE(home.Until([&] { return home.Idle(); }));
}

TEST(Handover, TwoMayBeSentForOneThing)
{
    Handover home("dadi", "dada");
    FamilyNpc& second = *home.second;
    for (FamilyNpc* one : {&home.giver, &second})
        ASSERT_TRUE(FamilyTaskQueue::Of(*one).Queue(Tasks::GiveItem(*one, Tasks::Items[0])));
    ASSERT_TRUE(home.Press("Not now"));
    home.Run(2);
    ASSERT_TRUE(home.Press("Not now"));
    ASSERT_TRUE(home.Until([&] { return home.Idle() && !FamilyTaskQueue::Of(second).TaskActive(); }));
    home.Run(0.1);
    EXPECT_TRUE(home.Lying("remote"));
    EXPECT_TRUE(home.Things().empty());
}
