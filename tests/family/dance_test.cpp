#include "game/family/tasks/dance_moves.h"

#include <gtest/gtest.h>

#include <set>

using namespace KelboGame::Family;
using Engine::Random;

TEST(Dance, NobodyRepeatsHisMoves)
{
    constexpr const char* family[] = {"dorwenna", "dovil", "mirvan", "oskira", "papa",
                                      "neka",     "dadi",  "dada",   "chacha", "chachi"};
    DanceMemory memory;
    Random dice(3);
    std::map<std::string, DanceMemory::Moves> last;
    int could = 0, shared = 0;    // moves of the first dancer that others have, too
    for (int round = 0; round < 200; round++) {
        for (const char* member : family) {    // all together
            SCOPED_TRACE(member);
            const auto moves = memory.Choose(member, round * 10, dice);
            const std::set chosen(moves.begin(), moves.end());
            EXPECT_EQ(chosen.size(), moves.size());
            const auto& own = DanceStyle::Of(member).moves;
            for (const DanceMove move : moves) EXPECT_TRUE(std::ranges::count(own, move));
            const bool first = member == family[0], canVary = own.size() >= 2 * moves.size();
            const auto& group = first ? moves : last[family[0]];
            for (const DanceMove before : last[member])    // but for those that he shares
                EXPECT_FALSE(canVary && chosen.contains(before) && (first || !std::ranges::count(group, before)));
            last[member] = moves;
            for (std::size_t i = 0; i < moves.size() && !first; i++)
                if (std::ranges::count(own, group[i])) could++, shared += moves[i] == group[i];
        }
        EXPECT_NE(last[family[0]][0], DanceMove::Twirl);    // who follows may join one
    }
    EXPECT_NEAR(float(shared) / float(could), 0.55f, 0.05f);    // half of them, and some by chance
}

TEST(Dance, MovesFollowEachOther)
{
    const DanceRoutine dance{6, 118, {DanceMove::Clap, DanceMove::Robot, DanceMove::Thumka}};
    const struct {
        float t;
        DanceMove move;
    } cases[] = {{0.49f, DanceMove::Groove}, {0.51f, DanceMove::Clap},  {2.16f, DanceMove::Clap},
                 {2.18f, DanceMove::Robot},  {3.82f, DanceMove::Robot}, {3.84f, DanceMove::Thumka},
                 {5.49f, DanceMove::Thumka}, {5.51f, DanceMove::Groove}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.t);
        EXPECT_EQ(dance.MoveAt(c.t), c.move);
        EXPECT_EQ(dance.At(c.t).right.has_value(), c.move != DanceMove::Groove);
    }
    const DanceRoutine brief{4, 118, dance.moves};
    EXPECT_EQ(brief.MoveAt(3.4f), DanceMove::Thumka);    // cut off by the end
    EXPECT_EQ(brief.MoveAt(3.6f), DanceMove::Groove);
}
