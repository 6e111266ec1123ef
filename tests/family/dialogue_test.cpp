#include "game/family/speech/family_conversation_variety.h"
#include "game/family/household/family_festival_settings.h"

#include "engine/data/asset.h"
#include "engine/data/dates.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Family;
using enum FamilyTopicTheme;

namespace {

FamilyQuestion Question()
{
    return {.id = "chai", .prompt = "Chai?", .replies = {{"Haan.", "Lo."}, {"Nahi.", "Theek hai."}}};
}

FamilyConversationVariety Talked(std::initializer_list<std::pair<FamilyTopicTheme, float>> oldestFirst)
{
    FamilyConversationVariety talks;
    for (const auto& [theme, time] : oldestFirst) talks.Remember("dadi", "topic", theme, time);
    return talks;
}

}

TEST(FamilyQuestion, IsOfferedAtItsHourAndPlaceAndAfterItsMemory)
{
    struct { const char* name; FamilyQuestion question; float hour; double age; bool fits; } cases[] = {
        {"any", Question(), 3, 0, true},
        {"morning ends at noon", {.time = FamilyConversationTime::Morning}, 12, 0, false},
        {"just before", {.time = FamilyConversationTime::Morning}, 11.99f, 0, true},
        {"evening", {.time = FamilyConversationTime::Evening}, 17, 0, true},
        {"night", {.time = FamilyConversationTime::Evening}, 23, 0, false},
        {"the sun is up", {.time = FamilyConversationTime::Day}, 16.9f, 0, true},
        {"it has set", {.time = FamilyConversationTime::Day}, 17, 0, false},
        {"elsewhere", {.place = FamilyConversationPlace::Market}, 9, 0, false},
        {"remembered too lately", {.requiredMemory = "exam"}, 9, 29.9, false},
        {"long enough ago", {.requiredMemory = "exam"}, 9, 30, true},
        {"still", {.requiredMemory = "exam"}, 9, 180, true},
        {"forgotten", {.requiredMemory = "exam"}, 9, 180.1, false},
        {"something else", {.requiredMemory = "Exam"}, 9, 60, false}};
    for (const auto& c : cases)
        EXPECT_EQ(c.question.Matches(c.hour, FamilyConversationPlace::Home, "exam", c.age), c.fits) << c.name;
}

TEST(FamilyQuestion, NeedsTwoOrThreeWholeReplies)
{
    EXPECT_TRUE(Question().Valid());
    FamilyQuestion question = Question();
    question.replies.resize(1);
    EXPECT_FALSE(question.Valid());
    question.replies.resize(4, {"a", "b"});
    EXPECT_FALSE(question.Valid());
    question = Question();
    question.replies[1].response = " \t";
    EXPECT_FALSE(question.Valid());
}

TEST(FamilyQuestion, FitsWhatItsSpeakerDoes)
{
    const FamilyDialogueContext unknown, sofa{FamilySpokenPlace::Sofa, FamilyActivity::Leisure, true, false};
    FamilyQuestion question;
    EXPECT_TRUE(question.MatchesContext(unknown));
    question.speakerMotion = FamilySpokenMotion::Staying;
    EXPECT_FALSE(question.MatchesContext(unknown));
    EXPECT_TRUE(question.MatchesContext(sofa));
    question.matchSpeakerActivity = true;    // a desk
    EXPECT_FALSE(question.MatchesContext(sofa));
}

TEST(FamilyReplyHistory, SuggestsWhatWasNotHeardAndGoodbyesLast)
{
    const std::vector<FamilyReply> rows = {{"a", "A", FamilyReplyAction::ReturnToRoutine}, {"b", "B"}, {"c", "C"}};
    FamilyReplyHistory history;
    EXPECT_EQ(history.Suggest(rows, 3, 0b111, 0), 1);
    EXPECT_EQ(history.Suggest(rows, 2, 0b100, 0), 2) << "only the borrowed one can be chosen";
    EXPECT_EQ(history.Suggest(rows, 3, 0, 0), -1);
    for (const char* response : {"A", "B", "C"}) history.Record(response);
    EXPECT_EQ(history.Suggest(rows, 3, 0b111, 0), 1);
    history.Record("B");
    EXPECT_EQ(history.Suggest(rows, 3, 0b111, 0), 2);
}

