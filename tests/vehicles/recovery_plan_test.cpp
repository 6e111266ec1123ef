#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

namespace {

/// A car somewhere on an endless plain.
struct Plain : TestWorld {
    VehicleRecoveryPlanner& planner = Add<VehicleRecoveryPlanner>();
    CityVehicle& car;

    explicit Plain(const char* model = "tavren-velano", Place place = {}) : TestWorld(Source()), car(KelboGame::Vehicles::Make(*this, model, place))
    {
        Solid({0, -1, 0}, {2000, 2, 2000});
        car.object.Get<Physics::Body>()->SetKinematic(true);
    }
    Physics::Collider& Solid(Vec3 middle, Vec3 size)
    {
        Object& box = Create("Solid");
        box.SetPosition(middle);
        auto& collider = box.Add<Physics::Collider>();
        collider.SetBox(size);
        return collider;
    }
    static std::shared_ptr<const SceneSource> Source()
    {
        return std::make_shared<SceneFiles>(MADE);
    }
    static constexpr Vec3 Roof{0, 1.5f, 0};
};

const Quat OnItsRoof = Turn(180, Forward);

void Near(Vec3 found, Vec3 wanted)
{
    EXPECT_NEAR(found.x, wanted.x, 0.1f);
    EXPECT_NEAR(found.y, wanted.y, 0.1f);
    EXPECT_NEAR(found.z, wanted.z, 0.1f);
}

}

TEST(RecoveryPlan, DragsWhatStandsStraightAhead)
{
    Plain plain;
    const auto plan = plain.planner.TryRecovery(plain.car);
    ASSERT_TRUE(plan);
    EXPECT_FALSE(plan->craneLift);
    EXPECT_EQ(plan->alignmentDuration, 0);
    Near(plan->pickup, {0, 0.1f, 6});
    Near(plan->truck, {0, 0.1f, 14.1f});
}

TEST(RecoveryPlan, LeavesNothingInTheMud)
{
    Plain plain;
    FrontPlotMud::Reset();
    Object& field = plain.Create("Uneven open muddy field");
    field.SetPosition(Vec3{0, 0.02f, 6} - Vec3{5.5f, 0.2f, -70});    // its softest mud lies where it would be dragged to
    field.Add<Physics::Collider>().SetMesh(Load<Physics::Surface>("models/town/mud"));
    const auto plan = plain.planner.TryRecovery(plain.car);
    ASSERT_TRUE(plan);
    EXPECT_GT(Distance(plan->pickup, {0, 0.1f, 6}), 2);
    EXPECT_TRUE(plain.planner.LandingClear(plain.car, {plan->pickup, plan->vehicleRotation}));
}

TEST(RecoveryPlan, LiftsWhatLiesOnItsRoof)
{
    Plain plain("tavren-velano", {Plain::Roof, OnItsRoof});
    const auto plan = plain.planner.TryRecovery(plain.car);
    ASSERT_TRUE(plan);
    EXPECT_TRUE(plan->craneLift);
    EXPECT_EQ(plan->alignmentDuration, 14);
    Near(plan->destination, {3, 0.1f, 0});
    EXPECT_NEAR(Heading(plan->destinationRotation * Forward), 90, 0.1f);
    const Place lies = plan->LiftPose(2.4f), stands = plan->LiftPose(13);
    Near(lies.position, Plain::Roof);
    Near(stands.position, plan->destination);
    EXPECT_NEAR((stands.rotation * Up).y, 1, 0.001f);
}

TEST(RecoveryPlan, LiftsWhatStandsBetweenHousesFromTheLaneBesideThem)
{
    Plain plain;
    for (const float side : {-1.f, 1.f}) plain.Solid({side * 22.4f, 3.5f, -6}, {40, 7, 18});
    plain.Solid({0, 3.5f, -14}, {6, 7, 2});
    plain.Solid({0, 3.5f, 19}, {90, 7, 10});    // across a lane of 11 m
    const auto plan = plain.planner.TryCrane(plain.car);
    ASSERT_TRUE(plan);
    EXPECT_GT(std::fabs((plan->truckRotation * Forward).x), 0.9f);
    EXPECT_GT(plan->destination.z, 3);
    EXPECT_LT(plan->destination.z, 14);
}

TEST(RecoveryPlan, AnswersSoon)
{
    struct { const char* name; Place at; std::vector<std::pair<Vec3, Vec3>> walls; bool found; } cases[] = {
        {"in a yard with high walls", {}, {{{-2, 6, 0}, {0.3f, 12, 9}}, {{2, 6, 0}, {0.3f, 12, 9}}, {{0, 6, 4}, {4, 12, 0.3f}}, {{0, 6, -4}, {4, 12, 0.3f}}}, false},
        {"below a roof", {Plain::Roof, OnItsRoof}, {{{0, 4, 0}, {12, 0.3f, 12}}}, false},
        {"among pillars", {Plain::Roof, OnItsRoof}, {{{-4, 5, 4}, {1, 10, 1}}, {{4, 5, 4}, {1, 10, 1}}, {{-4, 5, -4}, {1, 10, 1}}, {{4, 5, -4}, {1, 10, 1}},
                                     {{-5, 5, 0}, {1, 10, 1}}, {{5, 5, 0}, {1, 10, 1}}, {{0, 5, -6}, {1, 10, 1}}, {{0, 5, 6}, {1, 10, 1}}}, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Plain plain("tavren-velano", c.at);
        for (const auto& [middle, size] : c.walls) plain.Solid(middle, size);
        const Restore work(Engine::Marker::onlyWork, true);    // others may keep the machine busy
        const double began = Engine::Marker::Now();
        const auto plan = plain.planner.TryRecovery(plain.car);
        const double took = Engine::Marker::Now() - began;
        EXPECT_EQ(plan.has_value(), c.found);
        EXPECT_LT(took, 200);    // milliseconds
    }
}
