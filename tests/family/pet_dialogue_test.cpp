#include "game/family/pet/pet_dialogue.h"

#include "engine/data/files.h"
#include "engine/data/record.h"

#include <gtest/gtest.h>
#include <set>

using namespace KelboGame::Family;

namespace {

using enum PetDialogue::Place;
using enum FamilyDialogueSeason;
using Topic = PetDialogue::PetTopic;

/// Where it stands in the catalogue: 0 to 34 are the seasons' lines, seven each, 35 to 46 those of every day.
int NumberOf(const PetDialogue::Exchange& exchange)
{
    const auto all = PetDialogue::AuthoredExchanges();
    return int(std::ranges::find(all, &exchange) - all.begin());
}

}

TEST(PetDialogue, HasWhatItNeeds)
{
    const std::string voices = *Engine::Files::Read(CONTENT "/lines/always.json");
    std::set<std::string> keys;
    for (const auto* exchange : PetDialogue::AuthoredExchanges()) {
        keys.insert(exchange->Prompts[0]);
        for (const std::string& label : {exchange->EngageLabel, exchange->LeaveLabel})
            EXPECT_NE(voices.find('"' + label + '"'), voices.npos) << "the player has no voice for " << label;
    }
    EXPECT_EQ(keys.size(), 51u);
}

TEST(PetDialogue, TurnsBetweenTheSeasonAndEveryDay)
{
    for (std::uint64_t seed = 0; seed < 50; seed++) {
        PetDialogue dialogue(seed);
        for (const auto place : {Ground, Following, Passenger}) {
            Topic last = Topic::None;
            for (int turn = 0; turn < 30; turn++) {
                const auto& exchange = dialogue.Next(turn < 15 ? Winter : Spring, place, {});
                const int season = NumberOf(exchange) / 7;    // 5 and up: every day
                EXPECT_EQ(std::min(season, 5), turn % 3 == 2 ? 5 : turn < 15 ? 0 : 1);
                EXPECT_EQ(exchange.Setting(), place);
                EXPECT_NE(exchange.Topic, last);
                EXPECT_NE(exchange.Topic, Topic::Outing) << "nobody can be invited";
                last = exchange.Topic;
            }
        }
        EXPECT_GE(NumberOf(dialogue.Next(Radodo, Ground, {.canInvite = true})), 35);
    }
}

TEST(PetDialogue, NeverPraisesTheSunAtNight)
{
    for (const auto season : {Winter, Spring, Summer, Monsoon, Autumn})
        for (const auto place : {Ground, Following, Passenger}) {
            PetDialogue dialogue(3);
            for (int turn = 0; turn < 60; turn++) {
                const auto& exchange = dialogue.Next(season, place, {.canInvite = turn % 2 != 0, .dark = true});
                EXPECT_EQ(exchange.Setting(), place);
                for (const std::string& line : exchange.Prompts)
                    for (const char* seen : {"hoop", "itli", "chidiya"}) EXPECT_EQ(line.find(seen), line.npos) << line;
            }
        }
}

TEST(PetDialogue, SpeaksOfNoWindowInTheWind)
{
    for (const auto season : {Winter, Spring, Summer, Monsoon, Autumn}) {
        PetDialogue dialogue(3);
        for (int turn = 0; turn < 60; turn++) {
            const auto& exchange = dialogue.Next(season, Passenger, {.dark = turn % 2 != 0, .open = true});
            EXPECT_EQ(exchange.Setting(), Passenger);
            for (const std::string& line : exchange.Prompts)
                for (const char* seen : {"heesh", "indow", "hidki", "hhat"}) EXPECT_EQ(line.find(seen), line.npos) << line;
        }
    }
}

TEST(PetDialogue, ComesToEveryLine)
{
    PetDialogue dialogue(7);
    std::map<int, int> heard;
    for (int i = 0; i < 60; i++) heard[NumberOf(dialogue.Next(None, Ground, {.canInvite = true}))]++;
    ASSERT_EQ(heard.size(), 6u);
    for (const auto& [number, times] : heard) EXPECT_NEAR(times, 10, 1) << number;

    const auto& food = *PetDialogue::AuthoredExchanges()[35];
    const std::string first = dialogue.Opening(food);
    auto next = std::ranges::find(food.Prompts, first);
    for (int i = 0; i < 12; i++) {
        if (++next == food.Prompts.end()) next = food.Prompts.begin();
        EXPECT_EQ(dialogue.Opening(food), *next);
    }
}

TEST(PetDialogue, RemembersAfterARestart)
{
    PetDialogue before(1), after(2);
    for (int i = 0; i < 40; i++) before.Opening(before.Next(Summer, i % 2 ? Ground : Passenger, {.canInvite = true}));
    PetDialogueMemory memory;
    ASSERT_TRUE(Engine::Read(Engine::Write(before.Capture()), memory));
    after.Restore(memory);
    EXPECT_EQ(after.Capture(), before.Capture());

    const std::string food = "Malik, aaj khana kab milega?", company = "Malik, thodi der mere paas bhi baitho na.";
    after.Restore({{{food, 0, 9}, {company, 3, -5}, {"", 1, 0}, {"Bhow", 1, 0}, {food, -1, 2}}, {1, 1}, {99, -1, 3}, {Winter}});
    const PetDialogueMemory mended{{{food, 0, 5}, {company, 3, 0}}, {0, 0, 0}, {0, 0, 3}, {None, None, None}};
    EXPECT_EQ(after.Capture(), mended);

    for (auto& line : memory.lines) line.plays = INT32_MAX;
    memory.seasons = {FamilyDialogueSeason(77), FamilyDialogueSeason(-5), Autumn};
    after.Restore(memory);
    for (int i = 0; i < 40; i++) after.Next(FamilyDialogueSeason(77), Ground, {});
}

TEST(PetDialogue, SuggestsWhatCanBeAnswered)
{
    const auto all = PetDialogue::AuthoredExchanges();
    const auto& [play, outing, wait, food] = std::tie(*all[1], *all[2], *all[4], *all[35]);
    const struct {
        const char* name;
        const PetDialogue::Exchange& exchange;
        bool first, second, canInvite, trickFits;
        int reply;
    } cases[] = {
        {"a trick", play, true, true, true, true, 2},
        {"no room for it", play, true, true, true, false, 0},
        {"a ride", outing, true, true, true, true, 0},
        {"no seat", outing, true, true, false, true, 1},
        {"nothing recorded", food, false, false, true, true, -1},
        {"staying needs no voice", wait, true, false, true, true, 1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.exchange.Suggest(c.first, c.second, c.canInvite, c.trickFits), c.reply) << c.name;
    EXPECT_EQ(PetDialogue::TrickResponse(Radodo, 0), "Dekha mera kartab?");
    EXPECT_EQ(PetDialogue::TrickResponse(Autumn, 3), "Seat se panja mila! Ab patton ki taraf meri nazar.");
}

/// He speaks every 24 s at the most.
TEST(PetDialogue, DoesNotBoreInTenMinutesOfDriving)
{
    for (const auto season : {Winter, Spring, Summer, Monsoon, Autumn})
        for (std::uint64_t seed = 0; seed < 20; seed++) {
            PetDialogue pibo(seed);
            std::map<std::string, int> heard;
            for (int i = 0; i < 600 / 24; i++) heard[pibo.Opening(pibo.Next(season, Passenger, {}))]++;
            for (const auto& [line, times] : heard) EXPECT_LT(times, 3) << line;
        }
}
