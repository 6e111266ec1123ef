#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/mud/wheel_mud_effects.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using KelboGame::Vehicles::FrontPlotMud;

namespace {

constexpr Vec3 Pool{5.5f, 0.2f, -70};    // in the field's own space: its softest mud

struct InMud : Driven {
    explicit InMud(const char* id) : Driven(id)
    {
        FrontPlotMud::Reset();
        Object& field = Create("Uneven open muddy field");
        field.SetPosition(Vec3{0, 0.02f, 0} - Pool);
        field.Add<Physics::Collider>().SetMesh(Load<Physics::Surface>("models/town/mud"));
        Go({}, 1.f);
    }
    float Grip() const { return car.wheels[2]->forward.stiffness; }
};

}

TEST(Bogged, TheWeakDigInAndTheStrongGetThrough)
{
    InMud weak("tavren-velano");
    EXPECT_GT(weak.car.MudSoftness(), 0.95f);
    weak.Go({0, 1}, 2.8f);
    EXPECT_FALSE(weak.car.MudBogged());
    weak.Go({0, 1}, 1.2f);
    EXPECT_TRUE(weak.car.MudBogged());
    EXPECT_LT(weak.Speed(), 0.42f);

    weak.car.driver = {};
    weak.Go({});
    EXPECT_FALSE(weak.car.MudBogged());

    InMud strong("tavren-k580");
    strong.Go({0, 1}, 1.f);
    EXPECT_NEAR(strong.Grip() / strong.profile.dirtGrip, 0.72f, 0.02f);
    strong.Go({0, 1}, 1.f);
    EXPECT_GT(strong.Speed(), 3);
    EXPECT_FALSE(strong.car.MudBogged());
}

TEST(Bogged, ThrowsMudAndDigsHolesWithinItsBudget)
{
    InMud car("tavren-velano");
    car.Go({0, 1}, 2.f);
    const auto* mud = car.First<KelboGame::Vehicles::WheelMudEffects>();
    ASSERT_TRUE(mud);
    EXPECT_GT(mud->Flying(), 10);
    car.Go({0, 1}, 20.f);
    EXPECT_LE(mud->Flying(), 96);
    const auto* marks = car.First<KelboGame::Vehicles::VehicleTyreEffects>();
    EXPECT_LE(marks->ParticleCount(), 192);
    EXPECT_GT(marks->WrittenSegments(), 60);
    EXPECT_EQ(marks->WrittenSegments() % 3, 0) << "a rut and both of its banks";
}
