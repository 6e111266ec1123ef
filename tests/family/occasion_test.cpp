#include "game/family/members/occasion.h"

#include "at_home.h"
#include "game/character/character_face_controls.h"
#include "game/family/actions/family_arm_ik.h"
#include "game/family/members/celebration.h"
#include "game/family/speech/family_mouth_rig.h"
#include "game/family/tasks/family_task_queue.h"

using namespace Engine;
using Actions::FamilyArmIK;

namespace {

/// Goes there, waves, and comes back.
class Errand final : public Occasion {
public:
    static constexpr Kind Is = Task;
    Errand(FamilyNpc& member, Vec3 goal, int& ends) : Occasion(member, Is), goal(goal), ends(ends) {}

    bool Tick(float dt) override
    {
        if (!from) from = npc.object.Position();
        if (waved >= Waves) return !npc.legs.Travel(*from, 0.2f, dt);
        if (waved == 0 && !npc.legs.Travel(goal, 0.2f, dt)) return true;
        if (waved == 0) arms->Reach(FamilyArmIK::Right, [this] { return npc.Head()->Position() + Up * 0.2f; }, 0.3f);
        waved += dt;
        if (waved >= Waves) arms->Release(FamilyArmIK::Right, 0.3f);
        npc.legs.StandStill(dt);
        return true;
    }
    void Interrupted() override { arms->ReleaseAll(0.3f); }
    void End() override
    {
        arms->ReleaseAll(0.3f);
        npc.Rest(1);
        ends++;
    }

private:
    static constexpr float Waves = 1.5f;    // seconds

    Ref<FamilyArmIK> arms = FamilyArmIK::On(npc.object);
    Vec3 goal;
    std::optional<Vec3> from;
    float waved = 0;
    int& ends;
};

}

TEST(Occasion, LeadsAMemberThereAndBack)
{
    AtHome house;
    house.life.AutoConversations = false;
    auto& sofa = house.Place("sofa", FamilyActivity::Leisure, {-3, 0, 0}, 0, 0.4f);
    house.Open();
    ASSERT_TRUE(house.dadi.GoTo(&sofa));
    house.Run(12);
    ASSERT_EQ(house.dadi.SeatWeight(), 1);

    int ends = 0;
    float farthest = 0, highest = 0;
    ASSERT_TRUE(house.dadi.Begin<Errand>(Vec3{-3, 0, 5}, ends));
    const Object& hand = *house.dadi.object.Below<Animation::Figure>(true)->Bone(Animation::Role::RightHand);
    house.Run(25, [&](double) {
        if (ends) return;
        farthest = std::max(farthest, house.dadi.object.Position().z);
        highest = std::max(highest, hand.Position().y - house.dadi.Head()->Position().y);
    });
    EXPECT_GT(farthest, 4.7f) << "she got up for it";
    EXPECT_GT(highest, 0.1f) << "she waved";
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(house.dadi.Led());
    house.Run(5);
    EXPECT_TRUE(house.dadi.Point()) << "her day goes on";
}

