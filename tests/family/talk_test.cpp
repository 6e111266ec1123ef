#include "at_home.h"

#include "game/family/household/family_festival_settings.h"
#include "game/family/speech/family_mouth_rig.h"
#include "game/family/speech/family_question_choice.h"
#include "game/base/loading.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/market_company.h"
#include "engine/render/skin.h"

#include <thread>

using Engine::Vec3;

TEST(FamilyLife, TalksUntilTheFarewellAndNotAgainBeforeHeHasLeft)
{
    AtHome house;
    house.mirvan.object.SetActive(false);
    house.Open();
    house.Stand({1.5f, 0, 0});
    house.Run(1.6);
    ASSERT_EQ(house.life.ConversationActor(), &house.dadi);
    const int questions = house.TalkToTheEnd();
    EXPECT_GE(questions, 2);
    EXPECT_LE(questions, 3);
    EXPECT_TRUE(house.farewell);
    house.Run(8, [&](double) {
        house.Stand({1.5f, 0, 0});
        ASSERT_FALSE(house.life.ConversationActor());
    });
    house.Stand({4, 0, 4});
    house.Run(0.5);
    house.Run(5, [&](double) {
        if (!house.life.ConversationActor()) house.Stand({1.5f, 0, 0});
    });
    EXPECT_EQ(house.life.ConversationActor(), &house.dadi);
    house.Run(house.life.AnswerPatience + 5);
    EXPECT_FALSE(house.life.ConversationActor()) << "he doesn't answer";
}

TEST(FamilyLife, ComesAlongWhenHeSaysSoInATalk)
{
    AtHome house;
    FamilyProfile profile = *house.dadi.profile;
    profile.questions = {{.id = "walk", .prompt = "short", .replies = {{"Chalo, saath mein.", "short", FamilyReplyAction::WalkTogether}, {"Nahi.", "short"}}}};
    house.dadi.profile = Engine::Asset<FamilyProfile>(std::move(profile));
    house.Open();
    house.Stand({1.5f, 0, 0});
    house.Run(1.6);
    ASSERT_TRUE(house.life.ChooseReply(0));
    house.Run(10);
    EXPECT_EQ(house.life.Follower(), &house.dadi);
}

TEST(FamilyLife, WhomHeSendsHomeBeginsNoTalk)
{
    AtHome house;
    house.life.AutoConversations = false;
    house.mirvan.object.SetActive(false);
    house.Open();
    house.Run(1);
    house.Stand({2, 0, 0});
    ASSERT_TRUE(house.dadi.RequestFollow(false));
    house.life.AutoConversations = true;
    house.man.SetPosition({9, 0, 0});
    house.Run(6);
    ASSERT_LT(Engine::Distance(house.dadi.object.Position(), house.man.Position()), 2.5f);
    house.dadi.CancelFollow();
    house.Run(3);
    EXPECT_FALSE(house.life.ConversationActor());
}

TEST(FamilyLife, EndsATalkWhenAWallComesBetween)
{
    AtHome house;
    house.Open();
    house.Stand({1.5f, 0, 0});
    house.Run(1.6);
    ASSERT_EQ(house.life.ConversationActor(), &house.dadi);
    auto& somebody = house.Solid({0.75f, 1, 0}, {0.1f, 2, 2});
    house.Run(0.5);
    somebody.SetEnabled(false);
    house.Run(1);
    EXPECT_TRUE(house.life.ConversationActor()) << "who only walks by ends no talk";
    somebody.SetEnabled(true);
    house.Run(1.5);
    EXPECT_FALSE(house.life.ConversationActor());
}

TEST(FamilyLife, ShowsALineAsLongAsItIsHeard)
{
    struct { const char* line; float lasts; } cases[] = {{"long", 2.7f}, {"short", 1}, {"never recorded", 4}};
    AtHome house;
    house.Open();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.line);
        ASSERT_TRUE(house.life.Speak(house.dadi, c.line));
        EXPECT_FLOAT_EQ(house.life.DialogueDuration(), c.lasts);
        EXPECT_FALSE(house.life.Speak(house.mirvan, "me too"));
        EXPECT_FALSE(house.life.SpeakPlayer("and me"));
        house.Run(c.lasts - 0.1);
        EXPECT_EQ(house.life.Subtitle(), c.line);
        house.Run(0.2);
        EXPECT_EQ(house.life.Subtitle(), "");
    }
}

