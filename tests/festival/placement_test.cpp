#include "game/festival/cracker_app_action_preview.h"

#include <algorithm>
#include <gtest/gtest.h>

using namespace KelboGame::Festival;

TEST(CrackerAppActionPreview, SetsDownNoMoreThanThePlayerOwns)
{
    std::int32_t owned = 3;
    CrackerAppActionPreview actions([&](const std::string&) { return owned; });
    EXPECT_FALSE(actions.TryPlace("bomb_99"));
    for (int id = 1; id <= 3; id++) EXPECT_EQ(actions.TryPlace("anar")->InstanceId, id);
    EXPECT_FALSE(actions.TryPlace("anar"));
    EXPECT_TRUE(actions.CancelPlacement(2));
    EXPECT_FALSE(actions.CancelPlacement(2));
    EXPECT_EQ(actions.TryPlace("anar")->InstanceId, 4);

    ASSERT_TRUE(actions.TryFlame(1));
    EXPECT_FALSE(actions.TryFlame(1));
    EXPECT_FALSE(actions.CancelPlacement(1));
    owned = 2;    // one has gone up
    EXPECT_FALSE(actions.TryPlace("anar"));
    owned = 99;
    while (actions.TryPlace("chakri")) {}
    EXPECT_EQ(actions.ReadyCount(), 24u);
}

TEST(CrackerAppActionPreview, RemembersTheLastTwelveLit)
{
    CrackerAppActionPreview actions([](const std::string&) { return 99; });
    for (int i = 0; i < 13; i++) {
        const auto lit = actions.TryFlame(actions.TryPlace("anar")->InstanceId);
        EXPECT_EQ(lit->ShotVariant, i % 3);
        EXPECT_EQ(lit->BatchId, i + 1);
        EXPECT_EQ(lit->MaximumCinematicSeconds, 2);
    }
    ASSERT_EQ(actions.Placements().size(), 12u);
    EXPECT_EQ(actions.Placements()[0]->InstanceId, 2);

    EXPECT_TRUE(actions.FlameAll().empty());
    for (int i = 0; i < 20; i++) actions.TryPlace("anar");
    const auto batch = actions.FlameAll();
    EXPECT_EQ(batch.size(), 20u);
    EXPECT_TRUE(std::ranges::all_of(batch, [](const auto& lit) { return lit->BatchId == 14 && lit->ShotVariant == -1; }));
    EXPECT_EQ(actions.ReadyCount(), 0u);
    EXPECT_EQ(actions.Placements().size(), 12u);
}
