#include "household.h"

#include "engine/maths/ground.h"

using enum FamilyActivity;
using enum FamilyPhase;

TEST(FamilyNpc, LeavesHomeOneAfterTheOther)
{
    Household house;
    const char* names[] = {"dadi", "dorwenna", "mirvan"};
    FamilyNpc* members[3];
    for (int i = 0; i < 3; i++) {
        auto& home = house.Place(std::string("home-") + names[i], Leisure, {float(3 * i), 0, 0});
        house.Place(std::string("walk-") + names[i], Walk, {float(3 * i), 0, 6});
        members[i] = &house.Member(names[i], home);
    }
    house.life.gameMinutes = 720;
    house.Open();
    double settled[3] = {}, left[3] = {};
    house.Run(12, [&](double t) {
        for (int i = 0; i < 3; i++) {
            if (members[i]->Phase() == Active && settled[i] == 0) settled[i] = t;
            if (members[i]->Phase() == Leaving && left[i] == 0) left[i] = t;
        }
    });
    for (int i = 0; i < 3; i++) {
        EXPECT_GT(settled[i], 0) << names[i];
        EXPECT_GT(left[i], settled[i]) << names[i];
        EXPECT_LE(left[i] - settled[i], 5.05 + 2 * i) << names[i];
        EXPECT_EQ(members[i]->LastRecovery(), "");
    }
}

namespace {

/// A passage of 0.7 m: nobody can step aside in it.
class Passage : public Household {
public:
    Passage()
    {
        Solid({-0.85f, 1, 6}, {1, 2, 8});
        Solid({0.85f, 1, 6}, {1, 2, 8});
        life.gameMinutes = 720;
    }

    FamilyActivityPoint& home = Place("home", Leisure, {0, 0, 0});
    FamilyActivityPoint& far = Place("far", Walk, {0, 0, 12});
    FamilyNpc& dadi = Member("dadi", home);
};

}

TEST(FamilyNpc, GivesUpWhereTheWayIsClosed)
{
    struct { const char* reason; bool inTheMesh; double after; } cases[] = {
        {"Passage blocked; choosing another task", false, 5.5}, {"Destination unreachable", true, 1.2 + 3 * 0.8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reason);
        Passage house;
        house.Open();
        ASSERT_TRUE(house.dadi.GoTo(&house.far));
        house.Run(6);
        ASSERT_GT(house.dadi.object.Position().z, 2);
        auto& wall = house.Solid({0, 1, house.dadi.object.Position().z + 0.6f}, {1, 2, 0.2f});
        if (c.inTheMesh) house.ground.SetEnabled(false);
        house.Run(c.after - 0.1);
        EXPECT_EQ(house.dadi.Phase(), Travelling);
        house.Run(0.8);
        EXPECT_EQ(house.dadi.LastRecovery(), c.reason);
        EXPECT_EQ(house.dadi.Phase(), Waiting);
        EXPECT_EQ(house.dadi.PathFailures(), 1);
        EXPECT_FALSE(house.far.Owner());

        house.ground.SetEnabled(true);
        Engine::Destroy(wall.object);
        house.Run(69, [&](double) { ASSERT_NE(house.dadi.Point(), &house.far); });
    }
}

TEST(FamilyNpc, StepsBeforeASofaTurnsAndOnlyThenSitsDown)
{
    Household house;
    auto& home = house.Place("home", Leisure, {0, 0, 0});
    auto& sofa = house.Place("sofa", Leisure, {3, 0, 2}, 90, 0.98f);
    auto& mirvan = house.Member("mirvan", home);
    auto& cushion = house.Solid({2.02f, 0.2f, 2}, {0.8f, 0.4f, 2});
    sofa.contactColliders = {cushion};
    house.life.gameMinutes = 720;
    house.Open();
    ASSERT_TRUE(mirvan.GoTo(&sofa));

    const Engine::Vec3 contact{2.02f + 0.33f, 0, 2}, seat = sofa.seat->Position();
    const auto& figure = *mirvan.object.Below<Engine::Animation::Figure>();
    double began = -1, sat = -1;
    house.Run(20, [&](double t) {
        const Engine::Vec3 here = mirvan.object.Position();
        if (began < 0 && mirvan.SeatWeight() > 0) {
            began = t;
            EXPECT_LE(Engine::Length(Engine::Vec3{here.x - contact.x, 0, here.z - contact.z}), 0.045f);
            EXPECT_LE(Engine::Angle(mirvan.object.Rotation(), sofa.approach->Rotation()), 3);
        }
        if (sat < 0 && mirvan.Phase() == Active && mirvan.Point() == &sofa) sat = t;
        if (sat > 0 && mirvan.Phase() == Active && t > sat + 0.3) {
            EXPECT_LT(Engine::Distance(figure.Bone(Engine::Animation::Role::Hips)->Position(), seat + Engine::Up * 0.1f), 0.01f);
        }
    });
    ASSERT_GT(began, 0);
    EXPECT_NEAR(sat - began, 1.4, 0.05);
}

