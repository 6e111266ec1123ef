#include "game/family/tasks/family_commands.h"

#include "engine/data/asset.h"
#include "game/family/house/house_ceiling_fan.h"
#include "game/spoken/family_brain_asset.h"
#include "tests/family/at_home.h"

#include <map>
#include <set>

using namespace Engine;
using namespace KelboGame::Family::Actions;

namespace {

/// Dadi is told things; Papa and Oskira hear it, Mummy is too far away.
class Told : public Household {
public:
    Told()
    {
        Open();
        man.SetPosition({0, 0, 2});
    }

    FamilyCommands::Routed Tell(const std::string& words, const std::string& action)
    {
        return FamilyCommands::Of(life).RouteCommand(dadi, words, {.speech = "yes", .subtitle = "yes", .action = action},
                                                     [](std::string_view group) {
                                                         return FamilyVariant{std::string(group), std::string(group)};
                                                     });
    }

    FamilyNpc& dadi = Member("dadi", Place("home", FamilyActivity::Leisure, {0, 0, 0}));
    FamilyNpc& papa = Member("papa", Place("papa", FamilyActivity::Leisure, {2, 0, 0}));
    FamilyNpc& oskira = Member("oskira", Place("oskira", FamilyActivity::Leisure, {4, 0, 0}));
    FamilyNpc& neka = Member("neka", Place("neka", FamilyActivity::Leisure, {-12, 0, -8}));
};

}

TEST(Commands, FindWhoIsMeant)
{
    const struct {
        const char *words, *action;
        std::set<std::string> obey;
        const char* answer;
    } cases[] = {
        {"idhar aao", "come", {"dadi"}, "yes"},
        {"papa idhar aao", "come", {"papa"}, "Papa, idhar aao, Tavren bula raha hai!"},
        {"papa oskira ताली बजाओ", "clap", {"papa", "oskira"}, "Oskira aur Papa, taali bajao!"},
        {"dadi papa idhar aao", "come", {"dadi", "papa"}, "yes"},
        {"papa ke saath aao", "come", {"dadi"}, "yes"},
        {"sab log idhar aao", "come", {"dadi", "papa", "oskira"}, "yes"},
        {"mummy sab log idhar aao", "come", {"dadi", "papa", "oskira", "neka"}, "yes"},
        {"sabzi lekar aao", "come", {"dadi"}, "yes"},
        {"oskira ko bulao", "call", {"dadi"}, "yes"},
        {"sabko bulao", "call", {"dadi"}, "yes"},
        {"bulao", "call", {}, "cannot"},
        {"doggy ko khaana do", "feed_pet", {}, "cannot"},    // there is none
        {"chaand lao", "fetch", {}, "cannot"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.words);
        Told home;
        const auto routed = home.Tell(c.words, c.action);
        std::set<std::string> obey;
        for (const auto& member : routed.obeys) obey.insert(member->profile->actorId);
        EXPECT_EQ(obey, c.obey);
        EXPECT_EQ(routed.reply.subtitle, c.answer);
        EXPECT_EQ(routed.closes, obey.contains("dadi")) << "she can't go while she talks";
    }
}

TEST(Commands, WhateverTheyPromiseIsADeed)
{
    const Restore made(Assets::made, MADE);
    std::map<std::string, std::string> missing;    // once, though all ten promise it
    for (const std::string who :
         {"dorwenna", "dovil", "mirvan", "oskira", "papa", "neka", "dadi", "dada", "chacha", "chachi"}) {
        const auto member = Load<FamilyBrainAsset>("spoken/" + who);
        ASSERT_TRUE(member && member->Book()) << who;
        for (const FamilyReplyGroup& group : member->Book()->groups)
            if (!group.action.empty() && !Deed::Named(group.action)) missing[group.action] = group.id;
    }
    for (const auto& [action, group] : missing)
        ADD_FAILURE() << group << " promises \"" << action << "\", which has no row in Deeds (family_deeds.cpp)";
}

TEST(Commands, AFanRunsOrStandsAndNothingElse)
{
    Told home;
    auto& fan = home.Create("Fan").Add<KelboGame::House::HouseCeilingFan>();
    fan.object.SetPosition({1, 2.6f, 0});
    EXPECT_EQ(home.Tell("पंखा धीमा करो", "adjust").refusal, "cannot");
    EXPECT_EQ(home.Tell("पंखा बंद करो", "switch_off").refusal, "");
}

