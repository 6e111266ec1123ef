#include "game/family/house/house_tv_lift.h"

#include "engine/data/scene_file.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/house/house_wardrobe.h"
#include "game/family/household/family_life.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseTvLift)

namespace {

constexpr float ShortestStroke = 0.1f;    // seconds
constexpr float LidShare = 0.25f;         // of the stroke
constexpr float LidOpens = -82;           // degrees
constexpr Vec3 ControlPoint{4.7f, 4.03f, 5.86f};
constexpr float Reach = 2.35f;

}

void HouseTvLift::Started()
{
    family = world.First<Family::FamilyLife>();
    wardrobe = world.First<HouseWardrobe>();
    button.Build(*this, {.sheet = "Television controls", .text = "Hide TV"}, [this] {
        if (!DeviceOpen() && IsNearby()) Toggle();
    });
}

void HouseTvLift::SetExtension(float value)
{
    extension = Hold01(value);
    targetRaised = value >= 0.5f;
    Apply();
}

void HouseTvLift::Frame()
{
    const bool usable = !automated && IsNearby() && !DeviceOpen();
    if (usable && Character::Moment::Of(world).Offers(*this, HowFar())) Toggle();
    button.Show(usable, targetRaised ? "Hide TV" : "Raise TV");
    const float goal = targetRaised ? 1 : 0;
    if (automated || extension == goal) return;
    extension = Towards(extension, goal, Clock().Delta() / std::max(seconds, ShortestStroke));
    Apply();
}

/// The lid is out of the way before the television moves, and closes behind it.
void HouseTvLift::Apply()
{
    if (!television || !hingedLid) return;
    Vec3 at = television->Position();
    at.y = Lerp(loweredY, raisedY, Smooth((extension - LidShare) / (1 - LidShare)));
    television->SetPosition(at);
    hingedLid->SetLocalRotation(Turn(Smooth(extension / LidShare) * LidOpens, Right));
}

bool HouseTvLift::IsNearby() const
{
    if (wardrobe && (wardrobe->IsOpen() || wardrobe->CanOpen())) return false;
    return player && HowFar() < Reach;
}

float HouseTvLift::HowFar() const
{
    return Distance(player->object.Position(), controlPoint ? controlPoint->Position() : ControlPoint);
}

bool HouseTvLift::DeviceOpen() const { return !HandsFree(world) || (family && family->PlayerInteractionBlocked()); }

}