TEST(FamilyNpc, SlipsOntoAChairAtATableFromItsSideAndOutAgain)
{
    Household house;
    auto& home = house.Place("home", Leisure, {0, 0, 0});
    auto& chair = house.Place("chair", Study, {3, 0, 2});
    chair.seated = true;
    chair.seat = house.Create("Seat", &chair.object);
    chair.seat->SetPosition({3.6f, 0.45f, 1.85f});
    chair.seatStandDistance = 0.18f;
    chair.exit = chair.approach;
    auto& papa = house.Member("papa", home);
    house.life.gameMinutes = 720;
    house.Open();
    ASSERT_TRUE(papa.GoTo(&chair));
    float intoTheChair = 0;    // standing
    house.Run(15, [&](double) {
        if (papa.SeatWeight() == 0) intoTheChair = std::max(intoTheChair, papa.object.Position().x);
    });
    EXPECT_LT(intoTheChair, 3.13f);
    ASSERT_EQ(papa.SeatWeight(), 1);
    EXPECT_NEAR(papa.object.Position().x, 3.6f, 0.01f);
    ASSERT_TRUE(papa.GoTo(&home));
    while (papa.SeatWeight() > 0) house.Step(house.Frame);
    EXPECT_NEAR(papa.object.Position().x, 3, 0.13f);
}

TEST(FamilyNpc, TakesItsTimeToLieDownAndToGetUpAlsoUnseen)
{
    Household house;
    auto& home = house.Place("home", Leisure, {0, 0, 0});
    auto& bed = house.Place("bed", Rest, {3, 0, 2}, 90, 0.95f);
    bed.reclined = true;
    auto& dadi = house.Member("dadi", home);
    dadi.nightRestPoint = bed;
    bed.availableHours = {21, 6};
    auto& figure = *dadi.object.Below<Engine::Animation::Figure>();
    house.life.gameMinutes = 20 * 60;
    house.Open();
    house.life.gameMinutes = 23 * 60;
    double began = -1, lay = -1, rose = -1, up = -1;
    house.Run(25, [&](double t) {
        figure.Seen(INFINITY);
        if (began < 0 && dadi.SeatWeight() > 0) began = t;
        if (lay < 0 && dadi.Phase() == Active && dadi.Point() == &bed) lay = t;
    });
    EXPECT_NEAR(lay - began, 3.85, 0.05);
    EXPECT_TRUE(dadi.IsPrivate());
    house.life.gameMinutes = 24 * 60 + 6.5 * 60;
    house.Run(10, [&](double t) {
        figure.Seen(INFINITY);
        if (rose < 0 && dadi.Phase() == Leaving) rose = t;
        if (up < 0 && rose >= 0 && dadi.SeatWeight() == 0) up = t;
    });
    EXPECT_NEAR(up - rose, 3.05, 0.05);
}

TEST(FamilyNpc, SleepsAlreadyWhenTheGameBeginsAtNight)
{
    Household house;
    auto& home = house.Place("home", Leisure, {0, 0, 0});
    auto& bed = house.Place("bed", Rest, {3, 0, 2}, 90, 0.95f);
    bed.reclined = true;
    auto& dadi = house.Member("dadi", home);
    dadi.nightRestPoint = bed;
    house.life.gameMinutes = 23 * 60;
    house.Open();
    EXPECT_TRUE(dadi.Asleep());
    EXPECT_EQ(dadi.SeatWeight(), 1);
    house.life.gameMinutes = 24 * 60 + 6.5 * 60;
    house.Run(12, [](double) {});
    EXPECT_EQ(dadi.SeatWeight(), 0);
    EXPECT_FALSE(dadi.Asleep());
}

