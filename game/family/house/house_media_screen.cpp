#include "game/family/house/house_media_screen.h"

#include "engine/data/scene_file.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseMediaScreen)

namespace {

constexpr double VisibilityPause = 0.2;    // seconds
constexpr float SameFloor = 2.5f;          // metres above or below the viewer
constexpr float Settled = 0.25f;           // of sitting down
constexpr float Bright = 0.88f, Dim = 0.25f;

}

void HouseMediaScreen::Created()
{
    if (!viewer) viewer = Render::Camera::Main(world);
}

/// From beyond its range one sees one frame, not the sheet of all.
void HouseMediaScreen::Enabled() { Apply(0, desk ? Dim : Bright); }

void HouseMediaScreen::Disabled()
{
    animating = visible = false;
    brightness = -1, appliedFrame = -1;
    nextVisibility = 0;
    for (const auto& screen : screens) {
        if (!screen) continue;
        screen->values.Clear("_BaseMap_ST");
        screen->values.Clear("_BaseColor");
    }
}

void HouseMediaScreen::Frame()
{
    if (!viewer || screens.empty()) return;
    if (Clock().Unscaled() >= nextVisibility) {
        nextVisibility = Clock().Unscaled() + VisibilityPause;
        visible = InSight();
    }
    animating = visible && Clock().scale > 0 && Occupied();
    if (!visible) return;
    if (!Occupied()) return Apply(0, Dim);
    if (animating) clock += Clock().Delta();
    Apply(int((clock + phaseOffset) * framesPerSecond) % std::max(columns * rows, 1), Bright);
}

bool HouseMediaScreen::InSight() const
{
    const View view = viewer->Sees();
    const Vec3 eye = viewer->object.Position();
    return std::any_of(screens.begin(), screens.end(), [&](const Ref<Render::Model>& screen) {
        if (!screen || !screen->Live()) return false;
        const Box box = screen->Bounds();
        return std::fabs(box.centre.y - eye.y) < SameFloor && Distance(box.centre, eye) < range &&
               Dot(eye - box.centre, outward) > 0 && view.MayShow(box);
    });
}

bool HouseMediaScreen::Occupied() const
{
    if (!desk) return true;
    const Family::FamilyNpc* owner = desk->Owner();
    return owner && owner->Point() == desk.Get() && owner->SeatWeight() > Settled;
}

void HouseMediaScreen::Apply(int frame, float light)
{
    if (frame == appliedFrame && light == brightness) return;
    appliedFrame = frame, brightness = light;
    const float width = 1 / float(columns), height = 1 / float(rows);
    const Colour part{width, height, float(frame % columns) * width, float(rows - 1 - frame / columns) * height};
    for (const auto& screen : screens) {
        if (!screen) continue;
        screen->values.Set("_BaseMap_ST", part);
        screen->values.Set("_BaseColor", Colour{light, light, light, 1});
    }
}

}
