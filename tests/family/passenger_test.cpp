#include "game/family/household/passenger_talk.h"

#include "game/vehicles/city_vehicle.h"
#include "household.h"

#include <map>

using namespace Engine;
using namespace KelboGame;
using Says = FamilyRideEvent;

namespace {

/// What was said, and how often.
struct Ear final : Component {
    FamilyLife* life = nullptr;
    std::map<std::string, int> heard;
    void Hear()
    {
        if (!life->Subtitle().empty()) heard[life->Subtitle()]++;
    }
};

/// Dorwenna beside the driver, who is told how he drives.
struct Passenger : Household {
    FamilyNpc& actor = Member("dorwenna", Place("home", FamilyActivity::Leisure, {0, 0, 8}));
    Vehicles::CityVehicle& car;
    std::optional<PassengerTalk> talk;

    explicit Passenger(const char* vehicle = "family-trekker")
        : car(Vehicles::Make(*this, vehicle, {{6, 0.05f, -10}, {}}))
    {
        Open();
        Run(0.5);
        EXPECT_TRUE(actor.BeginRide());
        talk.emplace(actor, car);
    }
    void Drive(double seconds, const PassengerTalk::Sample& as)
    {
        double next = 0;
        Run(seconds, [&](double t) {
            if (t + 1e-6 < next) return;
            next += 0.2;
            talk->Evaluate(as, 0.2f);
        });
    }
    std::map<std::string, int> HeardIn(double seconds)
    {
        auto& ear = Add<Ear>();
        ear.life = &life;
        life.DialogueChanged.Add<&Ear::Hear>(ear);
        Drive(seconds, Calm);
        return ear.heard;
    }
    static constexpr PassengerTalk::Sample Calm{40, true}, Fast{80, true}, Stands{0, true};
};

}

TEST(PassengerTalk, SaysOnceWhatWasWorst)
{
    Passenger ride;
    ride.talk->Impact({}, 0.05f);
    ride.talk->Impact({}, 0.3f);
    ride.talk->Impact({}, 0.7f);
    ride.Drive(0.2, Passenger::Stands);
    EXPECT_EQ(ride.talk->SpokenCount(), 1);
    EXPECT_EQ(ride.talk->LastEvent(), Says::SevereCrash);
    ride.Drive(15, Passenger::Stands);
    EXPECT_EQ(ride.talk->SpokenCount(), 1) << "no greeting after that";
}

TEST(PassengerTalk, MindsSpeedAndIsGladWhenItEnds)
{
    Passenger ride;
    ride.Drive(12, Passenger::Stands);
    EXPECT_EQ(ride.talk->LastEvent(), Says::Boarded);
    ride.Drive(1.8, Passenger::Fast);
    EXPECT_EQ(ride.talk->SpokenCount(), 1);
    ride.Drive(0.4, Passenger::Fast);
    EXPECT_EQ(ride.talk->LastEvent(), Says::Fast);
    ride.Drive(8, Passenger::Calm);
    EXPECT_EQ(ride.talk->LastEvent(), Says::Slowed);
}

TEST(PassengerTalk, IsAnsweredWhileTheRemarkShows)
{
    Passenger ride;
    EXPECT_FALSE(ride.talk->RepliesOpen());
    ride.Drive(0.4, Passenger::Stands);
    ASSERT_TRUE(ride.talk->RepliesOpen());
    ride.talk->Reply(1);
    EXPECT_FALSE(ride.talk->RepliesOpen());
    ride.Drive(15, Passenger::Stands);
    EXPECT_EQ(ride.talk->LastEvent(), Says::ReplyScenic);
    const int spoken = ride.talk->SpokenCount();
    ride.talk->Reply(0);    // too late
    ride.Drive(10, Passenger::Stands);
    EXPECT_EQ(ride.talk->SpokenCount(), spoken);
}

TEST(PassengerTalk, DoesNotBoreInTenMinutes)
{
    const auto heard = Passenger().HeardIn(600);
    EXPECT_GE(heard.size(), 10u);
    for (const auto& [line, times] : heard) EXPECT_LT(times, 3) << line;
}

TEST(PassengerTalk, SpeaksOfNothingThatTheVehicleLacks)
{
    using Has = FamilyRideVehicle;
    const struct {
        const char* vehicle;
        std::vector<Has> lacks;
    } cases[] = {{"baraati", {Has::Car, Has::Closed}},
                 {"family-trekker", {Has::Closed}},
                 {"tavren-porvanta", {Has::Closed}},    // its roof is down
                 {"velora-volt", {Has::Open, Has::Petrol}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.vehicle);
        Passenger ride(c.vehicle);
        const auto heard = ride.HeardIn(400);
        EXPECT_GE(heard.size(), 9u);
        for (const FamilyRideLine& line : ride.actor.profile->rideLines)
            for (const std::string& text : line.variants)
                EXPECT_FALSE(std::ranges::count(c.lacks, line.vehicle) && heard.contains(text)) << text;
    }
}

