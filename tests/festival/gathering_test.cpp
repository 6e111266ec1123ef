#include "game/festival/yard/radodo_gathering.h"
#include "on_the_lawn.h"

#include "engine/maths/ground.h"

using namespace Engine;
using namespace KelboGame::Festival;
using KelboGame::Character::Busy;
using KelboGame::Character::Moment;

namespace {

struct Gathering : OnTheLawn {
    /// He looks north, so what he sets down stands 0.8 m ahead of him.
    explicit Gathering(Vec3 at)
    {
        Solid({0, -0.5f, -60}, {30, 1, 90});
        man.SetPosition(at);
        Open();
        life.AutoConversations = false;
        guests.Configure(life, house, {{{8, 1, 8}, {3, 3, 3}}}, fireworks.Units());
        fireworks.Spectators = guests;
        fireworks.Burst.Add<&RadodoGathering::React>(guests);
    }
    void Run(double seconds)
    {
        for (double next = 0, t = 0; t < seconds; t += Frame) {
            if (t >= next) guests.Tick(), next += 0.15;
            life.EndSmallTalk();    // they have better things to do
            Step(Frame);
        }
    }
    float From(const FamilyNpc& member, std::int32_t unit) const
    {
        return GroundDistance(member.object.Position(), fireworks.Find(unit)->Position);
    }

    RadodoGathering& guests = fireworks.object.Add<RadodoGathering>();
};

}

TEST(RadodoGathering, StepsBackFromAFireworkAndWatchesIt)
{
    Gathering lawn({0, 0, -2});
    const auto rocket = lawn.SetDown(lawn.Rocket);
    auto& unit = *lawn.fireworks.Find(rocket);
    EXPECT_FALSE(lawn.guests.ClearToLight(unit));
    lawn.Run(9.5);
    EXPECT_TRUE(lawn.guests.ClearToLight(unit));
    for (const FamilyNpc* member : {&lawn.dadi, &lawn.mirvan}) {
        EXPECT_TRUE(member->WatchingFirework());
        EXPECT_GT(lawn.From(*member, rocket), unit.WatchRadius + member->Clearance());
        const Vec3 ahead = member->object.Rotation() * Forward;
        EXPECT_LT(Angle(ahead, Flat(unit.Position - member->object.Position())), 10);
    }
    EXPECT_TRUE(lawn.fireworks.CancelPlaced(rocket));
    lawn.Run(20);
    EXPECT_FALSE(lawn.dadi.WatchingFirework());
    EXPECT_LT(Distance(lawn.dadi.object.Position(), {}), 0.2f) << lawn.dadi.Status();
}

TEST(RadodoGathering, WhoComesAlongStepsBackFarFromHomeToo)
{
    Gathering lawn({0, 0, -50});
    lawn.mirvan.object.SetPosition({1, 0, -50});
    ASSERT_TRUE(lawn.mirvan.ResumeLongDrive());
    const auto fountain = lawn.SetDown(lawn.Fountain);
    auto& unit = *lawn.fireworks.Find(fountain);
    EXPECT_FALSE(lawn.guests.ClearToLight(unit));
    lawn.Run(5);
    EXPECT_TRUE(lawn.guests.ClearToLight(unit));
    EXPECT_TRUE(lawn.fireworks.CancelPlaced(fountain));
    lawn.Run(1);
    EXPECT_FALSE(lawn.mirvan.WatchingFirework());
    EXPECT_TRUE(lawn.mirvan.Following());
}

TEST(RadodoGathering, InvitesAndSendsHome)
{
    Gathering lawn({0, 0, -9});
    EXPECT_EQ(lawn.guests.Toggle(0), "No clear route right now. Try an open spot in the front yard.");    // there is no lawn
    const auto fountain = lawn.SetDown(lawn.Fountain);
    EXPECT_EQ(lawn.guests.Toggle(0), "Dadi is joining you outside.");
    EXPECT_EQ(lawn.guests.Toggle(1), "Mirvan is joining you outside.");
    EXPECT_EQ(lawn.guests.Toggle(2), "They are unavailable right now.");
    lawn.Run(25);
    for (const FamilyNpc* member : {&lawn.dadi, &lawn.mirvan}) {
        EXPECT_TRUE(member->AtCelebrationSpot()) << member->Status();
        EXPECT_LT(lawn.From(*member, fountain), 6);
    }
    EXPECT_GT(Distance(lawn.dadi.object.Position(), lawn.mirvan.object.Position()), 1.3f);

    EXPECT_EQ(lawn.guests.Toggle(0), "Dadi is returning to their routine.");
    EXPECT_EQ(lawn.guests.Audience(), 1);
    lawn.man.SetPosition({0, 0, -100});
    lawn.Run(20);
    EXPECT_EQ(lawn.guests.Audience(), 0);
    EXPECT_EQ(lawn.guests.Toggle(0), "Come closer to home to celebrate with your family.");
    EXPECT_LT(Distance(lawn.dadi.object.Position(), {}), 0.2f) << lawn.dadi.Status();
    EXPECT_LT(Distance(lawn.mirvan.object.Position(), {0, 0, 1.8f}), 0.2f) << lawn.mirvan.Status();
}