TEST(Commands, FarOutsideNobodyPromisesWhatTheHouseHolds)
{
    Told home;
    const Vec3 lane{0, 0, 500};
    home.man.SetPosition(lane);
    home.dadi.object.SetPosition(lane + Forward);
    for (const auto& [words, action] : {std::pair("chai lao", "fetch"), {"safai karo", "clean"}, {"oskira ko bulao", "call"}, {"remote do", "give"}})
        EXPECT_EQ(home.Tell(words, action).refusal, "cannot_here") << words;
    for (const auto& [words, action] : {std::pair("idhar aao", "come"), {"haath milao", "shake_hands"}, {"phone do", "give"}})
        EXPECT_EQ(home.Tell(words, action).refusal, "") << words;
    EXPECT_EQ(home.Tell("mummy idhar aao", "come").refusal, "cannot") << "she finds no way there";
}

TEST(Commands, AllWhoAreToSitFindSeatsOfTheirOwn)
{
    Told home;
    home.Place("bed", FamilyActivity::Leisure, {0, 0, 3.5f}, 180, 0.4f).availableHours = {22, 6};
    EXPECT_EQ(home.Tell("baith jao", "sit").refusal, "cannot") << "it isn't night";
    for (const float x : {-2.f, 0.f, 2.f})
        home.Place("seat", FamilyActivity::Leisure, {x, 0, 5}, 180, 0.4f);
    EXPECT_EQ(home.Tell("sab log baith jao", "sit").obeys.size(), 3u);
    home.Run(25);
    for (const FamilyNpc* member : {&home.dadi, &home.papa, &home.oskira}) EXPECT_EQ(member->SeatWeight(), 1) << member->profile->actorId;
    const auto* seat = home.dadi.Point();
    EXPECT_EQ(home.Tell("baith jao", "sit").obeys.size(), 1u);
    home.Run(1);
    EXPECT_EQ(home.dadi.SeatWeight(), 1) << "she sat already";
    EXPECT_EQ(home.dadi.Point(), seat);
}

TEST(Commands, WhoHasRefusedDoesItWhenAskedAgain)
{
    Told home;
    home.life.gameMinutes = 23.5 * 60;
    int refused = 0;
    for (int i = 0; i < 100; i++) {
        if (home.Tell("ghar ka chakkar lagao", "house_walk").refusal.empty()) continue;
        refused++;
        EXPECT_EQ(home.Tell("ghar ka chakkar lagao", "house_walk").refusal, "");
    }
    EXPECT_GT(refused, 10);
    EXPECT_LT(refused, 50);
}

TEST(Commands, ATalkLetsArmsSinkAndTheDeedGoesOn)
{
    const struct {
        FamilyActionTasks::Task (*makes)(FamilyNpc& dadi);
        const char* step;
    } cases[] = {{[](FamilyNpc& dadi) { return FamilyActionTasks::Gesture(dadi, GestureKind::Cheer, 6); }, "gesture"},
                 {FamilyActionTasks::Record, "phone up"}};    // the phone goes down with its hand
    for (const auto& c : cases) {
        SCOPED_TRACE(c.step);
        AtHome home;
        home.Open();
        home.Stand({0, 0, 2});
        auto& queue = FamilyTaskQueue::Of(home.dadi);
        ASSERT_TRUE(queue.Queue(c.makes(home.dadi)));
        for (int i = 0; i < 600 && !queue.Arms().Reaching(FamilyArmIK::Right); i++) home.Step(home.Frame);
        const Object* phone = queue.Arms().Held(FamilyArmIK::Right);
        ASSERT_TRUE(home.life.BeginOpenConversation(home.dadi));
        home.Run(1);
        EXPECT_EQ(queue.Arms().Weight(FamilyArmIK::Right), 0);
        EXPECT_EQ(queue.Arms().Held(FamilyArmIK::Right), phone);
        home.life.EndOpenConversation(false);
        home.Run(1);
        EXPECT_EQ(queue.TaskStep(), c.step);
        EXPECT_EQ(queue.Arms().Weight(FamilyArmIK::Right), 1);
        home.Run(8);
        EXPECT_FALSE(queue.TaskActive());
    }
}
