#include "game/challenges/balls/aim_mark.h"

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

using namespace Engine;

void AimMark::Build(Ui::Box& court)
{
    mark = Parts::Node(court, "Aim", {{}, {44, 44}, {0, 0}});
    Parts::Icon(*mark, "locate-fixed", {1.5f, -1.5f}, 38, Parts::Ink);    // dark behind it: the sky is bright
    Parts::Icon(*mark, "locate-fixed", {}, 38, Parts::Mint);
    mark->object.SetActive(false);
}

void AimMark::Follow(std::optional<Vec3> target)
{
    if (mark) Parts::Follow(*mark, target, {{}, Ui::Screens::Of(mark->world).Size()});
}

}
