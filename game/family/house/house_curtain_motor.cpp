#include "game/family/house/house_curtain_motor.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseCurtainMotor)

namespace {

constexpr float ClosedOverlap = 0.045f, ShortestStroke = 0.1f;    // metres, seconds
constexpr Vec3 ControlPoint{11.65f, 0.55f, 1.4f};
constexpr float Reach = 2.55f, AtHand = 0.6f;
constexpr float RailHeight = 3.82f, RailDepth = 0.44f;    // y and z of the rail

}

void HouseCurtainMotor::Started()
{
    if (player) playerControls = player->object.Get<Character::PlayerControls>();
    button.Build(*this, {.sheet = "Hall curtain controls", .text = "Close Curtains"}, [this] {
        if (ControlsAvailable() && IsNearby()) Toggle();
    });
}

void HouseCurtainMotor::SetOpening(float value)
{
    opening = Hold01(value);
    targetOpen = value >= 0.5f;
    Apply();
}

void HouseCurtainMotor::Frame()
{
    const bool usable = ControlsAvailable() && IsNearby();
    if (usable && Character::Moment::Of(world).Offers(*this, Distance(player->object.Position(), ControlPoint)))
        Toggle();
    button.Show(usable, targetOpen ? "Close Curtains" : "Open Curtains");
    const float goal = targetOpen ? 1 : 0;
    if (automated || opening == goal) return;
    opening = Towards(opening, goal, Clock().Delta() / std::max(seconds, ShortestStroke));
    Apply();
}

/// Open, each hangs at its own end; closed, they meet and overlap a little.
void HouseCurtainMotor::Apply()
{
    if (!leftPanel || !rightPanel) return;
    const float closed = (rightEdge - leftEdge) / 2 + ClosedOverlap, width = Lerp(closed, openWidth, Smooth(opening));
    leftPanel->SetPosition({leftEdge + width / 2, RailHeight, RailDepth});
    rightPanel->SetPosition({rightEdge - width / 2, RailHeight, RailDepth});
    for (const auto& panel : {leftPanel, rightPanel}) panel->SetLocalScale({width, 1, 1});
}

/// Beside them, and not with his back to them.
bool HouseCurtainMotor::IsNearby() const
{
    if (!player) return false;
    const Vec3 way = Flat(ControlPoint - player->object.Position());
    return Distance(player->object.Position(), ControlPoint) < Reach &&
           (Length(way) < AtHand || Dot(player->object.Rotation() * Forward, way) > 0);
}

bool HouseCurtainMotor::ControlsAvailable() const
{
    return !automated && player && player->Live() && playerControls && playerControls->readDevices && HandsFree(world);
}

}
