#include "engine/audio/mixer.h"
#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/family/pet/family_pet.h"
#include "game/family/pet/pet_panel.h"
#include "game/family/tasks/family_action_tasks.h"
#include "tests/family/household.h"

using namespace Engine;

namespace {

/// The dog in the household of boxes, with places in two corners and one in the middle.
class PetTest : public testing::Test {
protected:
    PetTest()
    {
        world.Place("chair", FamilyActivity::Rest, {9, 0, 9});
        dog.SetActive(false);    // until he knows his house
        dog.SetPosition({1, 0, -5});
        Object& model = world.Create("Model", &dog);
        auto& figure = model.Add<Animation::Figure>();
        figure.model = "motions/pibo", figure.motions = "motions/dog";
        model.Add<PetBody>();
        pet.family = world.life;
        pet.animator = figure;
        pet.voice = voice;
        for (const char* clip : {"sounds/dog/bark-1", "sounds/dog/bark-2"}) pet.barks.push_back(Load<Audio::Clip>(clip));
        for (const Vec3 at : {Vec3{1, 0, -5}, Vec3{11, 0, -5}, Vec3{11, 0, 5}, Vec3{6, 0, 0}, Vec3{1, 0, 5}}) {
            Object& place = world.Create("Place");
            place.SetPosition(at);
            pet.homePoints.push_back(place);
        }
    }

    void Open()
    {
        world.Open();
        dog.SetActive(true);
        world.Step(TestWorld::Frame);
        ASSERT_TRUE(pet.Ready());
    }

