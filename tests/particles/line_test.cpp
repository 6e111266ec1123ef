#include "engine/particles/line.h"
#include "engine/render/sprites.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Engine::Render;

TEST(Line, IsAsWideAsItSaysFromEverySide)
{
    TestWorld world;
    auto& rope = world.Add<Particles::Line>();
    rope.points = {{0, 0, 0}, {1, 0.2f, 0}, {2, 0, 0}};
    rope.startWidth = 0.2f, rope.endWidth = 0.1f;
    rope.roundness = 0;
    std::vector<Sprites::Corner> memory(400);
    Sprites sprites;
    for (const Vec3 eye : {Vec3{1, 0, -5}, {1, 5, 0.1f}, {1, -3, 3}}) {
        const Vec3 ahead = Normal(Vec3{1, 0, 0} - eye);
        const Place viewer{eye, Turn(Heading(ahead), Up) * Turn(-std::asin(ahead.y) * DegreesPerRadian, Right)};
        sprites.Begin({viewer, 60}, memory);
        rope.Draw(sprites);
        ASSERT_EQ(sprites.Count(), 2u);
        EXPECT_NEAR(Distance(memory[0].position, memory[1].position), 0.2f, 0.001f);
        EXPECT_NEAR(Distance(memory[6].position, memory[7].position), 0.1f, 0.001f);
        EXPECT_EQ(memory[2].position, memory[4].position);    // no gap in the bend
        EXPECT_EQ(memory[3].position, memory[5].position);
        EXPECT_LT(std::fabs(Dot(Normal(memory[1].position - memory[0].position), Normal(eye))), 0.001f);
    }
}
