#include "game/character/touch_disc.h"

#include "engine/data/scene_file.h"
#include "engine/ui/screens.h"

namespace KelboGame::Character {

using Engine::Vec2;

COMPONENT(TouchDisc)
COMPONENT(TouchSafeArea)

void TouchDisc::Fill(Engine::Ui::MeshMaker& mesh)
{
    constexpr int Sides = 48;
    const Engine::Area place = box.Local();
    const float radius = std::min(place.Size().x, place.Size().y) / 2;
    const std::uint32_t middle = mesh.Corner(place.Centre(), colour);
    for (int i = 0; i <= Sides; i++) {
        const float angle = float(i) * 360 / Sides / Engine::DegreesPerRadian;
        const std::uint32_t rim = mesh.Corner(place.Centre() + Vec2{std::cos(angle), std::sin(angle)} * radius, colour);
        if (i > 0) mesh.Triangle(middle, rim - 1, rim);
    }
}

void TouchSafeArea::Fit()
{
    const auto& screens = Engine::Ui::Screens::Of(world);
    const Vec2 screen = screens.Size();
    if ((screens.Safe() == previous && screen == previousScreen) || screen.x <= 0 || screen.y <= 0) return;
    previous = screens.Safe();
    previousScreen = screen;
    auto& box = *object.Get<Engine::Ui::Box>();
    box.anchorLow = previous.low / screen;
    box.anchorHigh = previous.high / screen;
    box.SetOffsets({}, {});
}

}
