#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/bodywork/vehicle_roof.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

TEST(Roofs, MoveOnlyUpToTheirSpeed)
{
    Driven car("tavren-porvanta");
    auto& roof = *car.car.object.Get<IVehicleRoof>();
    EXPECT_EQ(roof.Progress(), 1) << "a convertible comes open";
    car.body.SetVelocity(car.Ahead() * (51 / 3.6f));
    EXPECT_FALSE(roof.Toggle());
    EXPECT_EQ(roof.Refusal(), "Slow below 50 km/h");
    car.body.SetVelocity({});
    EXPECT_TRUE(roof.Toggle());
    car.Run(4.5);
    EXPECT_NEAR(roof.Progress(), 0.5f, 0.01f);
    car.body.SetVelocity(car.Ahead() * (70 / 3.6f));
    car.Run(0.5);
    EXPECT_NEAR(roof.Progress(), 0.5f, 0.01f) << "it waits where it is";
    car.body.SetVelocity({});
    car.Run(4.6);
    EXPECT_FALSE(roof.Moving());
    EXPECT_EQ(roof.Progress(), 0);

    Driven parked("family-ridgeback");
    auto& top = *parked.car.object.Get<IVehicleRoof>();
    parked.body.SetVelocity(parked.Ahead() * (6 / 3.6f));
    EXPECT_FALSE(top.Toggle());
    parked.body.SetVelocity({});
    EXPECT_TRUE(top.Toggle());
}

class EachFiller : public EachCar {};
INSTANTIATE_TEST_SUITE_P(Cars, EachFiller, testing::ValuesIn(Cars), CarName);

TEST_P(EachFiller, OpensOutwardsAndShuts)
{
    Driven car(id);
    auto& port = *car.car.object.Get<VehicleFuelPort>();
    const Vec3 mouth = car.car.object.PointToLocal(port.Port()), lid = port.LidTouch();
    EXPECT_GT(std::fabs(mouth.x), 0.15f) << "on one side";
    EXPECT_GT(port.Outward().x * mouth.x, 0) << "which it faces";
    port.SetPose(1, 1);
    EXPECT_GT(Dot(port.LidTouch() - lid, port.Outward()), 0.05f);
    EXPECT_GT(Distance(port.CapTouch(), port.Port()), 0.1f);
    port.SetEnabled(false);
    EXPECT_LT(Distance(port.LidTouch(), lid), 0.001f);
}

TEST(Roofs, AreKeptAsTheyWereWanted)
{
    Driven car("tavren-k580");
    auto& roof = *car.car.object.Get<IVehicleRoof>();
    auto& damage = *car.car.object.Get<VehicleDamage>();
    EXPECT_TRUE(roof.Toggle());
    car.Run(1);
    CityVehicleState state;
    damage.SaveTo(state);
    EXPECT_TRUE(state.hasRoofState && state.roofOpen);
    roof.Restore(false);
    damage.LoadFrom(state);
    EXPECT_EQ(roof.Progress(), 1);

    const auto glass = std::ranges::find(damage.impactParts, "sliding sunroof", &VehicleImpactPart::id);
    ASSERT_NE(glass, damage.impactParts.end());
    glass->damage = 0.75f;
    EXPECT_FALSE(roof.Toggle());
    EXPECT_EQ(roof.Refusal(), "Repair sunroof at garage");
}

TEST(Roofs, OfACarWithoutOneLeaveItsRecordAlone)
{
    Driven car("tavren-velano");
    CityVehicleState state{.hasRoofState = true, .roofOpen = true};
    car.car.object.Get<VehicleDamage>()->SaveTo(state);
    EXPECT_TRUE(state.hasRoofState && state.roofOpen);
}

TEST(Fillers, LieInTheMetalWhenThatIsDented)
{
    Driven car("tavren-velano");
    auto& port = *car.car.object.Get<VehicleFuelPort>();
    const Vec3 before = car.car.object.PointToLocal(port.Port());
    auto& damage = *car.car.object.Get<VehicleDamage>();
    damage.Impact(port.Port() - car.car.object.Rotation() * Vec3{0, 0, 0.2f}, -port.Outward(), 14);
    for (int i = 0; i < 5000 && damage.DentsPending(); i++) car.Run(0.02);    // a busy machine takes its time
    car.Run(0.1);
    const Vec3 after = car.car.object.PointToLocal(port.Port());
    EXPECT_GT(after.x - before.x, 0.02f) << "pushed in";
    EXPECT_LT(after.x - before.x, 0.3f);
    damage.Repair();
    car.Run(0.1);
    EXPECT_LT(Distance(car.car.object.PointToLocal(port.Port()), before), 0.001f);
}

TEST(Fillers, GetAsDustyAsTheBodyAroundThem)
{
    Driven car("tavren-velano");
    const auto* flap = car.car.object.Below<VehicleFuelPort>()->object.Child("Fuel filler assembly")->Child("Fuel flap hinge")->Below<Render::MadeModel>();
    const auto shown = [&] { return flap->values.Get("_BaseColor", 0); };
    EXPECT_FALSE(shown());
    car.car.dirt = 1;
    car.car.ApplyAppearance();
    ASSERT_TRUE(shown());
    EXPECT_LT(shown()->x, flap->Materials()[0]->values.Get("_BaseColor")->x);
}

TEST(Fillers, MayBeWhatTheDrawingHasAlready)
{
    TestWorld world;
    Object &car = world.Create("Car"), &cap = world.Create("Cap", &car), &hatch = world.Create("Hatch", &car), &hinge = world.Create("Hinge", &hatch);
    cap.SetLocalPosition({-0.9f, 0.8f, -1});
    hatch.SetLocalPlace({{-0.9f, 0.8f, -1}, Look(-Right, Up)});
    for (const bool screws : {true, false}) {
        Object& filler = world.Create("Filler", &car);
        filler.SetActive(false);
        auto& port = filler.Add<VehicleFuelPort>();
        port.fitted = true;
        if (screws) port.importedScrewCap = cap;
        else port.bodyFlapHinge = hinge;
        filler.SetActive(true);
        const Vec3 shut = port.CapTouch(), lid = port.LidTouch();
        port.SetPose(1, 1);
        EXPECT_LT(port.CapTouch().x, shut.x - 0.02f) << "it comes off outwards";
        EXPECT_LT(port.LidTouch().x, lid.x - (screws ? 0 : 0.05f) + 0.001f);
        port.SetPose(0, 0);
        EXPECT_LT(Distance(port.CapTouch(), shut), screws ? 0.001f : 0.2f);
        EXPECT_LT(Distance(port.LidTouch(), lid), 0.001f);
        EXPECT_EQ(filler.Child("Fuel filler assembly"), nullptr) << "nothing of it is built twice";
    }
}