TEST(FamilyConversationVariety, SparesTopicsAndThemes)
{
    const auto allows = [](const FamilyConversationVariety& talks, FamilyTopicTheme theme, float now) {
        return talks.Allows("dada", "other", theme, now);
    };
    EXPECT_FALSE(allows(Talked({{Work, 0}, {Food, 1}}), Food, 900));
    EXPECT_FALSE(allows(Talked({{Food, 0}, {Work, 1}}), Food, 900));
    EXPECT_TRUE(allows(Talked({{Food, 0}, {Work, 1}, {Vlog, 2}}), Food, 900));

    const auto topic = Talked({{Food, 0}, {Work, 0}, {Vlog, 0}});
    EXPECT_FALSE(topic.Allows("dadi", "topic", Food, 599));
    EXPECT_TRUE(topic.Allows("dadi", "topic", Food, 600));

    EXPECT_FALSE(allows({}, Festival, 0));
    EXPECT_TRUE(allows({}, Outdoors, 0));
    EXPECT_TRUE(allows(Talked({{Food, 0}, {Work, 0}}), Festival, 0));
    EXPECT_FALSE(allows(Talked({{Festival, 0}, {Food, 0}, {Work, 0}, {Vlog, 0}, {Rest, 0}}), Festival, 900));
    EXPECT_TRUE(allows(Talked({{Festival, 0}, {Food, 0}, {Work, 0}, {Vlog, 0}, {Rest, 0}, {Food, 0}}), Festival, 180));
    EXPECT_FALSE(allows(Talked({{Festival, 0}, {Food, 0}, {Work, 0}, {Vlog, 0}, {Rest, 0}, {Food, 0}}), Festival, 179));
    EXPECT_TRUE(allows(Talked({{Outdoors, 0}, {Food, 0}, {Work, 0}, {Vlog, 0}}), Outdoors, 90));
    EXPECT_FALSE(allows(Talked({{Outdoors, 0}, {Food, 0}, {Work, 0}, {Vlog, 0}}), Outdoors, 89));
    EXPECT_FALSE(allows(Talked({{Outdoors, 0}, {Food, 0}, {Work, 0}}), Outdoors, 900));

    EXPECT_EQ(Talked({}).Weight(Food), 3);
    EXPECT_EQ(Talked({{Work, 0}, {Vlog, 0}}).Weight(Food), 5);
    EXPECT_EQ(Talked({{Food, 0}, {Food, 0}, {Food, 0}, {Food, 0}, {Food, 0}, {Food, 0}}).Weight(Work), 8);
}

TEST(FamilyConversationVariety, SurvivesASave)
{
    std::vector<FamilyTopicMemorySave> saved;
    for (int i = 0; i < 40; i++) saved.push_back({"dadi", "", std::to_string(i), Food, float(100 - i)});
    saved.push_back({"dadi", "", "too old", Food, 1800.5f});
    saved.push_back({"dadi", "", "no such theme", FamilyTopicTheme(13), 1});
    saved.push_back({"dadi", "neka", "newest", Work, 0});
    FamilyConversationVariety talks;
    talks.Restore(saved, 1000);
    const auto back = talks.Capture(1000);
    ASSERT_EQ(back.size(), 30u) << "of the last 32, two can't be";
    EXPECT_EQ(back.front().topicId, "11");
    EXPECT_EQ(back.back(), saved.back());
    EXPECT_FALSE(talks.CanApproach("neka", 1089));
    EXPECT_TRUE(talks.CanApproach("neka", 1090));
    EXPECT_EQ(talks.TimesHeardThisSession("dadi", "newest"), 0);
}

TEST(FamilyFestivalSettings, FollowTheCalendarAndTheSwitch)
{
    using enum FamilyDialogueSeason;
    EXPECT_EQ(FamilyFestivalSettings::SeasonForMonth(2), Winter);
    EXPECT_EQ(FamilyFestivalSettings::SeasonForMonth(3), Spring);
    EXPECT_EQ(FamilyFestivalSettings::SeasonForMonth(12), Winter);
    EXPECT_THROW(FamilyFestivalSettings::SeasonForMonth(0), std::out_of_range);
    EXPECT_THROW(FamilyFestivalSettings::SeasonForMonth(13), std::out_of_range);

    const TempFolder content;
    const Engine::Restore folder(Engine::Assets::folder, content / "");
    TestWorld world;    // forgets what was looked up
    EXPECT_FALSE(FamilyFestivalSettings::Allows(Radodo, Autumn));
    EXPECT_TRUE(FamilyFestivalSettings::Allows(None, Autumn));
    EXPECT_TRUE(FamilyFestivalSettings::Allows(Autumn, Autumn));
    EXPECT_FALSE(FamilyFestivalSettings::Allows(Winter, Autumn));
}
