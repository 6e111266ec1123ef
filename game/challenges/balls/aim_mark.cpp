#include "game/challenges/balls/aim_mark.h"

#include "engine/render/camera.h"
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
    if (!mark) return;
    const auto* camera = target ? Render::Camera::Main(mark->world) : nullptr;
    const Vec3 seen = camera ? camera->ToView(*target) : Vec3{};
    mark->object.SetActive(seen.z > 0);
    if (seen.z <= 0) return;
    Ui::Box& court = *mark->Outer();
    const Vec2 at = Vec2{seen.x, seen.y} * Ui::Screens::Of(mark->world).Size();
    if (Vec2 point; court.ToLocal(at, point)) mark->position = point - court.Local().low;
}

}