TEST(FamilyDialogueVoice, GoesOnAtTheSameWordAfterAPause)
{
    AtHome house;
    const auto& lips = house.dadi.object.Below<Engine::Animation::Figure>()->object.Add<FamilyMouthRig>();
    const auto open = [&] { return lips.CurrentPose()[0] > 50; };
    FamilyVoiceLine line = Recorded("aaah", 2.5);
    line.speech = {.duration = 2.5f, .cues = {{0, 2.5f, 'D'}}};
    house.dadi.voiceBank = Bank("dadi", {line});
    house.Open();
    house.life.Speak(house.dadi, "aaah");
    house.Run(1);
    EXPECT_TRUE(open());
    house.clock.scale = 0;
    house.Run(3);
    EXPECT_FALSE(open());
    EXPECT_TRUE(house.voice.Active());
    EXPECT_NEAR(house.voice.RemainingSeconds(), 1.5f, 0.05f);
    house.clock.scale = 1;
    house.Run(1.4);
    EXPECT_TRUE(open());
    EXPECT_TRUE(house.voice.Active());
    house.Run(0.2);
    EXPECT_FALSE(house.voice.Active());
}

TEST(FamilyDialogueVoice, DropsWhatDoesNotBeginInTime)
{
    AtHome house;
    std::promise<void> free;
    const std::shared_future<void> busy(free.get_future());    // nobody has time to read the sound
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); i++) Engine::Background([busy] { busy.wait(); });
    FamilyVoiceLine line = Recorded("late", 1);
    line.clip = Engine::Load<Engine::Audio::Clip>("sounds/house/fan");    // its sound has yet to be read
    house.life.playerVoiceBank = Bank("tavren", {line});
    house.Open();
    ASSERT_TRUE(house.life.SpeakPlayer("late"));
    house.clock.scale = 0;
    house.Run(7.9);
    EXPECT_TRUE(house.voice.Active());
    house.Run(0.2);
    EXPECT_FALSE(house.voice.Active());
    free.set_value();
    line.clip->Unload();
}