TEST(RadodoGathering, EndsWhenNothingMoreComes)
{
    for (const bool goesInside : {false, true}) {
        Gathering lawn({0, 0, -9});
        const auto fountain = lawn.SetDown(lawn.Fountain);
        lawn.guests.Toggle(0);
        lawn.Run(160);
        EXPECT_EQ(lawn.guests.Audience(), 1) << "it still stands there";
        EXPECT_TRUE(lawn.fireworks.CancelPlaced(fountain));
        if (goesInside) lawn.man.SetPosition({8, 0, 8});
        lawn.Run(30);
        EXPECT_EQ(lawn.guests.Audience(), goesInside ? 0 : 1);
        lawn.Run(130);
        EXPECT_EQ(lawn.guests.Audience(), 0);
    }
}

TEST(RadodoGathering, WaitsWhileHeBuysTheNextOne)
{
    Gathering lawn({0, 0, -9});
    const auto fountain = lawn.SetDown(lawn.Fountain);
    lawn.guests.Toggle(0);
    EXPECT_TRUE(lawn.fireworks.CancelPlaced(fountain));
    bool shops = true;
    Moment::Of(lawn).Ask(lawn.guests, Busy::Shop, [&] { return shops; });
    lawn.Run(200);
    EXPECT_EQ(lawn.guests.Audience(), 1);
    shops = false;
    lawn.Run(140);
    EXPECT_EQ(lawn.guests.Audience(), 1);
    lawn.Run(20);
    EXPECT_EQ(lawn.guests.Audience(), 0);
}

TEST(RadodoGathering, SaysWhatFitsTheFirework)
{
    Gathering lawn({0, 0, -9});
    std::vector<FamilyVoiceLine> lines;
    for (const char* kind : {"sky", "fountain", "general"}) {
        lines.push_back(Recorded(kind, 0.5));
        lines.back().id = std::string("radodo-watch-") + kind;
    }
    lawn.dadi.voiceBank = Bank("dadi", lines);
    lawn.SetDown(lawn.Fountain);
    lawn.guests.Toggle(0);
    lawn.Run(25);
    std::vector<std::string> said;
    const auto burst = [&](Vec3 at) {
        lawn.guests.React(lawn.Fountain, at);
        lawn.Run(0.2);
        said.push_back(lawn.life.Subtitle());
        lawn.Run(14);
    };
    burst({0, 0, -30});    // too far away
    for (int i = 0; i < 3; i++) burst({0, 0, -8});
    lawn.guests.React(lawn.Rocket, {0, 0, -8});
    for (const double seconds : {1.8, 0.4}) {    // while it rises, and once it has burst
        lawn.Run(seconds);
        said.push_back(lawn.life.Subtitle());
    }
    EXPECT_EQ(said, (std::vector<std::string>{"", "fountain", "general", "", "", "sky"}));
}

TEST(RadodoGathering, LetsParentsWarnFirst)
{
    Gathering lawn({0, 0, -9});
    const auto add = [&](const char* id, Vec3 at) -> FamilyNpc& {
        auto& member = lawn.Member(id, lawn.Place(id, FamilyActivity::Leisure, at));
        member.Initialize(nullptr);
        member.voiceBank = Bank(id, {Recorded("anything", 0.5)});
        return member;
    };
    add("chacha", {0, 0, -7.2f});
    add("papa", {7, 0, -8});
    lawn.guests.Configure(lawn.life, lawn.house, {}, lawn.fireworks.Units());
    const auto fountain = lawn.SetDown(lawn.Fountain);
    EXPECT_FALSE(lawn.guests.ClearToLight(*lawn.fireworks.Find(fountain)));
    EXPECT_EQ(lawn.life.Speaker(), "Papa");
    EXPECT_EQ(lawn.life.Subtitle(), "Beta, dekho aage! Zara sambhalkar!");
}
