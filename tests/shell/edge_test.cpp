#include "game/shell/streaming/world_edge_recovery.h"
#include "game/town/errands.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/character/on_foot.h"
#include "tests/shell/test_phone.h"

using namespace Engine;
using namespace KelboGame;
using Streaming::WorldEdgeRecovery;

namespace {

struct Errands final : Component, Town::Errands {
    Ref<Vehicles::CityVehicle> car;
    bool busy = false;

    void Created() override
    {
        Character::Moment::Of(world).Ask(*this, Character::Busy::Recovery, [this] { return busy; });
    }
    Vehicles::CityVehicle* DrivingVehicle() const override { return car.Get(); }
    void ClearRoadsideSuggestion() override {}
};

/// Says that every place is free but those near `blocked`.
struct Planner final : Vehicles::VehicleRecoveryPlanner {
    Vec3 blocked{1e6f, 0, 0};
    std::optional<Vec3> Ground(Vec3 seed, const Vehicles::CityVehicle&) const override { return Vec3{seed.x, 0, seed.z}; }
    bool LandingClear(const Vehicles::CityVehicle&, const Place& place) const override
    {
        return Distance(place.position, blocked) > 3;
    }
};

/// A wide flat world with a man whose car stands ready.
struct Edge : OnFoot {
    Edge()
    {
        ground = Solid({0, -0.5f, 0}, {2000, 1, 2000}).object;
        phone = &Add<TestPhone>();
        errands = &Add<Errands>();
        planner = &Add<Planner>();
        car = &Add<Vehicles::CityVehicle>();
        car->object.Get<Physics::Body>()->SetGravity(false);
        car->driver = input;
        SetWheels(4);
        recovery = &Add<WorldEdgeRecovery>();
        recovery->player = motor;
        Run(0.3);
    }
    void Drive() { errands->car = *car; }
    void SetWheels(int grounded)    // so many reach down to the ground, and none pushes the car up
    {
        while (car->wheels.size() < 4) car->wheels.push_back(Create("Wheel", &car->object).Add<Physics::Wheel>());
        for (int i = 0; i < 4; i++) {
            Physics::Wheel& wheel = *car->wheels[std::size_t(i)];
            wheel.spring = wheel.damper = 0;
            wheel.drop = i < grounded ? 3 : 0.1f;
            wheel.object.SetLocalPosition(Up);
        }
    }
    const std::vector<std::string>& GoTo(Object& who, Vec3 place)
    {
        phone->notices.clear();
        who.SetPosition(place);
        Run(0.25);
        return phone->notices;
    }
    Ref<Object> ground;
    TestPhone* phone;
    Errands* errands;
    Planner* planner;
    Vehicles::CityVehicle* car;
    WorldEdgeRecovery* recovery;
};

using Notices = std::vector<std::string>;
const std::string ahead = "Map edge ahead. Turn back.", returned = "Returned to safe ground.";

}

TEST(WorldEdge, BringsAWalkerBackToWhereHeBegan)
{
    Edge world;
    const Vec3 home = world.man.Position();
    struct { const char* name; Vec3 to; Notices notices; } cases[] = {
        {"well inside", {600, 0, 0}, {}}, {"near the edge", {0, 0, -618}, {ahead}}, {"still there", {0, 0, -650}, {}},
        {"a little back", {0, 0, -610}, {}}, {"and out again", {0, 0, -618}, {}}, {"far back", {0, 0, -608}, {}},
        {"a second time", {0, 0, -618}, {ahead}}, {"beyond", {0, 0, -658.5f}, {returned}},
        {"fallen inside", {570, -10.5f, 0}, {}}, {"fallen outside", {575, -10.5f, 0}, {returned}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(world.GoTo(world.man, c.to), c.notices);
        EXPECT_EQ(Distance(world.man.Position(), home) < 1, !c.notices.empty() && c.notices[0] == returned);
    }
}

TEST(WorldEdge, SetsACarDownWhereItCrossed)
{
    Edge world;
    world.Drive();
    EXPECT_EQ(world.GoTo(world.car->object, {570, 0.5f, 40}), Notices{ahead});
    EXPECT_TRUE(world.GoTo(world.car->object, {565, 0.5f, 40}).empty());
    EXPECT_EQ(world.GoTo(world.car->object, {583, 0.5f, 40}), Notices{returned});
    const Place landed = world.car->object.WorldPlace();
    EXPECT_NEAR(landed.position.x, 574, 0.01f);
    EXPECT_NEAR(landed.position.z, 40, 0.01f);
    EXPECT_NEAR(Heading(landed.rotation * Forward), -90, 0.01f) << "it looks back into the world";
    EXPECT_NEAR(Wrap(world.camera.Yaw() + 90), 0, 0.01f) << "and so does the player";

    world.planner->blocked = {574, 0, 40};
    world.GoTo(world.car->object, {583, 0.5f, 40});
    EXPECT_NEAR(Distance(world.car->object.Position(), {574, 0.1f, 40}), 4, 0.01f) << "the nearest free spot";

    world.errands->busy = true;
    EXPECT_TRUE(world.GoTo(world.car->object, {583, 0.5f, 40}).empty());
}

TEST(WorldEdge, FetchesACarFromBelowTheTown)
{
    Edge world;
    world.Drive();
    world.GoTo(world.car->object, {300, 1, 300});
    EXPECT_EQ(world.GoTo(world.car->object, {310, -10.5f, 300}), Notices{returned});
    EXPECT_LT(Distance(world.car->object.Position(), {300, 1, 300}), 0.01f);
}

TEST(WorldEdge, RemembersWhereACarStoodWell)
{
    struct { const char* name; int wheels; float tilt; bool bike; bool remembered; } cases[] = {
        {"a car", 3, 0, false, true}, {"on two wheels", 2, 0, false, false}, {"a motorbike", 2, 0, true, true},
        {"on its side", 4, 30, false, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Edge world;
        world.Drive();
        world.SetWheels(c.wheels), world.car->bike = c.bike;
        world.car->object.SetRotation(Turn(c.tilt, Forward));
        world.GoTo(world.car->object, {300, 1, 300});
        world.SetWheels(0);
        Destroy(world.ground);    // so that nothing near the edge serves
        EXPECT_EQ(world.GoTo(world.car->object, {600, 1, 0}).back() == returned, c.remembered);
        EXPECT_EQ(Distance(world.car->object.Position(), {300, 1, 300}) < 0.01f, c.remembered);
    }
}
