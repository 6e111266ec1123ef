#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/family/pet/family_pet.h"
#include "game/family/pet/pet_panel.h"
#include "game/family/screen/family_interaction_ui.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"
#include "game/vehicles/vehicle_occupant_pose.h"
#include "tests/family/at_home.h"

using namespace Engine;
using namespace KelboGame;
using Town::CityCommerce;
using Town::DriveCompanions;

namespace {

const std::vector<std::pair<Vec3, Vec3>> LowFence{{{-2.2f, 0.3f, 0}, {0.2f, 0.6f, 7}},
                                                  {{2.2f, 0.3f, 0}, {0.2f, 0.6f, 7}},
                                                  {{0, 0.3f, -2.9f}, {4.4f, 0.6f, 0.2f}},
                                                  {{0, 0.3f, 2.9f}, {4.4f, 0.6f, 0.2f}}};

/// A family with a car before its house.
struct Outing : Household {
    Vehicles::CityVehicle& car = Park("family-trekker", {6, 0.05f, 0});
    CityCommerce& town = Add<CityCommerce>();
    DriveCompanions& along = town.object.Add<DriveCompanions>();
    FamilyNpc& dadi = Somebody("dadi", {6, 0, 8});
    Object& dog = Create("Pibo");
    FamilyPet* pet = nullptr;
    Character::ThirdPersonMotor& motor = *man.Get<Character::ThirdPersonMotor>();

    Outing()
    {
        town.player = motor;
        town.Own().familyVehicles = {car};
    }
    Vehicles::CityVehicle& Park(const std::string& id, Vec3 at)
    {
        return Vehicles::Make(*this, id, {at, {}});
    }
    FamilyNpc& Somebody(const std::string& id, Vec3 at)
    {
        FamilyNpc& member = Member(id, Place("home " + id, FamilyActivity::Leisure, at));
        member.object.Below<Animation::Figure>()->object.Add<Vehicles::VehicleOccupantPose>();
        return member;
    }
    void AddDog(Vec3 at)
    {
        dog.SetActive(false);
        dog.SetPosition(at);
        Object& model = Create("Model", &dog);
        auto& figure = model.Add<Animation::Figure>();
        figure.model = "motions/pibo", figure.motions = "motions/dog";
        model.Add<PetBody>();
        pet = &dog.Add<FamilyPet>();
        pet->family = life;
        pet->animator = figure;
        pet->homePoints = {life.points.front()->approach};
    }
    void Begin()
    {
        Open();
        if (pet) dog.SetActive(true);
        Run(1);
    }
    void Cross(const std::string& ground)    // to a pavement, 5 cm higher
    {
        Solid({0, 0, -3}, {20, 0.1f, 6});
        Solid({0, -0.045f, 5}, {20, 0.1f, 10}).object.name = ground;
    }
    void Stand(Vec3 at) { man.SetPlace({at, {}}); }
    bool Invite(Vec3 at)    // Dadi, who stands there by now
    {
        Begin();
        Stand(dadi.object.Position() + Vec3{0, 0, 2});
        const bool comes = along.RequestLongDrive(dadi);
        Run(1);
        dadi.object.SetPosition(at);
        return comes;
    }
    bool GetIn(Vehicles::CityVehicle& into, Vec3 beside)
    {
        Stand(beside);
        Run(0.1);
        return town.TryEnterVehicle(into);
    }
    double Waits(const std::function<bool()>& until, double longest = 20)
    {
        double t = 0;
        for (; t < longest && !until(); t += Frame) Step(Frame);
        return t;
    }
    bool OnFreeGround(const FamilyNpc& member)
    {
        const auto who = Vehicles::Bystander::Of(*member.object.Get<Physics::Walker>());
        return std::fabs(member.object.Position().y) < 0.1f && who.Fits(member.object.Position() + Up * 0.05f);
    }
};

}

TEST(Outing, SheJoinsWhenAskedFromNearby)
{
    Outing day;
    day.Begin();
    const auto ask = [&](float away) {
        day.Stand(day.dadi.object.Position() + Vec3{0, 0, away});
        return day.along.RequestLongDrive(day.dadi);
    };
    EXPECT_FALSE(ask(3.3f));
    EXPECT_FALSE(day.along.DriveCompanion());
    EXPECT_TRUE(ask(3.1f));
    EXPECT_EQ(day.along.DriveCompanion(), &day.dadi);
    EXPECT_TRUE(ask(3.1f)) << "the same button calls it off";
    EXPECT_FALSE(day.along.DriveCompanion());
    EXPECT_FALSE(day.dadi.Following());
}

