#include "engine/maths/ground.h"
#include "game/base/phone_notices.h"
#include "tests/town/forecourt.h"

using namespace Engine;
using namespace KelboGame::Town;

namespace {

struct Toasts final : Component, KelboGame::PhoneNotices {
    std::vector<std::string> told;
    bool Ready() const override { return true; }
    void Notify(const std::string& text) override { told.push_back(text); }
};

}

TEST(Fuel, IsPaidWhenItIsInTheTank)
{
    Forecourt street;
    const std::int32_t coins = street.Coins();
    street.Order(0.1f);
    ASSERT_TRUE(street.town->Refuelling()) << street.Shown("Status");
    street.Run(11.9);
    EXPECT_EQ(street.Coins(), coins);
    street.Run(0.2);
    EXPECT_EQ(street.Coins(), coins - 1000);
    EXPECT_NEAR(street.car->FuelAmount(), 0.1f * street.car->FuelCapacity() + 10, 0.01f);
    EXPECT_FALSE(street.town->Refuelling());
    EXPECT_TRUE(street.town->FuelMenuOpen()) << "he may order again";
    EXPECT_EQ(street.Shown("Status"), "Service complete. 1,000 coins paid.");
}

TEST(Fuel, CostsNothingAndChangesNothingWhenOneLeaves)
{
    Forecourt street;
    const std::int32_t coins = street.Coins();
    const Place eye = street.eye.WorldPlace();
    const float fieldOfView = street.lens.fieldOfView;
    street.Order(0.1f);
    street.Run(10.9);
    ASSERT_TRUE(street.town->Refuelling());
    street.Hold({Key::Escape});
    street.Run(0.04);
    street.Hold({Key::Escape}, false);
    EXPECT_FALSE(street.town->FuelMenuOpen());
    EXPECT_EQ(street.Coins(), coins);
    EXPECT_EQ(street.car->fuelLevel, 0.1f);
    EXPECT_FALSE(street.car->ServiceBrake());
    EXPECT_FALSE(street.car->recoveryHeld);
    EXPECT_FALSE(street.car->object.Get<Physics::Body>()->Kinematic());
    EXPECT_TRUE(street.input.readDevices);
    EXPECT_NEAR(street.lens.fieldOfView, fieldOfView, 0.1f);
    EXPECT_NEAR(Distance(street.eye.Position(), eye.position), 0, 0.3f);
}

TEST(Fuel, TakesTwiceAsLongAtHalfSpeed)
{
    Forecourt street;
    street.Order(0.1f);
    street.clock.scale = 0.5f;
    street.Run(23.8);
    EXPECT_TRUE(street.town->Refuelling());
    street.Run(0.4);
    EXPECT_FALSE(street.town->Refuelling());
}

TEST(Fuel, IsRefusedWithAWord)
{
    struct { const char* name; float level; std::int32_t coins; const char* says; } cases[] = {
        {"too poor", 0.1f, 999, "Insufficient coins"}, {"just enough", 0.1f, 1000, "Refuel"}, {"full", 1, 5000, "Tank full"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Forecourt street;
        street.town->Wallet()->data.coins = c.coins;
        street.car->fuelLevel = c.level;
        ASSERT_TRUE(street.town->TryOpenPoint(street.pump));
        street.Run(0.05);
        EXPECT_EQ(street.Shown("Confirm refuel label"), c.says);
    }
}

TEST(Fuel, ComesFromThePumpThatIsNearest)
{
    Forecourt street;
    CityPoint& far = street.AddPump({-8, 1, 0}, "Other pump");
    street.town->points.push_back(far);
    street.car->fuelLevel = 0.5f;
    ASSERT_TRUE(street.town->TryOpenPoint(far));
    street.Run(0.05);
    street.Press("Confirm refuel");
    street.Run(0.1);
    const auto* nozzle = street.Find("Fuel nozzle");
    ASSERT_TRUE(nozzle && nozzle->InPlay());
    EXPECT_LT(Distance(nozzle->Position(), street.station.nozzleHome), 1);
}

/// A thin post straight before the filler, then a wall along the whole car.
TEST(Fuel, NeedsRoomForTheAttendant)
{
    Forecourt street;
    const Place place = street.car->object.WorldPlace();
    const auto free = street.station.CanServe(*street.car, place);
    ASSERT_TRUE(free);
    const Vec3 out = Normal(Flat(free->standing - free->port));
    street.Solid(free->standing + Up, {0.05f, 2, 0.05f});
    const auto beside = street.station.CanServe(*street.car, place);
    ASSERT_TRUE(beside);
    EXPECT_NEAR(Angle(Flat(beside->standing - free->port), out), 25, 1);

    street.Solid({1.7f, 1, 0}, {0.5f, 2, 12});
    auto& toasts = street.Add<Toasts>();
    EXPECT_FALSE(street.station.CanServe(*street.car, place));
    EXPECT_FALSE(street.town->TryOpenPoint(street.pump));
    ASSERT_EQ(toasts.told.size(), 1u);
    EXPECT_EQ(toasts.told[0], "Stop inside the station and leave a little room beside the fuel flap.");
}

TEST(Fuel, RunsLowWithAWordForEachLevel)
{
    Forecourt street;
    auto& toasts = street.Add<Toasts>();
    street.man.SetPosition({-2, 0, 0});
    ASSERT_TRUE(street.town->TryEnterVehicle(*street.car));
    for (const float level : {0.16f, 0.14f, 0.14f, 0.04f, 0.03f, 0.f, 0.f, 1.f, 0.14f}) {
        street.car->fuelLevel = level;
        street.Run(0.04);
    }
    EXPECT_EQ(toasts.told, (std::vector<std::string>{"Low fuel. Visit a fuel station.", "Reserve almost empty. Visit a fuel station now.",
                                                     "Fuel empty. Stop and call a tow to the petrol pump.", "Low fuel. Visit a fuel station."}));
}

TEST(Fuel, IsNeverShownTheSameWayTwice)
{
    Forecourt street;
    auto& attendant = *street.town->object.Get<FuelRefillCinematic>();
    for (int last = -1, i = 0; i < 8; i++) {
        ASSERT_TRUE(attendant.Begin(*street.car, street.station, street.lens));
        EXPECT_NE(attendant.ShotSequence(), last);
        last = attendant.ShotSequence();
        attendant.End();
    }
}

/// Whatever has a tank: also a quad, which is filled from above.
TEST(Fuel, IsForEveryCarInBothDirections)
{
    for (const char* model : {"family-trekker", "family-ridgeback", "tavren-velano", "velora-volt", "tavren-fortavan", "tavren-porvanta",
                              "tavren-k580", "tavren-atv", "rocket-roadster"})
        for (const float heading : {0.f, 180.f}) {
            SCOPED_TRACE(std::string(model) + " looks to " + std::to_string(heading));
            Forecourt street(model, heading);
            street.Order(0.1f);
            EXPECT_TRUE(street.town->Refuelling());
        }
}