    Restore<bool> atOnce{Jobs::atOnce, true};    // his sounds are there in time
    Household world;
    Object& dog = world.Create("Pibo");
    Audio::Sound& voice = dog.Add<Audio::Sound>();
    FamilyPet& pet = dog.Add<FamilyPet>();
};

TEST_F(PetTest, RoamsTheHouseAndRestsBetween)
{
    Open();
    std::set<PetActivity> seen;
    std::set<std::pair<int, int>> places;
    world.Run(240, [&](double) {
        seen.insert(pet.Activity());
        const Vec3 at = dog.Position();
        if (pet.Speed() == 0) places.insert({Whole(at.x / 5), Whole(at.z / 5)});
    });
    for (const PetActivity activity : {PetActivity::Rest, PetActivity::Sniff, PetActivity::Wander, PetActivity::Play})
        EXPECT_TRUE(seen.contains(activity)) << int(activity);
    EXPECT_GE(places.size(), 4u);
}

TEST_F(PetTest, GreetsWithOneBarkAndNotSoonAgain)
{
    Open();
    pet.homePoints.resize(1);    // he stays
    world.Run(36);
    std::vector<double> barks;
    bool barked = false;
    world.Run(300, [&](double t) {
        const bool near = std::fmod(t, 10) > 5;    // he comes and goes all the time
        world.man.SetPosition(dog.Position() + Vec3{near ? 4.f : 12.f, 0, 0});
        const bool barksNow = pet.Activity() == PetActivity::Bark;
        if (!std::exchange(barked, barksNow) && barksNow) barks.push_back(t);
    });
    ASSERT_GE(barks.size(), 2u);
    for (std::size_t i = 1; i < barks.size(); i++) EXPECT_GE(barks[i] - barks[i - 1], 65);
}

TEST_F(PetTest, StandsStillFarAwayAndInAPause)
{
    Open();
    const auto walks = [&] { return pet.Speed() > 0.3f; };
    for (int i = 0; i < 3000 && !walks(); i++) world.Step(TestWorld::Frame);
    ASSERT_TRUE(walks());
    const auto stands = [&] {
        world.Run(1);
        const Vec3 at = dog.Position();
        world.Run(10);
        return dog.Position() == at;
    };
    auto& mixer = Audio::Mixer::Of(world);
    mixer.paused = true;
    EXPECT_TRUE(stands());
    EXPECT_TRUE(pet.animator->IsEnabled());
    mixer.paused = false;
    world.Run(1);
    EXPECT_TRUE(walks()) << "a pause is not being stuck";

    world.man.Get<KelboGame::Character::ThirdPersonMotor>()->SetEnabled(false);    // there is no floor
    world.man.SetPosition(dog.Position() + Vec3{46, 0, 0});
    EXPECT_TRUE(stands());
    EXPECT_FALSE(pet.animator->IsEnabled());
}

TEST_F(PetTest, GetsOutFromUnderFeet)
{
    Open();
    auto& motor = *world.man.Get<KelboGame::Character::ThirdPersonMotor>();
    motor.automated = true;
    world.man.SetPosition(dog.Position() + Vec3{3, 0, 0});
    float nearest = 9;
    world.Run(2.5, [&](double) {
        motor.Step({-1, 0}, false, false, TestWorld::Frame);
        nearest = std::min(nearest, Distance(world.man.Position(), dog.Position()));
    });
    EXPECT_LT(world.man.Position().x, dog.Position().x) << "he has walked past";
    EXPECT_GT(nearest, 0.4f);
}

TEST_F(PetTest, HidesFromFireworks)
{
    Open();
    const Vec3 bang = dog.Position();
    EXPECT_FALSE(pet.HideFrom(bang + Vec3{20, 0, 0}));
    EXPECT_TRUE(pet.HideFrom(bang));
    EXPECT_FALSE(pet.HideFrom(bang)) << "he is on his way";
    world.Run(15);
    EXPECT_GT(Distance(dog.Position(), bang), 13);
    world.Run(120);
    EXPECT_GT(Distance(dog.Position(), {11, 0, 5}), 3) << "his day goes on";
}

class PetTalkTest : public PetTest {
protected:
    PetTalkTest()
    {
        Open();
        world.man.SetPosition(dog.Position() + Vec3{0, 0, 2});
    }
    std::string Offered() const
    {
        std::string labels;
        for (int i = 0; i < 3; i++) labels += std::string(pet.ReplyLabel(i)) + "|";
        return labels;
    }
};

TEST_F(PetTalkTest, WithoutThePlayersVoiceOnlyTricksAreOffered)
{
    ASSERT_TRUE(pet.BeginConversation());
    EXPECT_TRUE(world.life.PlayerInteractionBlocked());
    const float barks = float(pet.barks[0]->Length());
    double ready = -1;
    world.Run(3, [&](double t) {
        if (ready < 0 && pet.RepliesReady()) ready = t;
    });
    EXPECT_GE(ready, std::max(0.9f, barks) - 0.02f);
    for (const char* trick : {"||Pibo, high-five!|", "||Pibo, jump!|", "||Pibo, flip dikhao!|", "||Pibo, high-five!|"}) {
        EXPECT_EQ(Offered(), trick);
        EXPECT_FALSE(pet.ChoosePetReply(0));
        ASSERT_TRUE(pet.ChoosePetReply(2)) << trick;
        world.Run(2.2);
        EXPECT_TRUE(pet.BusyPerforming());
        for (int i = 0; i < 600 && !pet.RepliesReady(); i++) world.Step(TestWorld::Frame);
    }
}

TEST_F(PetTalkTest, AKeyPressesTheReplyThatOneSees)
{
    KelboGame::DeviceUI kit(nullptr);
    int clicks = 0;
    kit.Click = [&] { clicks++; };
    FamilyPortraits portraits;
    PetPanel panel;
    panel.Build(kit, world.Add<Ui::Canvas>().box, portraits);
    const auto run = [&](double seconds) { world.Run(seconds, [&](double) { panel.Update(true, true); }); };
    const auto type = [&](Key key) {
        for (const bool down : {true, false}) world.Use<Input>().Feed(key, down), run(TestWorld::Frame);
    };
    run(0.8);
    ASSERT_TRUE(pet.ConversationOpen());
    type(Key::Three);
    EXPECT_FALSE(pet.PlayerSpeaks()) << "he hasn't read it yet";
    run(3);
    type(Key::One);
    EXPECT_FALSE(pet.PlayerSpeaks()) << "it isn't offered";
    type(Key::Three);
    EXPECT_TRUE(pet.PlayerSpeaks());
    EXPECT_EQ(clicks, 1);
}

TEST_F(PetTalkTest, EndsWhenThePlayerLeavesAndDoesNotReopenAtOnce)
{
    ASSERT_TRUE(pet.BeginConversation());
    world.man.SetPosition(dog.Position() + Vec3{0, 0, 4.9f});
    world.Run(0.1);
    EXPECT_TRUE(pet.ConversationOpen());
    world.man.SetPosition(dog.Position() + Vec3{0, 0, 5.1f});
    world.Run(0.1);
    EXPECT_FALSE(pet.ConversationOpen());
    EXPECT_FALSE(world.life.ActivePetConversation);
    world.man.SetPosition(dog.Position() + Vec3{0, 0, 2});
    world.Run(2.7);
    EXPECT_FALSE(pet.BeginConversation());
    world.Run(0.3);
    world.man.SetPosition(dog.Position() + Vec3{0, 0, 2});
    EXPECT_TRUE(pet.BeginConversation());
}

TEST_F(PetTalkTest, BeginsWhereHisWholeFaceIsSeen)
{
    Object& post = world.Solid(dog.Position() + Vec3{0.2f, 0.5f, 0.5f}, {0.2f, 1, 0.1f}).object;
    EXPECT_TRUE(pet.CanTalk());
    EXPECT_FALSE(pet.BeginConversation()) << "half of it is behind a door post";
    post.SetActive(false);
    EXPECT_TRUE(pet.BeginConversation());
}

TEST_F(PetTalkTest, EndsWhenNobodyAnswers)
{
    ASSERT_TRUE(pet.BeginConversation());
    world.Run(30);
    EXPECT_TRUE(pet.ConversationOpen());
    world.Run(3);
    EXPECT_FALSE(pet.ConversationOpen());
    EXPECT_FALSE(world.life.PlayerInteractionBlocked());
}

TEST_F(PetTalkTest, EndsWhenNobodyIsBesideHimToAnswer)
{
    ASSERT_TRUE(pet.BeginConversation());
    const auto stand = [&](double seconds, float away) {
        world.Run(seconds, [&](double) { world.man.SetPosition(dog.Position() + Vec3{0, 0, away}); });
        return pet.ConversationOpen();
    };
    EXPECT_TRUE(stand(3, 4));
    EXPECT_TRUE(stand(10, 2));
    EXPECT_TRUE(stand(3.9, 4));
    EXPECT_FALSE(stand(0.2, 4));
}

TEST_F(PetTalkTest, WhoBringsHisFoodWaitsForTheEnd)
{
    using namespace KelboGame::Family::Actions;
    FamilyNpc& dadi = world.Member("dadi", world.Place("beside", FamilyActivity::Leisure, dog.Position() - Right * 2));
    dadi.Initialize(nullptr);
    ASSERT_TRUE(pet.BeginConversation());
    ASSERT_TRUE(FamilyTaskQueue::Of(dadi).Queue(FamilyActionTasks::FeedPet(dadi)));
    world.Run(10);
    EXPECT_TRUE(pet.ConversationOpen());
    EXPECT_TRUE(FamilyTaskQueue::Of(dadi).TaskActive());
    pet.ClosePetConversation();
    bool eats = false;
    world.Run(6, [&](double) { eats |= pet.Activity() == PetActivity::Eat; });
    EXPECT_TRUE(eats);
}

TEST_F(PetTalkTest, ThePanelOpensByItselfAndStaysClosed)
{
    KelboGame::DeviceUI kit(nullptr);
    Ui::Box& safe = world.Add<Ui::Canvas>().box;
    FamilyPortraits portraits;
    PetPanel panel;
    panel.Build(kit, safe, portraits);
    bool talks = false;
    using KelboGame::Character::Busy, KelboGame::Character::Moment;
    Moment::Of(world).Ask(voice, Busy::Talk, [&] { return talks; });
    const auto run = [&](double seconds, float away) {
        world.Run(seconds, [&](double) {
            world.man.SetPosition(dog.Position() + Vec3{0, 0, away});
            panel.Update(true, true);
        });
        return pet.ConversationOpen();
    };
    EXPECT_FALSE(run(0.3, 2)) << "he may only pass";
    ASSERT_TRUE(run(0.5, 2));
    panel.Dismiss(false);
    EXPECT_FALSE(run(20, 2)) << "he stayed";
    EXPECT_FALSE(panel.Shows());
    EXPECT_FALSE(run(1, 5));
    EXPECT_FALSE(run(1, 2)) << "too short away";
    EXPECT_FALSE(run(2, 5));
    talks = true;
    EXPECT_FALSE(run(1, 2));
    talks = false;
    EXPECT_FALSE(run(1.9, 2)) << "somebody else has just talked with him";
    EXPECT_TRUE(run(0.3, 2));
    world.Run(0.1, [&](double) {
        KelboGame::Character::Moment::Of(world).Offers(voice, 1);    // a car, say
        panel.Update(true, true);
    });
    EXPECT_FALSE(pet.ConversationOpen()) << "he gives way to what one can do there";
}

}