TEST(Outing, SheWalksToHerOwnDoorFromWhereverSheStands)
{
    struct { const char* name; Vec3 from; } cases[] = {
        {"behind the car", {0.2f, 0, -4}}, {"at the driver's door", {2.2f, 0, 0}}, {"before it", {0.4f, 0, 4}}, {"beside hers", {-2.5f, 0, 1}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Outing day;
        ASSERT_TRUE(day.Invite(day.car.object.Position() + c.from));
        ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
        EXPECT_TRUE(day.car.ServiceBrake());
        Vec3 last;
        day.Waits([&] {
            if (!day.dadi.Riding()) last = day.car.object.PointToLocal(day.dadi.object.Position());
            return day.dadi.Riding();
        });
        ASSERT_TRUE(day.dadi.Riding());
        EXPECT_LT(last.x, -0.9f);
        EXPECT_NEAR(last.z, day.car.object.Below<Vehicles::VehicleCabin>()->passengerSeat->LocalPosition().z, 0.9f);
        EXPECT_FALSE(day.car.ServiceBrake());
    }
}

TEST(Outing, SheGetsInWhateverStandsRoundTheCar)
{
    struct { const char* name; std::vector<std::pair<Vec3, Vec3>> solids; } cases[] = {
        {"a scooter on the way to her door", {{{-1.6f, 0.5f, -3.1f}, {0.6f, 1, 1.8f}}}},
        {"a wall at it", {{{-1.4f, 1, 0}, {0.2f, 2, 12}}}},
        {"a low fence all round", LowFence}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Outing day;
        for (const auto& [at, size] : c.solids) day.Solid(day.car.object.Position() + at, size);
        ASSERT_TRUE(day.Invite({5.8f, 0, -5}));
        ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
        EXPECT_LT(day.Waits([&] { return day.dadi.Riding(); }), 11);
    }
}

TEST(Outing, WhoeverMissesTheCarCanBeAskedAgain)
{
    Outing day;
    day.life.permittedArea = {{6, 3, 8}, {2, 5, 2}};    // the rest is town
    ASSERT_TRUE(day.Invite({6, 0, -7}));
    ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    day.Run(0.2);
    EXPECT_TRUE(day.along.CompanionBoarding());
    day.car.object.Get<Physics::Body>()->SetVelocity(Forward * 3);    // somebody pushes it
    day.Run(0.1);
    EXPECT_FALSE(day.along.DriveCompanion());
    EXPECT_FALSE(day.car.ServiceBrake());
    day.Run(2);
    EXPECT_TRUE(day.dadi.WaitsOutside());

    day.car.object.Get<Physics::Body>()->SetVelocity({});
    ASSERT_TRUE(day.town.TryExitVehicle());
    day.Stand(day.dadi.object.Position() + Vec3{2, 0, 0});
    EXPECT_TRUE(day.along.RequestLongDrive(day.dadi));
    EXPECT_TRUE(day.dadi.Following());
}

TEST(Outing, NobodyIsLeftInTown)
{
    Outing day;
    day.life.permittedArea = {{6, 3, 8}, {2, 5, 2}};
    day.AddDog({7, 0, 6.5f});
    day.Begin();
    const auto bring = [&](Object& who, Vec3 to) {
        who.SetPosition(to);
        day.Stand(to + Vec3{0, 0, 2});
        day.Run(0.5);
    };
    day.Stand({6, 0, 6});
    day.Run(0.2);
    ASSERT_TRUE(day.pet->InviteForRide());
    bring(day.dog, {-9, 0, -8});
    day.pet->ExitPetVehicle(false);    // told to stay there
    bring(day.dadi.object, day.life.points.front()->approach->Position());
    ASSERT_TRUE(day.along.RequestLongDrive(day.dadi));
    day.Run(1);
    bring(day.dadi.object, {-8, 0, -4});
    ASSERT_TRUE(day.along.RequestLongDrive(day.dadi)) << "called off";
    day.motor.SetEnabled(false);    // there is no floor so far away
    day.Stand({30, 0, 0});
    day.Run(3);
    EXPECT_TRUE(day.dadi.WaitsOutside());
    day.Stand({46, 0, 0});
    day.Run(3);
    EXPECT_TRUE(day.life.Inside(day.dadi.object.Position()));
    EXPECT_TRUE(day.life.Inside(day.dog.Position()));
}

TEST(Outing, SheGetsOutWhereSheCanStandAndComesAlongAgain)
{
    struct { const char* name; std::vector<std::pair<Vec3, Vec3>> walls; } cases[] = {
        {"on a wide floor", {}},
        {"between two cars", {{{9.6f, 0.8f, 0}, {1.9f, 1.6f, 4.6f}}, {{2.4f, 0.8f, 0}, {1.9f, 1.6f, 4.6f}}}},
        {"beside a wall", {{{4.2f, 1.5f, 0}, {0.3f, 3, 12}}}},
        {"below a balcony", {{{8, 2.3f, 0}, {5, 0.2f, 12}}}},
        {"beside a low wall", {{{8.9f, 0.4f, 0}, {0.5f, 0.8f, 12}}}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Outing day;
        ASSERT_TRUE(day.Invite({3.6f, 0, 1}));
        ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
        day.Waits([&] { return day.dadi.Riding(); });
        ASSERT_TRUE(day.dadi.Riding());
        for (const auto& [at, size] : c.walls) day.Solid(at, size);
        ASSERT_TRUE(day.town.TryExitVehicle());
        EXPECT_TRUE(day.OnFreeGround(day.dadi));
        EXPECT_LT(Distance(day.dadi.object.Position(), day.man.Position()), 2.4f);
        EXPECT_TRUE(day.dadi.Following());
        day.Run(1);
        ASSERT_TRUE(day.town.TryEnterVehicle(day.car));
        day.Waits([&] { return day.dadi.Riding(); });
        EXPECT_TRUE(day.dadi.Riding());
    }
}

TEST(Outing, BackHomeHerDayGoesOn)
{
    Outing day;
    FamilyActivityPoint& chair = day.Place("chair", FamilyActivity::Rest, {11, 0, 9}, 0, 0.4f);
    ASSERT_TRUE(day.Invite({3.6f, 0, 1}));
    ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    day.Waits([&] { return day.dadi.Riding(); });
    EXPECT_FALSE(day.dadi.GoTo(&chair)) << "she sits in the car";
    ASSERT_TRUE(day.town.TryExitVehicle());
    day.Stand(day.dadi.object.Position() + Vec3{1.5f, 0, 0});
    ASSERT_TRUE(day.along.RequestLongDrive(day.dadi));
    EXPECT_FALSE(day.life.Follower());
    day.Waits([&] { return day.dadi.Point() != nullptr; });
    ASSERT_TRUE(day.dadi.Point());
    EXPECT_EQ(day.dadi.Point()->Owner(), &day.dadi);
    EXPECT_TRUE(day.dadi.GoTo(&chair));
    day.Waits([&] { return day.dadi.Phase() == FamilyPhase::Active; }, 40);
    EXPECT_EQ(day.dadi.SeatWeight(), 1);
}

TEST(Outing, HerCardComesBeforeATalkAndClosesInTheCar)
{
    Outing day;
    day.life.AutoConversations = false;
    auto& screen = day.house.Add<FamilyInteractionUI>();
    screen.life = day.life;
    screen.art = day.house.Add<DeviceArt>();
    const auto press = [&](Key key) {
        for (const bool down : {true, false}) day.Use<Input>().Feed(key, down), day.Step(TestWorld::Frame);
    };
    ASSERT_TRUE(day.Invite({3.6f, 0, 1}));
    ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    press(Key::F);
    ASSERT_EQ(screen.Selected(), &day.dadi);
    day.Waits([&] { return day.dadi.Riding(); });
    day.Step(TestWorld::Frame);
    EXPECT_FALSE(screen.Selected());

    ASSERT_TRUE(day.town.TryExitVehicle());
    day.Run(1);
    press(Key::F);
    EXPECT_EQ(screen.Selected(), &day.dadi);
    EXPECT_FALSE(day.life.ConversationActor());
    press(Key::F);
    EXPECT_EQ(day.life.ConversationActor(), &day.dadi);
}

TEST(Outing, TheDogWantsACar)
{
    Outing day;
    auto& bike = day.Park("varnok-2000", {0, 0.05f, 0});
    day.AddDog({7, 0, 6});
    day.Begin();
    day.town.Own().familyVehicles.push_back(bike);
    day.Stand({7, 0, 5});
    day.Run(0.2);
    ASSERT_TRUE(day.pet->InviteForRide());
    EXPECT_FALSE(day.along.RequestLongDrive(day.dadi)) << "there is one seat";
    EXPECT_FALSE(day.GetIn(bike, {1.2f, 0, 0}));
    ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    EXPECT_TRUE(day.car.ServiceBrake());
    day.Waits([&] { return day.pet->Riding(); });
    ASSERT_TRUE(day.pet->Riding());
    EXPECT_FALSE(day.car.ServiceBrake());

    const Vec3 safe = day.dog.Position();
    for (int i = 0; i < 24; i++)    // there is room for the player alone
        day.Solid(Vec3{3.8f, 0.5f, 0} + Turn(15 * float(i), Up) * (Forward * 1.3f), {0.4f, 1, 0.4f});
    ASSERT_TRUE(day.town.TryExitVehicle());
    EXPECT_TRUE(day.pet->FollowingPlayer());
    EXPECT_GT(Distance(day.dog.Position(), safe), 0.5f);
    EXPECT_LT(std::fabs(day.dog.Position().y), 0.1f) << "no pillar is a place for him";
}

TEST(Outing, TheDogJumpsInOverALowFence)
{
    Outing day;
    for (const auto& [at, size] : LowFence) day.Solid(day.car.object.Position() + at, size);
    day.AddDog({7, 0, 6});
    day.Begin();
    day.Stand({7, 0, 5});
    day.Run(0.2);
    ASSERT_TRUE(day.pet->InviteForRide());
    ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    EXPECT_LT(day.Waits([&] { return day.pet->Riding(); }), 11);
}

TEST(Outing, TheDogCanBeSentHomeAtAnyTime)
{
    for (const bool drives : {false, true}) {
        SCOPED_TRACE(drives ? "after a drive" : "before it");
        Outing day;
        day.life.AutoConversations = false;
        day.AddDog({7, 0, 6});
        DeviceUI kit(nullptr);
        FamilyPortraits portraits;
        PetPanel panel;
        panel.Build(kit, day.Add<Ui::Canvas>().box, portraits);
        const auto run = [&](double seconds) {
            day.Run(seconds, [&](double) { panel.Update(!day.town.DrivingVehicle(), true); });
        };
        const auto answers = [&](Key key) {
            for (const bool down : {true, false}) day.Use<Input>().Feed(key, down), run(TestWorld::Frame);
        };
        day.Begin();
        day.Stand({7, 0, 5});
        day.Run(0.2);
        ASSERT_TRUE(day.pet->InviteForRide());
        if (drives) {
            ASSERT_TRUE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
            day.Waits([&] { return day.pet->Riding(); });
            ASSERT_TRUE(day.town.TryExitVehicle());
        } else day.Stand({8.2f, 0, 0.2f});    // beside the car, which he could get into
        run(20);
        ASSERT_TRUE(day.pet->FollowingPlayer());
        EXPECT_FALSE(day.pet->ConversationOpen()) << "he needn't say anything";
        panel.Call();
        run(4);
        ASSERT_TRUE(day.pet->ConversationOpen());
        answers(Key::Two);
        run(3);
        EXPECT_FALSE(day.pet->FollowingPlayer());
        run(3);
        EXPECT_FALSE(day.pet->ConversationOpen());
        day.dadi.object.SetPosition(day.man.Position() + Vec3{0, 0, 1.5f});
        EXPECT_TRUE(day.along.RequestLongDrive(day.dadi));
    }
}

TEST(Outing, TheDogComesOutOfADoorToBeTalkedWith)
{
    Outing day;
    day.life.AutoConversations = false;
    day.AddDog({0.7f, 0, 4});
    for (const float x : {-1.45f, 2.85f}) day.Solid({x, 1.3f, 2.2f}, {3.4f, 2.6f, 0.2f});    // a door of 90 cm
    day.Begin();
    day.Stand({0.7f, 0, 5});
    day.Run(0.2);
    ASSERT_TRUE(day.pet->InviteForRide());
    day.man.SetPlace({{2.2f, 0, 0.9f}, Look({0.6f, 0, -0.8f})});    // beside it, inside
    day.Run(6);
    EXPECT_TRUE(day.pet->BeginConversation());
}

TEST(Outing, TheDogWaitsOnNoRoadThatHeHasCrossed)
{
    for (const bool road : {true, false}) {    // or a drive, which lies as low
        SCOPED_TRACE(road);
        Outing day;
        day.life.AutoConversations = false;
        day.AddDog({1, 0, 6});
        day.Cross(road ? "Lane asphalt road" : "Lane paving");
        day.Begin();
        day.Stand({1, 0, 5});
        day.Run(0.2);
        ASSERT_TRUE(day.pet->InviteForRide());
        day.man.SetPlace({{1, 0.06f, -0.6f}, Look({0, 0, -1})});
        day.Run(8);
        EXPECT_EQ(day.dog.Position().z < 0, road);
        EXPECT_TRUE(day.pet->BeginConversation());
        const auto man = Vehicles::Bystander::Of(*day.man.Get<Physics::Walker>());
        EXPECT_EQ(man.OnRoad({1, 0.8f, 5}), road) << "in a jump";
    }
}

TEST(Outing, TheDogLeavesTheRoadToWaitAlone)
{
    for (const bool told : {true, false}) {    // to stay there; else a challenge keeps the player
        SCOPED_TRACE(told);
        Outing day;
        day.life.AutoConversations = false;
        day.AddDog({1, 0, 4});
        day.Cross("Lane asphalt road");
        day.Begin();
        day.Stand({1, 0, 3});
        day.Run(0.2);
        ASSERT_TRUE(day.pet->InviteForRide());
        if (told) {
            day.Waits([&] { return day.pet->BeginConversation() && day.pet->RepliesReady(); });
            ASSERT_TRUE(day.pet->ChoosePetReply(1));
            day.Run(2.1);
            EXPECT_GT(day.dog.Position().z, 3) << "he still stands there";
            EXPECT_FALSE(day.along.PetCompanion()) << "he would get into the car, or keep him off a motorcycle";
        } else Character::Moment::Of(day).Ask(day.life, Character::Busy::Activity, [] { return true; });
        day.Run(15);
        EXPECT_GT(std::fabs(day.dog.Position().z - 5), 5.2f) << "from its middle";
        EXPECT_NE(day.pet->FollowingPlayer(), told);
    }
}

TEST(Outing, SheWaitsOnNoRoadEither)
{
    for (const float yaw : {0, 90, 180, 270}) {    // across the road, or along it
        SCOPED_TRACE(yaw);
        Outing day;
        day.Cross("Lane asphalt road");
        ASSERT_TRUE(day.Invite({1.2f, 0, 0.9f}));
        day.man.SetPlace({{1, 0.06f, -0.4f}, Turn(yaw, Up)});
        day.Run(6);
        EXPECT_LT(day.dadi.object.Position().z, 0);
    }
}

TEST(Outing, TheDogSuggestsNoDriveOnceSomebodyElseComesAlong)
{
    Outing day;
    day.AddDog({7, 0, 6});
    std::vector<FamilyVoiceLine> says;
    std::set<std::string> invites;
    for (const auto* exchange : PetDialogue::AuthoredExchanges()) {
        for (const std::string& label : {exchange->EngageLabel, exchange->LeaveLabel}) says.push_back(Recorded(label, 1));
        if (exchange->Topic == PetDialogue::PetTopic::Outing) invites.insert(exchange->EngageLabel);
    }
    day.life.playerVoiceBank = Bank("tavren", says);
    day.life.AutoConversations = false;
    day.Begin();
    const auto suggestsDrive = [&] {
        return day.pet->SuggestedPetReply() == 0 && invites.contains(std::string(day.pet->ReplyLabel(0)));
    };
    for (int i = 0; i < 40 && !suggestsDrive(); i++) {
        day.pet->ClosePetConversation();
        day.Run(3.1);
        day.Stand(day.dog.Position() + Vec3{0, 0, 1.5f});
        day.Run(0.1);
        ASSERT_TRUE(day.pet->BeginConversation());
        day.Waits([&] { return day.pet->RepliesReady(); });
    }
    ASSERT_TRUE(suggestsDrive());
    day.dadi.object.SetPosition(day.man.Position() + Vec3{1.5f, 0, 0});
    ASSERT_TRUE(day.along.RequestLongDrive(day.dadi));
    EXPECT_EQ(day.pet->SuggestedPetReply(), 1);
}

TEST(Outing, ALostDogLocksNoCar)
{
    Outing day;
    day.AddDog({-12, 0, 10});
    day.life.permittedArea = {{0, 3, 0}, {16, 5, 16}};
    day.Begin();
    day.Stand({-12, 0, 8.5f});
    day.Run(0.2);
    ASSERT_TRUE(day.pet->InviteForRide());
    for (const float side : {-1.f, 1.f}) {    // a corner that he doesn't find out of
        day.Solid(day.dog.Position() + Vec3{side * 0.8f, 1, 0}, {0.2f, 2, 1.8f});
        day.Solid(day.dog.Position() + Vec3{0, 1, side * 0.8f}, {1.8f, 2, 0.2f});
    }
    EXPECT_FALSE(day.GetIn(day.car, {8.2f, 0, 0.2f}));
    EXPECT_LT(day.Waits([&] { return day.town.TryEnterVehicle(day.car); }), 15);
}