TEST(FamilyNpc, MakesRoomWhereTwoMeet)
{
    Household house;
    house.Solid({-1.3f, 1, 6}, {1, 2, 8});
    house.Solid({1.3f, 1, 6}, {1, 2, 8});    // a corridor of 1.6 m
    auto& south = house.Place("south", Leisure, {0, 0, 0});
    auto& north = house.Place("north", Leisure, {0, 0, 12}, 180);
    auto& dadi = house.Member("dadi", south);
    auto& mirvan = house.Member("mirvan", north);
    auto& farNorth = house.Place("far-north", Walk, {1.2f, 0, 12});
    auto& farSouth = house.Place("far-south", Walk, {-1.2f, 0, 0});
    house.life.gameMinutes = 720;
    house.Open();
    ASSERT_TRUE(dadi.GoTo(&farNorth) && mirvan.GoTo(&farSouth));
    bool dadiCame = false, mirvanCame = false;
    house.Run(40, [&](double) {
        dadiCame |= dadi.Point() == &farNorth && dadi.Phase() == Active;
        mirvanCame |= mirvan.Point() == &farSouth && mirvan.Phase() == Active;
        EXPECT_GT(Engine::Distance(dadi.object.Position(), mirvan.object.Position()), 0.3f);
    });
    EXPECT_TRUE(dadiCame && mirvanCame);
    EXPECT_EQ(dadi.PathFailures() + mirvan.PathFailures(), 0);
}

