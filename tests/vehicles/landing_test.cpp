#include "engine/physics/body.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

namespace {

struct Field : TestWorld {
    CityVehicle& car = Add<CityVehicle>();
    VehicleRecoveryPlanner& planner = Add<VehicleRecoveryPlanner>();

    Field()
    {
        car.object.Add<Physics::Collider>().SetBox({1.8f, 1.2f, 4}, {0, 0.9f, 0});
        car.object.Get<Physics::Body>()->SetKinematic(true);
        Solid({0, -0.5f, 0}, {60, 1, 60});
    }
    Object& Solid(Vec3 centre, Vec3 size)
    {
        Object& box = Create("Solid");
        box.SetPosition(centre);
        box.Add<Physics::Collider>().SetBox(size);
        return box;
    }
};

}

TEST(Landing, GroundIsLevelAndNear)
{
    Field field;
    field.Solid({10, 1, 0}, {4, 2, 4});    // a low roof
    CityVehicle& parked = field.Add<CityVehicle>();
    parked.object.SetPosition({-10, 0, 0});
    parked.object.Add<Physics::Collider>().SetBox({2, 1, 4}, {0, 0.5f, 0});
    struct { const char* name; Vec3 seed; std::optional<float> height; } cases[] = {
        {"the field", {0, 0, 10}, 0.1f}, {"from above", {0, 2.1f, 10}, 0.1f}, {"from too high", {0, 2.3f, 10}, {}},
        {"a roof", {10, 0, 0}, 2.1f}, {"another car", {-10, 0, 0}, 0.1f}, {"beyond the edge", {40, 0, 0}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto ground = field.planner.Ground(c.seed, field.car);
        ASSERT_EQ(ground.has_value(), c.height.has_value());
        if (ground) {
            EXPECT_NEAR(ground->y, *c.height, 0.001f);
        }
    }
}

TEST(Landing, ACarNeedsRoomAndFirmGroundUnderAllOfIt)
{
    Field field;
    field.Solid({10, 1, 0}, {0.2f, 2, 0.2f});    // a post
    field.Solid({20, 0.5f, 0}, {1, 1, 1}).Add<Physics::Body>();
    struct { const char* name; Vec3 at; bool clear; } cases[] = {
        {"open ground", {0, 0.1f, 10}, true}, {"where it stands itself", {0, 0.1f, 0}, true},
        {"against a post", {9, 0.1f, 0}, false}, {"beside the post", {8.6f, 0.1f, 0}, true},
        {"half over the edge", {29.5f, 0.1f, 10}, false}, {"in the air", {0, 0.6f, 10}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(field.planner.LandingClear(field.car, {c.at, {}}), c.clear);
    }
}
