#include "game/challenges/screen/next_gate.h"

#include "engine/render/camera.h"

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
    const auto* camera = Render::Camera::Main(marker->world);
    const Vec3 seen = gate && camera ? camera->ToView(*gate + Up * Above) : Vec3{};
    marker->object.SetActive(seen.z > 0);
    if (seen.z <= 0) return;
    const Ui::Screens& screens = Ui::Screens::Of(marker->world);
    const Area& safe = screens.Safe();
    const Vec2 at{Hold(seen.x * screens.Size().x, safe.low.x + Aside, safe.high.x - Aside),
                  Hold(seen.y * screens.Size().y, safe.low.y + Below, safe.high.y - Under)};
    Ui::Box& outer = *marker->Outer();
    if (Vec2 point; outer.ToLocal(at, point)) marker->position = point - outer.Local().low;
}

}
