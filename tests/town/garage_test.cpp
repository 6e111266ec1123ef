#include "game/family/household/family_life.h"
#include "game/family/household/outings.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/mirvan_room_routine.h"
#include "game/town/services/garage_repair_cinematic.h"
#include "game/town/services/garage_service.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;

namespace {

/// A worn car in the bay, and its owner beside it.
struct Bay : Market {
    CityPoint& point = Add<CityPoint>();
    GarageService* garage = town->object.Get<GarageService>();
    KelboGame::Vehicles::CityVehicle& car = KelboGame::Vehicles::Make(*this, "tavren-velano", {{0, 0.05f, 0}, {}});

    explicit Bay(CityPointKind kind = CityPointKind::Repair)
    {
        point.kind = kind;
        point.radius = 9;
        town->points.push_back(point);
        town->Own().familyVehicles = {car};
        town->object.Add<KelboGame::Vehicles::VehicleRecoveryPlanner>();
        town->object.Add<GarageRepairCinematic>().technicians = {"Garage/Fitter", "Garage/Apprentice"};
        man.SetPosition({-3, 0, 0});
        car.condition = 0.75f, car.dirt = 0.5f;
        Run(1);
    }
    void Serve()
    {
        ASSERT_TRUE(town->TryOpenPoint(point));
        Press("Repair vehicle");
        Run(Frame);
    }
    std::int32_t& Coins() { return town->Wallet()->data.coins; }
};

}

TEST(Garage, RepairsForWhatWasAgreed)
{
    Bay bay;
    bay.Coins() = 825;
    bay.Serve();
    ASSERT_TRUE(bay.town->RepairInProgress()) << bay.Shown("Service status");
    EXPECT_EQ(bay.town->object.Get<GarageRepairCinematic>()->VisibleTechnicians(), 2);
    bay.clock.scale = 0.5f;    // mechanics don't care
    bay.Run(2.7);
    EXPECT_EQ(bay.Coins(), 825);
    bay.Run(0.2);
    EXPECT_FALSE(bay.town->RepairInProgress());
    EXPECT_EQ(bay.Coins(), 0);
    EXPECT_EQ(bay.car.condition, 1);
    EXPECT_EQ(bay.Shown("Service status"), "Vehicle repaired.");
}

TEST(Garage, LetsNobodyMoveForNothing)
{
    struct { const char* name; std::int32_t coins; float condition; std::vector<Vec3> walls; const char* says; float roll = 0; } cases[] = {
        {"too poor", 824, 0.75f, {}, "Not enough coins."},
        {"as new", 5000, 1, {}, "No repair needed."},
        {"no room beside it", 5000, 0.75f, {{-3, 1, 0}, {3, 1, 0}}, "Leave clear standing space beside the service bay."},
        {"on its roof", 5000, 0.75f, {}, "Bring your stopped vehicle into this bay.", 180}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Bay bay;
        bay.Coins() = c.coins;
        bay.car.condition = c.condition;
        bay.man.SetPosition({-2, 0, 0});
        ASSERT_TRUE(bay.town->TryEnterVehicle(bay.car));
        for (const Vec3 wall : c.walls) bay.Solid(wall, {4, 3, 12});
        bay.car.object.SetPlace({{0, 0.05f, 0}, Turn(c.roll, Forward)});
        ASSERT_TRUE(bay.town->TryOpenPoint(bay.point));
        bay.garage->Serve();
        EXPECT_EQ(bay.Shown("Service status"), c.says);
        EXPECT_TRUE(bay.town->DrivingVehicle()) << "he stays in his seat";
        EXPECT_EQ(bay.Coins(), c.coins);
    }
}

TEST(Garage, LeavesHimWithinReachOfALongCar)
{
    Bay bay;
    bay.Coins() = 5000;
    bay.car.object.SetPosition({40, 0.05f, 0});
    auto& van = KelboGame::Vehicles::Make(bay, "tavren-fortavan", {{0, 0.05f, 0}, {}});
    van.condition = 0.75f;
    bay.town->Own().familyVehicles = {van};
    bay.Run(1);
    bay.Serve();
    ASSERT_TRUE(bay.town->RepairInProgress()) << bay.Shown("Service status");
    bay.Run(3);
    EXPECT_EQ(bay.town->NearestVehicle(), &van);
}

