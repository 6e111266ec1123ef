#include "game/festival/house_light_switch.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/festival/radodo_event.h"

namespace KelboGame::Festival {

using namespace Engine;

COMPONENT(HouseLightSwitch)

namespace {

constexpr float SameFloor = 2;    // metres

}

void HouseLightSwitch::Started()
{
    button.Build(*this, {.sheet = "House light control", .text = "House lights", .size = {260, 48}},
                 [this] { Press(); });
}

bool HouseLightSwitch::InReach() const
{
    if (!player || !player->Live() || !festival || !festival->Ready()) return false;
    const Vec3 at = player->object.Position(), here = object.Position();
    if (GroundDistance(at, here) >= reach || HeightBetween(at, here) >= SameFloor) return false;
    const auto* controls = player->object.Get<Character::PlayerControls>();
    return controls && controls->readDevices && House::HandsFree(world);
}

void HouseLightSwitch::Press()
{
    if (!InReach()) return;
    const auto& now = festival->Economy();
    const bool last = now.HouseLightColour() + 1 == RadodoHouseLights::PaletteCount;
    if (!now.HouseLightsOn()) festival->SetHouseLights(true, 0);
    else festival->SetHouseLights(!last, last ? 0 : now.HouseLightColour() + 1);
}

std::string HouseLightSwitch::Label() const
{
    const auto& now = festival->Economy();
    return std::string("House lights: ") +
           (now.HouseLightsOn() ? RadodoHouseLights::ColourName(now.HouseLightColour()) : "Off");
}

void HouseLightSwitch::Frame()
{
    const bool there = InReach();
    button.Show(there, there ? Label() : "");
    if (there && Character::Moment::Of(world).Offers(*this, Distance(player->object.Position(), object.Position())))
        Press();
}

}