TEST(FamilyNpc, FollowsAtItsDistance)
{
    AtHome house;
    house.life.AutoConversations = false;
    house.mirvan.object.SetActive(false);
    house.Open();
    house.Run(1);
    house.Stand({2.5f, 0, 0});
    ASSERT_TRUE(house.dadi.RequestFollow(false));
    house.Run(6);
    ASSERT_EQ(house.dadi.Phase(), FamilyPhase::Following);
    const Vec3 rests = house.dadi.object.Position();
    struct { const char* name; float distance; bool walks, runs; } cases[] = {
        {"near enough", 1.7f, false, false}, {"not yet", 2.1f, false, false}, {"walks", 2.2f, true, false},
        {"rests again", 1.7f, false, false}, {"runs", 3.4f, true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Vec3 here = house.dadi.object.Position();
        // He looks at her: behind his back she would come beside him.
        house.man.SetPlace({here + Vec3{c.distance, 0, 0}, Engine::Turn(-90, Engine::Up)});
        bool ran = false;
        house.Run(1, [&](double) { ran |= house.dadi.motor->Motion() == "Run"; });
        EXPECT_EQ(Engine::Distance(house.dadi.object.Position(), here) > 0.05f, c.walks);
        EXPECT_EQ(ran, c.runs);
        house.dadi.object.SetPosition(rests);
        house.man.SetPosition(rests + Vec3{1.7f, 0, 0});
        house.Run(1);
    }
}

TEST(FamilyNpc, LosesThePlayerAndIsFreeAgain)
{
    AtHome house;
    house.life.AutoConversations = false;
    for (const Vec3 wall : {Vec3{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})    // a closed room
        house.Solid(Vec3{7, 1, 0} + wall * 1.5f, Vec3{3.2f, 2, 3.2f} - Vec3{std::fabs(wall.x), 0, std::fabs(wall.z)} * 3);
    house.Open();
    house.Run(1);
    house.Stand({2, 0, 0});
    ASSERT_TRUE(house.dadi.RequestFollow(false));
    house.Run(4);
    ASSERT_EQ(house.life.Follower(), &house.dadi);
    house.man.SetPosition({7, 0, 0});
    house.Run(6);
    EXPECT_FALSE(house.dadi.Following());
    EXPECT_FALSE(house.life.Follower());
}

TEST(FamilyNpc, FollowsToHisSideOfAWall)
{
    AtHome house;
    house.life.AutoConversations = false;
    house.mirvan.object.SetActive(false);
    house.Solid({6, 1, 0}, {0.2f, 2, 8});
    house.Open();
    house.Run(1);
    house.Stand({2, 0, 0});
    ASSERT_TRUE(house.dadi.RequestFollow(false));
    house.Run(2);
    house.man.SetPlace({{5.5f, 0, 0}, Engine::Turn(-90, Engine::Up)});    // with his back to it
    house.Run(12, [&](double) { ASSERT_LT(house.dadi.object.Position().x, 6); });
    EXPECT_LT(Engine::Distance(house.dadi.object.Position(), house.man.Position()), 2.4f);
}

TEST(FamilyNpc, TurnsToHimOnTheWayToASeat)
{
    AtHome house;
    house.life.AutoConversations = false;
    house.mirvan.object.SetActive(false);
    auto& sofa = house.Place("sofa", FamilyActivity::Leisure, {0, 0, 9}, 180, 0.98f);
    house.Open();
    ASSERT_TRUE(house.dadi.GoTo(&sofa));
    house.Run(2);
    house.Stand({0, 0, -1.5f});    // behind her
    ASSERT_TRUE(house.life.BeginPlayerConversation(house.dadi));
    house.Run(4);
    const Vec3 way = house.man.Position() - house.dadi.object.Position();
    EXPECT_LT(Engine::Angle(house.dadi.object.Rotation() * Engine::Forward, way), 10);
}

TEST(FamilyLife, KnowsWhereATalkTakesPlace)
{
    class Market final : public Engine::Component, public MarketCompany {
        std::vector<Vec3> CustomerSpots() const override { return {{60, 0, 0}, {40, 0, 0}}; }
    };
    using enum FamilyConversationPlace;
    struct { const char* name; Vec3 at; FamilyConversationPlace place; } cases[] = {
        {"in the house", {2, 0, 2}, Home}, {"among the stalls", {23, 0, 0}, Market}, {"farther off", {21.9f, 0, 0}, Any},
        {"on a bridge above", {40, 4.1f, 0}, Any}};
    AtHome house;
    house.Add<class Market>();
    house.Open();
    for (const auto& c : cases) EXPECT_EQ(house.life.ConversationPlaceAt(c.at), c.place) << c.name;
}

TEST(FamilyLife, LetsHimOverhearTwoOnHisFloor)
{
    struct { const char* name; Vec3 at; std::vector<std::string> heard; } cases[] = {
        {"some steps away", {5, 0, 0}, {"Dadi", "Mirvan"}}, {"in the room above them", {2, 3.1f, 0}, {}}};
    for (const auto& c : cases) {
        AtHome house;
        house.Solid({2, 3, 0}, {6, 0.2f, 6});
        house.life.AutoConversations = false;
        house.Open();
        house.Stand(c.at);
        std::vector<std::string> speakers;
        house.Run(60, [&](double) {
            for (FamilyNpc* member : {&house.dadi, &house.mirvan})    // they'd like to stay
                if (member->Phase() == FamilyPhase::Waiting) member->GoTo(member->home.Get());
            const std::string& now = house.life.Speaker();
            if (!now.empty() && (speakers.empty() || speakers.back() != now)) speakers.push_back(now);
        });
        std::ranges::sort(speakers);
        EXPECT_EQ(speakers, c.heard) << c.name;
        EXPECT_EQ(house.life.CompletedSmallTalks(), int(!c.heard.empty())) << c.name;
    }
}

TEST(FamilyQuestionChoice, PrefersWhatIsNew)
{
    using enum FamilyTopicTheme;
    const auto ask = [](const char* id, FamilyTopicTheme theme, FamilyDialogueSeason season = FamilyDialogueSeason::None) {
        return FamilyQuestion{.id = id, .prompt = id, .replies = {{"Haan.", "Achha."}, {"Nahi.", "Theek hai."}}, .season = season, .theme = theme};
    };
    const TestWorld world;    // its date
    const FamilyQuestion chai = ask("chai", Food), film = ask("film", Vlog), diya = ask("diya", Festival);
    const FamilyQuestion weather = ask("weather", Outdoors, FamilyFestivalSettings::CurrentSeason());
    const auto bank = Bank("dadi", {Recorded("chai", 1)});
    using Ids = std::set<std::string>;
    struct { const char* name; std::vector<FamilyQuestion> pool; Ids asked; std::vector<std::string> heard; bool voice; Ids chosen; } cases[] = {
        {"what was never asked", {chai, film}, {"chai"}, {}, false, {"film"}},
        {"rather what was asked another day than what was heard today", {chai, film}, {"film"}, {"chai"}, false, {"film"}},
        {"what the season brings", {chai, weather, film}, {}, {}, false, {"weather"}},
        {"that no longer, once it was asked", {chai, weather, film}, {"weather"}, {}, false, {"chai", "film"}},
        {"anything, when all of it is old", {chai, weather, film}, {"chai", "weather", "film"}, {}, false, {"chai", "weather", "film"}},
        {"the festival, after two other talks", {chai, diya, film}, {}, {"a", "b"}, false, {"diya"}},
        {"what has a voice, though it was asked", {chai, film, weather}, {"chai"}, {}, true, {"chai"}},
        {"not the same twice running", {chai}, {"chai"}, {}, false, {}}};
    for (const auto& c : cases) {
        FamilyConversationVariety variety;
        for (const std::string& topic : c.heard) variety.Remember("dadi", topic, General, 0);
        const std::string who = "dadi", last = c.chosen.empty() ? "chai" : "";
        const FamilyQuestionChoice choice{.actorId = who, .bank = c.voice ? bank.Get() : nullptr, .asked = c.asked, .lastTopic = last, .hour = 12, .now = 900, .variety = variety};
        Ids chosen;
        for (int i = 0; i < 50; i++)
            if (const FamilyQuestion* question = choice.Choose(c.pool, Engine::Dice)) chosen.insert(question->id);
        EXPECT_EQ(chosen, c.chosen) << c.name;
    }
}

TEST(FamilyQuestion, BorrowsAGoodbyeThatItDoesNotHave)
{
    const FamilyReply yes{"Haan.", "Achha."}, no{"Nahi.", "Theek hai."};
    const FamilyReply bye{"Chalta hoon.", "Jeeta reh.", FamilyReplyAction::ReturnToRoutine};
    const FamilyReply later{"Baad mein.", "Theek.", FamilyReplyAction::ResumeActivity};
    const FamilyQuestion two{.id = "a", .prompt = "?", .replies = {yes, no}}, withBye{.id = "b", .prompt = "?", .replies = {yes, bye}};
    const FamilyQuestion three{.id = "c", .prompt = "?", .replies = {yes, no, later}};
    const FamilyQuestion festive{.id = "d", .prompt = "?", .replies = {yes, later}, .season = FamilyDialogueSeason::Radodo};
    struct { const char* name; FamilyQuestion question; std::vector<FamilyQuestion> pool; std::string third; } cases[] = {
        {"the first goodbye", two, {two, festive, withBye, three}, bye.answer},
        {"another than its own", withBye, {withBye, three}, later.answer},
        {"none fits", two, {two, festive}, ""},
        {"has three", three, {withBye}, later.answer}};
    for (const auto& c : cases) {
        const FamilyQuestion whole = WithThreeReplies(c.question, c.pool);
        EXPECT_EQ(whole.replies.size() > 2 ? whole.replies[2].answer : "", c.third) << c.name;
    }
}

TEST(FamilyLife, LetsDorwennaComeInWhenTheLoadingScreenHasGone)
{
    Household house;
    auto& dorwenna = house.Member("dorwenna", house.Place("chair", FamilyActivity::Leisure, {0, 0, 9}, 0, 0.98f));
    house.life.arrivalSpots = {{.id = "bedroom", .visitorPosition = {1.5f, 0, 0}, .visitorStart = {6, 0, 0}, .bedroom = true}};
    const Engine::Restore screen(KelboGame::Loading, true);
    house.Open();
    house.Run(20);
    EXPECT_FALSE(house.life.ConversationActor());
    KelboGame::Loading = false;
    house.Run(8);
    EXPECT_EQ(house.life.ConversationActor(), &dorwenna);
}