TEST(Occasion, EndsOnceHoweverItEnds)
{
    int others = 0;
    struct { const char* name; std::function<void(AtHome&)> end; } cases[] = {
        {"another one", [&](AtHome& house) { EXPECT_TRUE(house.dadi.Begin<Errand>(Vec3{0, 0, 8}, others)); }},
        {"sent home", [](AtHome& house) { house.dadi.ReturnHome(); }},
        {"a walk with him", [](AtHome& house) {
             house.Stand({0, 0, 1.5f});
             EXPECT_TRUE(house.dadi.RequestFollow(false));
         }},
        {"a ride", [](AtHome& house) { EXPECT_TRUE(house.dadi.BeginRide()); }},
        {"she is gone", [](AtHome& house) { house.dadi.object.SetActive(false); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtHome house;
        house.life.AutoConversations = false;
        house.Open();
        int ends = 0;
        ASSERT_TRUE(house.dadi.Begin<Errand>(Vec3{0, 0, 8}, ends));
        house.Run(2);
        EXPECT_EQ(ends, 0);
        c.end(house);
        EXPECT_EQ(ends, 1);
        house.Run(2);
        EXPECT_EQ(ends, 1);
    }
}

TEST(Occasion, RestsDuringATalkAndGoesOn)
{
    AtHome house;
    house.life.AutoConversations = false;
    house.Open();
    int ends = 0;
    ASSERT_TRUE(house.dadi.Begin<Errand>(Vec3{0, 0, 5}, ends));
    house.Run(2);
    ASSERT_TRUE(house.life.Speak(house.dadi, "long"));
    house.dadi.HoldPlayerConversation();
    house.Run(0.5);
    const Vec3 stands = house.dadi.object.Position();
    house.Run(1.5);
    EXPECT_LT(Distance(house.dadi.object.Position(), stands), 0.05f);
    float farthest = 0;
    house.Run(25, [&](double) { farthest = std::max(farthest, house.dadi.object.Position().z); });
    EXPECT_GT(farthest, 4.7f);
    EXPECT_EQ(ends, 1);
}

TEST(Occasion, MayLastToTheEndOfTheGame)
{
    int ends = 0;
    struct { const char* name; std::function<bool(AtHome&)> begin; } cases[] = {
        {"an errand", [&](AtHome& house) { return house.dadi.Begin<Errand>(Vec3{0, 0, 8}, ends) != nullptr; }},
        {"a walk with him", [](AtHome& house) { return house.dadi.RequestFollow(false); }},
        {"a task", [](AtHome& house) {
             auto task = std::make_shared<Actions::FamilyTask>("stands about");
             task->Then("stands", [](FamilyNpc&, float) { return false; });
             return Actions::FamilyTaskQueue::Of(house.dadi).Queue(task);
         }},
        {"a ride", [](AtHome& house) { return house.dadi.BeginRide(); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::string said;
        {
            AtHome house;
            house.life.AutoConversations = false;
            house.Open();
            house.Run(1);
            house.Stand({0, 0, 1.5f});
            ASSERT_TRUE(c.begin(house));
            house.Run(1);
            Log::sink = [&](Log::Level, const std::string& line) { said += line + "\n"; };
        }
        EXPECT_EQ(said, "");
    }
}

TEST(Occasion, TakesNobodyFromARide)
{
    AtHome house;
    house.Open();
    int ends = 0;
    ASSERT_TRUE(house.dadi.BeginRide());
    EXPECT_FALSE(house.dadi.Begin<Errand>(Vec3{0, 0, 8}, ends));
    EXPECT_TRUE(house.dadi.Riding());
    EXPECT_EQ(ends, 0);
}

TEST(Occasion, WalksOnWithHimAfterAWish)
{
    struct { const char* name; bool he; Vec3 stands; bool walksOn; } cases[] = {
        {"he waits", false, {0, 0, 1.5f}, true}, {"he has gone", false, {10, 0, 10}, false}, {"he gets into his car", true, {0, 0, 1.5f}, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtHome house;
        house.life.AutoConversations = false;
        house.mirvan.object.SetActive(false);
        house.Open();
        house.Run(1);
        house.Stand({0, 0, 1.5f});
        ASSERT_TRUE(house.dadi.RequestFollow(false));
        house.Run(2);
        int ends = 0;
        ASSERT_TRUE(house.dadi.Begin<Errand>(house.dadi.object.Position() + Vec3{2, 0, 0}, ends));
        house.Run(1);
        EXPECT_FALSE(house.dadi.Following());
        EXPECT_TRUE(house.dadi.AskedOnTheWay());
        house.man.SetPosition(c.stands);
        if (c.he) house.dadi.DropWish();
        else house.Run(12);
        EXPECT_EQ(ends, 1);
        EXPECT_EQ(house.dadi.Following(), c.walksOn);
        EXPECT_EQ(house.life.Follower() == &house.dadi, c.walksOn);
    }
}

TEST(Celebration, SmilesWithTheFaceOrElseWithTheMouth)
{
    for (const bool face : {true, false}) {
        SCOPED_TRACE(face);
        AtHome house;
        house.life.AutoConversations = false;
        const auto& mouth = house.dadi.object.Below<Animation::Figure>(true)->object.Add<FamilyMouthRig>();
        auto* eyes = face ? &house.dadi.object.Add<KelboGame::Character::CharacterFaceControls>() : nullptr;
        if (eyes) eyes->smile = 10;
        auto& lawn = house.Place("lawn", FamilyActivity::Leisure, {-2, 0, 2});
        house.Open();
        const auto smile = [&] { return eyes ? eyes->smile : mouth.CurrentPose()[1]; };
        const float before = smile();
        ASSERT_TRUE(Celebration::Join(house.dadi, lawn));
        house.Run(15);
        ASSERT_TRUE(house.dadi.AtCelebrationSpot());
        EXPECT_GT(smile(), 20);
        house.dadi.ReturnHome();
        house.Run(1);
        EXPECT_EQ(smile(), before);
    }
}
