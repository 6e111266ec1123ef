#include "game/family/members/family_choice.h"

#include "engine/core/sequence.h"
#include "engine/data/asset.h"

#include <gtest/gtest.h>

using namespace KelboGame::Family;
using enum FamilyActivity;

TEST(FamilyNeeds, DriftWithTheClock)
{
    FamilyNeeds needs{.energy = 0.5f, .thirst = 0};
    for (int second = 0; second < 60; second++) needs.Advance(32 / 60.f, Rest, true);
    EXPECT_NEAR(needs.energy, 0.756f, 1e-4);
    EXPECT_NEAR(needs.thirst, 0.0416f, 1e-4);

    FamilyNeeds atOnce{.energy = 0.5f, .thirst = 0};
    atOnce.Advance(32, Rest, true);
    EXPECT_NEAR(atOnce.energy, 0.54f, 1e-5) << "a call counts five minutes at most";

    FamilyNeeds onTheWay{.energy = 0, .hunger = 1, .variety = 0.5f};
    onTheWay.Advance(5, Walk, false);
    EXPECT_EQ(onTheWay.energy, 0);
    EXPECT_EQ(onTheWay.hunger, 1);
    EXPECT_GT(onTheWay.variety, 0.5f) << "only walking about refreshes, not the way there";
}

TEST(FamilyNeeds, OfASaveLieBetweenZeroAndOne)
{
    for (const float wrong : {-0.001f, 1.001f, NAN, INFINITY}) EXPECT_FALSE((FamilyNeeds{.social = wrong}.Valid())) << wrong;
    EXPECT_TRUE((FamilyNeeds{0, 1, 0, 1, 0}.Valid()));
}

TEST(FamilyWindow, HoldsFromItsStartUpToItsEnd)
{
    constexpr double day = 1440;
    struct { const char* name; FamilyWindow window; double minutes; bool holds; } cases[] = {
        {"night, late", {22, 6}, 23 * 60, true},
        {"night, last minute", {22, 6}, 5 * 60 + 59, true},
        {"night is over", {22, 6}, 6 * 60, false},
        {"equal hours", {9, 9}, 9 * 60, false},
        {"first day is no weekend", {0, 24, Walk, true}, 600, false},
        {"day 4 neither", {0, 24, Walk, true}, 4 * day + 1439, false},
        {"day 5 is", {0, 24, Walk, true}, 5 * day, true},
        {"day 13 too", {0, 24, Walk, true}, 13 * day + 600, true},
        {"day 14 is not", {0, 24, Walk, true}, 14 * day, false}};
    for (const auto& c : cases) EXPECT_EQ(c.window.Contains(c.minutes), c.holds) << c.name;
}

TEST(FamilyProfile, ReadsItsScheduleWithItsOffset)
{
    FamilyProfile dadi;
    dadi.primary = Leisure;
    EXPECT_EQ(dadi.Scheduled(600), Leisure);
    dadi.schedule = {{0, 0.5f, Study}, {10, 12, Garden}, {10, 12, Walk, true}};
    dadi.scheduleOffsetMinutes = -45;
    EXPECT_EQ(dadi.Scheduled(30), Study) << "read at minute 0, never before";
    EXPECT_EQ(dadi.Scheduled(600), Leisure);
    EXPECT_EQ(dadi.Scheduled(645), Garden);
    EXPECT_EQ(dadi.Scheduled(5 * 1440 + 645), Walk) << "weekends come first";
}

TEST(FamilyProfile, KeepsStaysWithinReason)
{
    const FamilyProfile profile{.primary = Desk};
    struct { const char* name; FamilyActivity activity; Engine::Vec2 ofPoint; bool atHome; Engine::Vec2 stay; } cases[] = {
        {"of the point", Leisure, {2, 1000}, false, {8, 300}},
        {"turned round", Leisure, {100, 50}, false, {100, 100}},
        {"not a number", Leisure, {NAN, 50}, false, {25, 50}},
        {"a walk anywhere", Walk, {40, 50}, false, {14, 26}},
        {"at home", Desk, {40, 50}, true, {95, 150}},
        {"the same elsewhere", Desk, {40, 50}, false, {40, 50}}};
    for (const auto& c : cases) EXPECT_EQ(profile.DurationFor(c.activity, c.ofPoint, c.atHome), c.stay) << c.name;
}

TEST(FamilyProfile, OfEverybodyIsSound)
{
    const Engine::Restore content(Engine::Assets::folder, CONTENT);
    for (const std::string id : {"dadi", "dada", "papa", "neka", "chacha", "chachi", "dovil", "dorwenna", "mirvan", "oskira"}) {
        const auto profile = Engine::Load<FamilyProfile>("family/" + id);
        ASSERT_TRUE(profile) << id;
        EXPECT_EQ(profile->actorId, id);
        EXPECT_EQ(profile->Scheduled(3 * 60), Rest) << id << " never goes to bed";
        for (const FamilyQuestion& question : profile->questions) EXPECT_TRUE(question.Valid()) << id << ": " << question.id;
        for (const FamilySmallTalk& talk : profile->smallTalk) EXPECT_TRUE(talk.Valid()) << id << ": " << talk.id;
    }
}

TEST(FamilyChoice, WeighsHabitsPlacesAndCompany)
{
    FamilyProfile profile{.primary = Leisure, .interests = {Leisure, Walk}};
    const FamilyNeeds calm{.energy = 1, .hunger = 0, .thirst = 0, .social = 0, .variety = 0};
    FamilyWhereabouts lately;
    lately.Restart(1, 0);
    lately.Arrive("hall", 1, 0);
    for (const char* place : {"sofa-1", "bench", "hall-1"}) lately.Remember(place, place == std::string("bench") ? "yard" : "");
    lately.lastActivityKind = Garden;
    const double now = 300;
    const FamilyChooser chooser{profile, calm, lately, Walk, 1, now};

    struct { const char* name; FamilyOption option; float score; } cases[] = {
        {"nothing speaks for it", {.activity = Study}, 0},
        {"the hour", {.activity = Walk}, 2},
        {"what the day is for", {.activity = Leisure}, 0.5f},
        {"the same kind again", {.activity = Garden}, -1.1f},
        {"just left", {.pointId = "hall-1", .activity = Study}, -3},
        {"before that", {.pointId = "bench", .activity = Study}, -1.2f},
        {"and before that", {.pointId = "sofa-1", .activity = Study}, -0.5f},
        {"a change of room", {.zone = "kitchen", .activity = Study}, 2},
        {"the room of last time", {.zone = "yard", .activity = Study}, 0.8f},
        {"here, for long already", {.zone = "hall", .activity = Study}, 0},
        {"a storey not seen for long", {.activity = Study, .floor = 3}, 2.4f},
        {"company, far away", {.activity = Study, .distance = 10, .socialInterest = 1}, 0.88f}};
    for (const auto& c : cases) EXPECT_NEAR(chooser.Score(c.option), c.score, 1e-5) << c.name;

    EXPECT_FALSE(chooser.Wants({.activity = Study}));
    EXPECT_TRUE(chooser.Wants({.activity = Study, .home = true}));
    EXPECT_TRUE(chooser.Wants({.activity = Rest}));
}

TEST(FamilyChoice, KnowsTheStoreys)
{
    struct { float height; int floor; } cases[] = {{-2.8f, 0}, {0.05f, 1}, {0.5f, 1}, {4, 2}, {7.5f, 3}, {30, 3}, {-9, 0}};
    for (const auto& c : cases) EXPECT_EQ(HouseholdFloor(c.height), c.floor) << c.height;
}