/// Whoever drives along gets out, too, and takes up the drive afterwards. Where only one can stand, nobody moves.
TEST(Garage, NeedsRoomForAll)
{
    struct Company final : Component, KelboGame::Family::Outings {
        Ref<KelboGame::Family::FamilyNpc> member;
        std::optional<Place> waits;
        KelboGame::Vehicles::CityVehicle* DrivingVehicle() const override { return nullptr; }
        bool VehicleAtHand() const override { return false; }
        bool CompanionBoarding() const override { return false; }
        void StopRideConversation() override {}
        KelboGame::Family::FamilyPet* PetCompanion() const override { return nullptr; }
        bool RequestPetDrive(KelboGame::Family::FamilyPet&) override { return false; }
        void ReleasePetCompanion(const KelboGame::Family::FamilyPet&) override {}
        KelboGame::Family::FamilyNpc* DriveCompanion() const override { return member.Get(); }
        KelboGame::Family::FamilyRideConversation* RideConversation() const override { return nullptr; }
        bool RequestLongDrive(KelboGame::Family::FamilyNpc&) override { return false; }
        void WaitAtService(KelboGame::Family::FamilyNpc&, const Place& at, KelboGame::Vehicles::CityVehicle&) override { waits = at; }
        void EndServiceWait(KelboGame::Family::FamilyNpc&) override { waits.reset(); }
    };
    for (const bool room : {true, false}) {
        Bay bay;
        bay.Coins() = 5000;
        auto& company = bay.Add<Company>();
        Object& dorwenna = bay.Create("Dorwenna");
        dorwenna.Add<Physics::Walker>().SetCapsule(0.25f, 1.7f, {0, 0.85f, 0});
        company.member = dorwenna.Add<KelboGame::Family::FamilyNpc>();
        dorwenna.SetPosition({-40, 0, 0});
        if (!room) {    // but for one place beside the right door
            bay.Solid({-3, 1, 0}, {4, 3, 12});
            bay.Solid({3, 1, -4}, {4, 3, 10.6f});
            bay.Solid({3, 1, 6.4f}, {4, 3, 7});
            bay.Solid({4.2f, 1, 2.1f}, {2, 3, 2});
        }
        bay.man.SetPosition({-2, 0, 0});
        ASSERT_TRUE(bay.town->TryEnterVehicle(bay.car));
        bay.Serve();
        EXPECT_EQ(bay.town->RepairInProgress(), room) << bay.Shown("Service status");
        EXPECT_EQ(company.waits.has_value(), room);
        EXPECT_EQ(bay.town->DrivingVehicle() != nullptr, !room);
        if (!room) continue;
        EXPECT_GT(Distance(company.waits->position, bay.man.Position()), 0.9f);
        bay.Run(3);
        EXPECT_FALSE(company.waits);
    }
}

TEST(Garage, TakesNothingWhenOneLeavesOrTheCarIsGone)
{
    struct { const char* name; bool escapes; } cases[] = {{"escape", true}, {"the car is elsewhere", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Bay bay;
        bay.Coins() = 5000;
        bay.Serve();
        bay.Run(1);
        if (c.escapes) bay.Hold({Key::Escape});
        else bay.car.object.SetPosition({60, 0, 0});
        bay.Run(2);
        EXPECT_EQ(bay.garage->MenuOpen(), !c.escapes);
        EXPECT_EQ(bay.Coins(), 5000);
        EXPECT_EQ(bay.car.condition, 0.75f);
        EXPECT_FALSE(bay.car.ServiceBrake());
        EXPECT_FALSE(bay.town->RepairInProgress());
    }
}

TEST(Garage, WashesAtOnce)
{
    Bay bay(CityPointKind::Wash);
    bay.Coins() = 400;
    ASSERT_TRUE(bay.town->TryOpenPoint(bay.point));
    EXPECT_TRUE(bay.garage->Serve());
    EXPECT_EQ(bay.car.dirt, 0);
    EXPECT_EQ(bay.Coins(), 250);
    EXPECT_EQ(bay.Shown("Action"), "Service complete");
    EXPECT_FALSE(bay.garage->Serve());
    EXPECT_EQ(bay.Shown("Service status"), "Vehicle is already clean.");
    EXPECT_EQ(bay.Coins(), 250);
}
