#include "game/challenges/screen/next_gate.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr float Above = 2;                              // metres over the road
constexpr float Aside = 35, Below = 90, Under = 140;    // pixels from the edges: left and right, lower, upper

}

void NextGate::Build(Ui::Box& safe)
{
    marker = Node(safe, "Next gate", {{}, {34, 34}, {0, 0}});
    auto& disc = marker->Add<Ui::Picture>();    // the gates are as yellow as the flag
    disc.colour = Ink;
    disc.radius = 17;
    disc.touchable = false;
    Icon(*marker, "flag", {1, 0}, 22, Mint);
}

void NextGate::Follow(std::optional<Vec3> gate)
{
    if (gate) *gate += Up * Above;
    const Area& safe = Ui::Screens::Of(marker->world).Safe();
    Parts::Follow(*marker, gate, {safe.low + Vec2{Aside, Below}, safe.high - Vec2{Aside, Under}});
}

}