TEST(FamilyNpc, NeverLocksThePlayerIn)
{
    struct { const char* name; Engine::Vec3 member, from; bool deadEnd; } cases[] = {
        {"in a doorway", {0, 0, 4}, {0, 0, 2.2f}, false},
        {"between her and the frame of a door", {-0.21f, 0, 3.5f}, {0.35f, 0, 3.64f}, false},
        {"in a passage without a way out", {0, 0, 5}, {0, 0, 2.2f}, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Household house;
        house.Solid({-5.45f, 1, 4}, {10, 2, 0.2f});
        house.Solid({5.45f, 1, 4}, {10, 2, 0.2f});    // a wall with a door of 0.9 m
        if (c.deadEnd) {
            house.Solid({-0.95f, 1, 6}, {1, 2, 4});
            house.Solid({0.95f, 1, 6}, {1, 2, 4});
        }
        auto& dadi = house.Member("dadi", house.Place("home", Leisure, c.member, 180));
        house.life.gameMinutes = 720;
        house.man.SetPlace({c.from, {}});
        house.Open();
        house.Use<Engine::Input>().Feed(Engine::Key::W, true);
        house.Run(8);
        EXPECT_GT(house.man.Position().z, 6.5f) << dadi.Status();
    }
}

TEST(FamilyNpc, SlipsPastHimButNeverTakesHisPlace)
{
    struct { const char* name; Engine::Vec3 his; bool comes; } cases[] = {
        {"in a doorway", {0, 0, 4}, true}, {"where she wants to be", {0, 0, 7}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Household house;
        house.Solid({-5.45f, 1, 4}, {10, 2, 0.2f});
        house.Solid({5.45f, 1, 4}, {10, 2, 0.2f});
        auto& dadi = house.Member("dadi", house.Place("home", Leisure, {0, 0, 1}));
        auto& there = house.Place("there", Leisure, {0, 0, 7});
        house.life.gameMinutes = 720;
        house.life.AutoConversations = false;
        house.man.SetPosition(c.his);
        house.Open();
        ASSERT_TRUE(dadi.GoTo(&there));
        bool came = false;
        float nearest = INFINITY;
        house.Run(16, [&](double) {
            came |= dadi.Point() == &there && dadi.Phase() == Active;
            nearest = std::min(nearest, Engine::GroundDistance(dadi.object.Position(), house.man.Position()));
        });
        EXPECT_EQ(came, c.comes);
        EXPECT_TRUE(c.comes || nearest > 0.5f) << nearest;
    }
}

/// In a narrow room he stands where one gets into bed, or to a chair at a table: not where one stays.
TEST(FamilyNpc, GetsToItsSeatPastHim)
{
    struct { const char* name; Engine::Vec3 his; bool lies; } cases[] = {
        {"in the way to a bed", {0, 0, 5.6f}, true}, {"beside the bed", {0, 0, 7}, true}, {"beside the chair", {0, 0, 7}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Household house;
        house.Solid({-0.95f, 1, 6}, {1, 2, 6});
        auto& furniture = house.Solid({0.95f, 0.2f, 6}, {1, 0.4f, 6});
        auto& dadi = house.Member("dadi", house.Place("home", Leisure, {0, 0, 1}));
        auto& there = house.Place("there", c.lies ? Rest : Study, {0, 0, 7}, -90, 0.93f);
        there.reclined = c.lies;
        there.contactColliders = {furniture};
        if (!c.lies) there.seatStandDistance = 0.18f, there.exit = there.approach;
        house.life.gameMinutes = 720;
        house.life.AutoConversations = false;
        house.man.SetPosition(c.his);
        house.Open();
        ASSERT_TRUE(dadi.GoTo(&there));
        bool came = false;
        house.Run(20, [&](double) { came |= dadi.Point() == &there && dadi.Phase() == Active; });
        EXPECT_TRUE(came) << dadi.LastRecovery();
    }
}

TEST(FamilyNpc, MakesRoomOnTheStairs)
{
    struct { const char* name; float from, to; } cases[] = {{"up", 1.2f, 6.5f}, {"down", 6.9f, 1.4f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Household house;
        house.Solid({-1.08f, 2, 4}, {1, 4, 8});
        house.Solid({1.08f, 2, 4}, {1, 4, 8});    // as wide as at home
        for (int step = 1; step <= 10; step++) {
            const float z = 2 + 0.28f * float(step);
            house.Solid({0, 0.0875f * float(step), (z + 8) / 2}, {1.16f, 0.175f * float(step), 8 - z});
        }
        auto& dadi = house.Member("dadi", house.Place("home", Leisure, {0, 0.875f, 3.54f}, 180));
        house.life.gameMinutes = 720;
        const bool up = c.to > c.from;
        house.man.SetPlace({{0, up ? 0 : 1.75f, c.from}, Engine::Turn(up ? 0 : 180, Engine::Up)});
        house.Open();
        house.Use<Engine::Input>().Feed(up ? Engine::Key::W : Engine::Key::S, true);
        double passed = 0;
        house.Run(9, [&](double t) {
            if (!passed && (house.man.Position().z - c.to) * (up ? 1 : -1) > 0) passed = t;
        });
        EXPECT_TRUE(passed) << dadi.Status();
        EXPECT_LT(passed, 6);
        EXPECT_GT(dadi.YieldCount(), 0);
    }
}

TEST(FamilyNpc, LetsHimThroughWhileSheTalksInADoorway)
{
    Household house;
    house.Solid({-5.45f, 1, 4}, {10, 2, 0.2f});
    house.Solid({5.45f, 1, 4}, {10, 2, 0.2f});
    auto& dadi = house.Member("dadi", house.Place("home", Leisure, {0, 0, 4}, 180));
    house.life.gameMinutes = 720;
    house.man.SetPlace({{0, 0, 2.8f}, {}});
    house.Open();
    house.Run(1);
    ASSERT_TRUE(dadi.Talking() || house.life.BeginPlayerConversation(dadi));
    house.Use<Engine::Input>().Feed(Engine::Key::W, true);
    const auto hips = [](Engine::Object& person) {
        return person.Below<Engine::Animation::Figure>()->Bone(Engine::Animation::Role::Hips)->Position();
    };
    float nearest = INFINITY;
    house.Run(2.5, [&](double) { nearest = std::min(nearest, Engine::GroundDistance(hips(house.man), hips(dadi.object))); });
    EXPECT_GT(house.man.Position().z, 5);
    EXPECT_GT(nearest, 0.3f) << "they turn their shoulders, and nobody walks through her";
}

namespace {

/// Two launches of the same house.
class Launch : public Household {
public:
    explicit Launch(const std::string& folder)
    {
        life.persist = true;
        life.saveDirectoryOverride = folder;
        Open();
    }

    FamilyActivityPoint& home = Place("home", Leisure, {0, 0, 0});
    FamilyActivityPoint& sofa = Place("sofa", Leisure, {6, 0, 2}, 90, 0.98f);
    FamilyNpc& dadi = Member("dadi", home);
};

}

TEST(FamilyLife, GoesOnAfterARestart)
{
    const TempFolder folder;
    {
        Launch first(folder / "");
        EXPECT_EQ(first.life.Day(), 1);
        EXPECT_NEAR(first.life.Hour(), 8, 0.01);
        EXPECT_EQ(first.life.LaunchCount(), 1);
        first.life.gameMinutes = 2000;
        ASSERT_TRUE(first.dadi.GoTo(&first.sofa));
        first.Run(20);
        ASSERT_EQ(first.dadi.Phase(), Active);
        first.dadi.needs.social = 0.75f;
        auto& talks = first.life.Memory(first.dadi);
        talks.asked = {"lost-glasses", "no such question"};
        talks.lastTopic = "lost-glasses", talks.remembered = "exam";
        first.life.Quitting();
        EXPECT_EQ(first.life.SaveError(), "");
    }
    const float left = ReadSave(folder / "family-life-v1.json")->actors[0].remaining;
    ASSERT_GT(left, 8);

    Engine::Files::Replace(folder / "family-life-v1.json.bak", *Engine::Files::Read(folder / "family-life-v1.json"));
    Engine::Files::Replace(folder / "family-life-v1.json", std::string(256'001, ' '));
    Launch second(folder / "");
    EXPECT_EQ(second.life.LaunchCount(), 2) << "from the backup";
    EXPECT_NEAR(second.life.gameMinutes, 2010.7, 1);
    EXPECT_NEAR(second.dadi.needs.social, 0.755f, 0.01f);
    const auto& talks = second.life.Memory(second.dadi);
    EXPECT_EQ(talks.asked, std::set<std::string>{"lost-glasses"});
    EXPECT_EQ(talks.lastTopic + " " + talks.remembered, "lost-glasses exam");
    EXPECT_LT(Engine::Length(second.dadi.object.Position()), 0.1f) << "everybody sets out from home";
    EXPECT_EQ(second.dadi.Point(), &second.sofa);
    double arrived = 0, rose = 0;
    second.Run(left + 25, [&](double t) {
        if (!arrived && second.dadi.Phase() == Active) arrived = t;
        if (!rose && second.dadi.Phase() == Leaving) rose = t;
    });
    EXPECT_NEAR(rose - arrived, left, 0.1) << "and stays as long as was left";
}

TEST(FamilyLife, WritesInTheBackgroundAndSaysWhatWentWrong)
{
    const TempFolder folder;
    Launch house(folder / "");
    house.Run(46);
    for (int i = 0; i < 60'000 && !ReadSave(folder / "family-life-v1.json"); i++) usleep(1000);    // another thread writes
    EXPECT_TRUE(ReadSave(folder / "family-life-v1.json"));
    Engine::Files::Replace(folder / "taken", "a file where the folder should be");
    house.life.saveDirectoryOverride = folder / "taken";
    EXPECT_FALSE(house.life.Save());
    EXPECT_NE(house.life.SaveError(), "");
    EXPECT_EQ(house.log.back().find("Family save failed: "), 0u);
}

TEST(FamilyLife, ChoosesWhereThePlayerWakesUp)
{
    const std::vector<HouseArrivalSpot> spots = {{.id = "bed", .bedroom = true}, {.id = "hall"}, {.id = "terrace"}};
    struct { const char* name; int launch, nextBedroom; const char* previous; int random, index; } cases[] = {
        {"the first time in bed", 1, 0, "", 1, 0}, {"then elsewhere", 2, 5, "bed", 0, 1},
        {"never twice in a row", 3, 5, "hall", 0, 2}, {"round the list", 3, 5, "terrace", 2, 1},
        {"in bed again", 5, 5, "hall", 1, 0}};
    for (const auto& c : cases)
        EXPECT_EQ(FamilyLife::SelectArrival(spots, c.launch, c.nextBedroom, c.previous, c.random), c.index) << c.name;
    EXPECT_EQ(FamilyLife::SelectArrival({}, 1, 0, "", 7), -1);
}
