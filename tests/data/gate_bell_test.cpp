#include "tests/data/gate_bell.h"
#include "tests/test_world.h"

using namespace KelboGame::Family;

TEST(GateBell, WaitsAsLongAsItsPatience)
{
    struct { const char* name; double answerAt; bool welcomed; } cases[] = {
        {"answered in time", 39.9, true}, {"nobody home", -1, false}, {"answered too late", 40.1, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        auto& family = world.Add<FamilyLife>();
        auto& bell = world.Add<GateBell>();
        ASSERT_TRUE(bell.Ring());
        EXPECT_FALSE(bell.Ring());
        world.Run(41, [&](double t) { if (t >= c.answerAt && c.answerAt > 0) bell.Answer(); });
        EXPECT_EQ(family.lastVisitorWelcomed, c.welcomed);
        EXPECT_EQ(family.visitors, 1);
        EXPECT_FALSE(bell.Waiting());
    }
}

TEST(GateBell, IsCopiedWithoutItsVisitor)
{
    TestWorld world;
    auto& bell = world.Add<GateBell>();
    bell.patienceSeconds = 5;
    bell.Ring();
    GateBell& copy = *world.Copy(bell.object).Get<GateBell>();
    EXPECT_EQ(copy.patienceSeconds, 5);
    EXPECT_TRUE(copy.Ring());
}
