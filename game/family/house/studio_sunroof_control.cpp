#include "game/family/house/studio_sunroof_control.h"

#include "engine/data/scene_file.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(StudioSunroofControl)

namespace {

constexpr Vec3 StudioLow{0.3f, 7.2f, 12.1f}, StudioHigh{4.8f, 8.8f, 19.5f};
constexpr float Overhead = 3;    // metres: whatever else is in reach comes first

}

void StudioSunroofControl::Created()
{
    if (leftShade) leftClosed = leftShade->LocalPosition();
    if (rightShade) rightClosed = rightShade->LocalPosition();
}

void StudioSunroofControl::Started()
{
    if (player) controls = player->object.Get<Character::PlayerControls>();
    button.Build(*this,
                 {.sheet = "Studio sunroof control",
                  .text = "Open studio skylight",
                  .corner = {1, 1},
                  .at = {-24, -80},
                  .size = {208, 52},
                  .fit = Ui::Fit::Match(1280, 720, 1)},
                 [this] { Toggle(); });
}

void StudioSunroofControl::Toggle()
{
    if (InStudio()) requestedOpen = !requestedOpen;
}

void StudioSunroofControl::SetOpennessForPreview(float value)
{
    openness = Hold01(value);
    Apply();
}

void StudioSunroofControl::Frame()
{
    if (InStudio() && Character::Moment::Of(world).Offers(*this, Overhead)) Toggle();
    button.Show(InStudio(), requestedOpen ? "Close studio skylight" : "Open studio skylight");
    const float goal = requestedOpen ? 1 : 0;
    if (openness == goal) return;
    openness = Towards(openness, goal, speed * Clock().Delta());
    Apply();
}

void StudioSunroofControl::Apply()
{
    const Vec3 way = Right * (travel * Smooth(openness));
    if (leftShade) leftShade->SetLocalPosition(leftClosed - way);
    if (rightShade) rightShade->SetLocalPosition(rightClosed + way);
}

bool StudioSunroofControl::InStudio() const
{
    if (!player || !player->Live() || !controls || !controls->readDevices || !HandsFree(world)) return false;
    const Vec3 at = player->object.Position();
    return at.x > StudioLow.x && at.x < StudioHigh.x && at.y > StudioLow.y && at.y < StudioHigh.y &&
           at.z > StudioLow.z && at.z < StudioHigh.z;
}

}
