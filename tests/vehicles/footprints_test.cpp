#include "game/vehicles/front_plot_mud.h"
#include "game/vehicles/mud/mud_foot_effects.h"
#include "tests/character/on_foot.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

TEST(Footprints, AlternateAlongTheWayAndStayOutWhereOneLands)
{
    FrontPlotMud::Reset();
    OnFoot world;
    Object& field = world.Create("Uneven open muddy field");
    field.SetPosition({-5.5f, -0.15f, 72});    // his start is in its softest mud, a hand above the floor
    field.Add<Physics::Collider>().SetMesh(Load<Physics::Surface>("models/town/mud"));
    world.man.SetPosition({0, 0.3f, 0});
    world.man.Add<MudFootEffects>();
    Particles::Emitter* prints = nullptr;
    for (auto* emitter : world.All<Particles::Emitter>())
        if (emitter->object.name == "Mud footprints") prints = emitter;
    ASSERT_TRUE(prints);
    world.Run(1);
    EXPECT_EQ(prints->Count(), 0) << "he has only come to stand there";

    const Vec3 start = world.man.Position();
    world.input.TouchMove = {0, 0.6f};
    while (Distance(start, world.man.Position()) < 5) world.Step(1 / 60.f);
    EXPECT_EQ(prints->Count(), 8);
    const auto all = prints->All();
    for (std::size_t i = 1; i < all.size(); i++) EXPECT_NEAR(std::fabs(all[i].position.x - all[i - 1].position.x), 0.22f, 0.02f);
}
