#include "engine/render/hinges.h"
#include "engine/render/model_file.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Engine::Render;

namespace {

/// An arm along x whose elbow is at 0.3.
ModelFile Arm()
{
    ModelFile file;
    const auto add = [&](const char* name, int parent, float x) {
        file.nodes.emplace_back().name = name;
        file.nodes.back().parent = parent, file.nodes.back().place.position = {x, 0, 0};
    };
    add("LeftUpperArm", -1, 0), add("LeftLowerArm", 0, 0.3f), add("LeftHand", 1, 0.25f);
    file.skins.push_back({{0, 1, 2}});
    return file;
}

}

TEST(Hinges, ABentElbowStaysThick)
{
    constexpr Vec3 Elbow{0.3f, 0, 0}, Behind{0.3f, -0.045f, 0};
    const std::vector<Hinge> hinges = Hinges(Arm());
    ASSERT_EQ(hinges.size(), 1u);
    for (const float bend : {0.f, 60.f, 140.f}) {
        SCOPED_TRACE(bend);
        std::vector<Affine> joints(3);
        joints[1] = joints[2] = Axes({{}, Turn(bend, Forward)});
        joints[1].origin = joints[2].origin = Elbow - joints[1].Vector(Elbow);
        joints.push_back(Halfway(hinges[0], joints));

        std::array<std::uint8_t, 4> on{0, 1, 0, 0}, weights{128, 127, 0, 0};
        Round(hinges, 3, Behind, on, weights);
        Vec3 at;
        int whole = 0;
        for (std::size_t k = 0; k < 4; k++)
            at += joints[on[k]].Point(Behind) * (float(weights[k]) / 255), whole += weights[k];
        EXPECT_EQ(whole, 255);
        EXPECT_NEAR(Distance(at, Elbow), 0.05f, 0.006f);    // by the two bones alone it would be 0.015 in the end
    }
}

TEST(Hinges, OnlyCornersBetweenBothBonesChange)
{
    const std::vector<Hinge> hinges = Hinges(Arm());
    const struct {
        const char* name;
        Vec3 corner;
        std::array<std::uint8_t, 4> on;
    } cases[] = {{"at the wrist", {0.3f, 0.05f, 0}, {1, 2, 0, 0}}, {"of a wide sleeve", {0.3f, -0.2f, 0}, {0, 1, 0, 0}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        std::array<std::uint8_t, 4> on = c.on;
        std::array<float, 4> weights{0.7f, 0.3f, 0, 0};
        Round(hinges, 3, c.corner, on, weights);
        EXPECT_EQ(on, c.on);
        EXPECT_EQ(weights, (std::array<float, 4>{0.7f, 0.3f, 0, 0}));
    }
}