TEST(PassengerTalk, WarnsBeforeAWall)
{
    Passenger ride;
    ride.Solid({6, 2, 14}, {10, 4, 0.4f});
    auto& body = *ride.car.object.Get<Physics::Body>();
    std::vector<float> warned;
    for (int run = 0; run < 2; run++) {
        ride.car.object.SetPlace({{6, 0.05f, -14}, {}});
        int before = ride.talk->SpokenCount();
        for (double t = 0; t < 1.35; t += TestWorld::Frame) {
            body.SetVelocity(Forward * (60 / 3.6f));
            ride.Step(TestWorld::Frame);
            ride.talk->Tick();
            if (std::exchange(before, ride.talk->SpokenCount()) != before && ride.talk->LastEvent() == Says::NearCollision)
                warned.push_back(13.8f - ride.car.object.Position().z - 2.2f);
        }
    }
    ASSERT_EQ(warned.size(), 1u) << "and not again at once";
    EXPECT_GT(warned[0], 9);
    EXPECT_LT(warned[0], 14);
}

TEST(FollowingOnOutings, KeepsHerDistance)
{
    Household house;
    FamilyNpc& actor = house.Member("dorwenna", house.Place("home", FamilyActivity::Leisure, {0, 0, 0}));
    house.life.permittedArea = {{0, 3, 0}, {16, 5, 16}};
    house.Open();
    house.man.SetPosition({0, 0, 2});
    house.Run(0.5);
    ASSERT_TRUE(actor.RequestFollow(false));
    actor.PrepareLongDrive();
    house.Run(1);
    const float keeps = actor.profile->followDistance;
    const Quat faces = Engine::Turn(180, Up);    // her: behind his back she would come beside him
    const auto walks = [&](float away) {         // from standing before him
        house.man.SetPlace({actor.object.Position() + Vec3{0, 0, keeps - 0.1f}, faces});
        house.Run(2);
        house.man.SetPlace({actor.object.Position() + Vec3{0, 0, away}, faces});
        house.Run(0.5);
        return actor.motor->GroundSpeed();
    };
    EXPECT_LT(walks(keeps + 0.3f), 0.05f);
    EXPECT_GT(walks(keeps + 0.5f), 0.2f);
    house.life.permittedArea = {{0, 3, 0}, {1, 5, 1}};    // he is beyond the gate, and it comes along
    EXPECT_GT(walks(keeps + 2), 0.2f);
    EXPECT_TRUE(actor.Following());
}

TEST(FollowingOnOutings, CrossesTheRoadWhereHeDid)
{
    Household house;
    FamilyNpc& actor = house.Member("dorwenna", house.Place("home", FamilyActivity::Leisure, {-12, 0, -4}));
    auto& road = house.Create("Road").Add<Navigation::Marker>();    // with a crossing at its other end
    road.areas = Navigation::Wild;
    road.size = {26, 1, 5};
    road.object.SetPosition({-2, 0, 0});
    house.life.permittedArea = {{0, 3, 0}, {16, 5, 16}};
    house.Open();
    house.man.SetPosition({-12, 0, -6});
    house.Run(0.5);
    ASSERT_TRUE(actor.RequestFollow(false));
    actor.PrepareLongDrive();
    house.Run(1);
    house.man.SetPosition({-12, 0, 6});    // before she has set out
    house.Run(4.5);
    EXPECT_LT(Distance(actor.object.Position(), house.man.Position()), 2.5f);
}

TEST(FollowingOnOutings, ComesAtOnceFromTheWayToAChair)
{
    Household house;
    FamilyNpc& actor = house.Member("dorwenna", house.Place("home", FamilyActivity::Leisure, {0, 0, 0}));
    FamilyActivityPoint& chair = house.Place("chair", FamilyActivity::Rest, {11, 0, 9}, 0, 0.4f);
    chair.exit = chair.approach;
    house.Open();
    ASSERT_TRUE(actor.GoTo(&chair));
    house.Run(1);
    house.man.SetPosition(actor.object.Position() + Vec3{-2, 0, 0});
    house.Run(0.1);
    ASSERT_TRUE(actor.RequestFollow(false));
    house.Run(1);
    EXPECT_EQ(actor.Phase(), FamilyPhase::Following);
}

TEST(FollowingOnOutings, LeavesTheViewOfHimFree)
{
    const struct {
        const char* where;
        std::vector<float> walls;    // to the right of him
        float aside;                 // where it stands in the end
    } cases[] = {{"open ground", {}, -1.25f}, {"a wall at its side", {-0.7f}, 1.25f}, {"a corridor", {-0.7f, 0.7f}, -0.3f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.where);
        Household house;
        FamilyNpc& actor = house.Member("dorwenna", house.Place("home", FamilyActivity::Leisure, {-0.3f, 0, 0}));
        for (const float wall : c.walls) house.Solid({wall, 1, 2}, {0.1f, 2, 6});
        house.life.permittedArea = {{0, 3, 0}, {16, 5, 16}};
        house.Open();
        house.man.SetPosition({0, 0, 1.6f});
        house.Run(0.5);
        ASSERT_TRUE(actor.RequestFollow(false));
        actor.PrepareLongDrive();
        house.Run(5);
        EXPECT_NEAR(actor.object.Position().x, c.aside, 0.15f);
        EXPECT_LT(actor.motor->GroundSpeed(), 0.05f);
    }
}
