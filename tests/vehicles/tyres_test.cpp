#include "game/vehicles/tyres/vehicle_tyre_effects.h"
#include "tests/vehicles/driven.h"

using namespace KelboGame::Vehicles;
using Engine::Vec3;

namespace {

constexpr auto Paved = TyreSurfaceKind::Paved, Loose = TyreSurfaceKind::Loose;

/// What its tyres have left so far.
VehicleTyreEffects& Effects(Engine::World& world) { return *world.First<VehicleTyreEffects>(); }
const Engine::Render::Mesh& Marks(Engine::World& world) { return *Effects(world).object.Get<Engine::Render::MadeModel>()->mesh; }

float Blackest(Engine::World& world)    // alpha
{
    std::uint8_t most = 0;
    for (const auto& colour : Marks(world).colours) most = std::max(most, colour[3]);
    return most;
}

}

TEST(Tyres, LeaveWhatTheirGroundAndSpeedAskFor)
{
    const struct {
        const char* name;
        TyreSurfaceKind ground;
        TyreMotion motion;
        float dust, mark;
    } cases[] = {
        {"a slow slide", Paved, {.speed = 25 / 3.6f, .sidewaysSlip = 2}, 0, 0},
        {"locked at 60 km/h, light", Paved, {.speed = 60 / 3.6f, .forwardSlip = -1, .massKg = 950}, 0, 0.327f},
        {"and heavy", Paved, {.speed = 60 / 3.6f, .forwardSlip = -1, .massKg = 1650}, 0, 0.403f},
        {"locked at 110 km/h, light", Paved, {.speed = 110 / 3.6f, .forwardSlip = -1, .massKg = 950}, 0, 0.85f},
        {"a burnout", Paved, {.wheelSpeed = 11, .forwardSlip = 2, .burnout = true}, 0, 0.5f},
        {"grass, straight on", Loose, {.speed = 10, .massKg = 950}, 13.8f / 34, 0},
        {"nobody knows", TyreSurfaceKind::Unknown, {.speed = 30, .sidewaysSlip = 2}, 0, 0}};
    for (const auto& c : cases) {
        const TyreResponse response = TyreResponse::Evaluate(c.ground, c.motion);
        EXPECT_NEAR(response.dust, c.dust, 0.002f) << c.name;
        EXPECT_NEAR(response.mark, c.mark, 0.001f) << c.name;
    }
}

TEST(Tyres, LockedWheelsDrawRibbons)
{
    Driven car("tavren-velano");
    car.At(20);
    car.Go({}, 1.f, true);
    EXPECT_EQ(Effects(car).WrittenSegments(), 0);
    car.At(60);
    car.Go({}, 0.6f, true);
    EXPECT_GT(Effects(car).WrittenSegments(), 20);
    EXPECT_NEAR(Blackest(car), 52, 5) << "it has slowed down a little";
    const auto& corners = Marks(car).positions;
    EXPECT_NEAR(Distance(corners[2], corners[3]), 0.2f, 0.01f);
    EXPECT_GT(Effects(car).ParticleCount(), 0);
    EXPECT_GT(VehicleTyreEffects::CurrentRoadSlip(car.car), 0.2f);

    car.Go({}, 4.f);
    EXPECT_EQ(VehicleTyreEffects::CurrentRoadSlip(car.car), 0);
    const int live = Effects(car).LiveSegments();
    EXPECT_GT(live, 0);
    car.Run(13);
    EXPECT_EQ(Effects(car).LiveSegments(), 0);
    EXPECT_TRUE(Effects(car).object.Get<Engine::Render::MadeModel>()->hidden);
}

TEST(Tyres, RibbonsEndWhereAnotherGroundBegins)
{
    Driven car("tavren-velano");
    car.At(60);
    const float edge = car.At().z + 12;
    car.Solid({0, -0.98f, edge + 500}, {200, 2, 1000}, {}, "Market Road paving");
    car.Go({}, 2.f, true);
    const auto& mesh = Marks(car);
    int before = 0, after = 0;
    for (std::size_t i = 0; i < mesh.positions.size(); i += 4) {
        if (!mesh.colours[i][3]) continue;
        const bool begins = mesh.positions[i].z < edge, ends = mesh.positions[i + 2].z < edge;
        EXPECT_EQ(begins, ends) << "one lies across";
        ends ? before++ : after++;
    }
    EXPECT_GT(before, 10);
    EXPECT_GT(after, 10);
}

TEST(Tyres, DustRisesFromGrassWithoutMarks)
{
    Driven car("tavren-velano", "Lawn");
    car.At(36);
    for (int i = 0; i < 100; i++) car.Go({0, car.Hold(36)});
    EXPECT_NEAR(float(Effects(car).ParticleCount()), 4 * 13.8f * 1.1f, 12);
    EXPECT_EQ(Effects(car).WrittenSegments(), 0);
}

TEST(Tyres, NobodyElseLeavesAnything)
{
    Driven car("tavren-velano");
    car.car.driver = {};
    car.body.SetVelocity({0, 0, 20});
    car.Run(1);
    EXPECT_FALSE(car.First<VehicleTyreEffects>());
}
