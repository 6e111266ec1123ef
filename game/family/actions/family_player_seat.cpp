#include "game/family/actions/family_player_actions.h"

#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/physics/walker.h"
#include "game/character/player_controls.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"

/// The player on a chair of the dining table: pinned to it by his hips, since the clip knows no chair.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float HipsAboveSeat = 0.08f, AboveFloor = 0.02f;        // metres
constexpr float Settles = 0.6f;                                   // seconds in which the hips are held exactly
constexpr float Follows = 6;                                      // share of the way a second afterwards
constexpr float Glides = 0.6f, SitsDown = 0.6f, GetsUp = 0.3f;    // seconds

}

void FamilyPlayerActions::SitAtNearestSeat()
{
    FamilyDiningTable* near = FamilyHouse::Dining();
    if (!near || busy || !motor || !motor->IsEnabled() || !motor->Grounded() || life->PlayerInteractionBlocked())
        return;
    SitDown(near, near->NearestSeat(motor->object.Position(), SitRange));
}

void FamilyPlayerActions::SitDown(FamilyDiningTable* at, int chair)
{
    if (Seated() || !Bind() || !at || !at->TrySeatPlayer(chair)) return;
    table = at;
    seat = chair;
    seatSettle = 0;
    seatExit = at->FrontOf(chair);
    previousMotor = motor->IsEnabled();
    previousCapsule = capsule && capsule->IsEnabled();
    if (controls) controls->ResetInput();
    motor->SetEnabled(false);
    if (capsule) capsule->SetEnabled(false);

    LeaveGliding(seatExit, SitsDown);
    const Place place = at->seats[std::size_t(chair)].sit->WorldPlace();
    motor->object.SetPlace({{place.position.x, seatExit.y, place.position.z}, place.rotation});
    clips->Play(FamilyActionLibrary::Find("sit_idle"), SitsDown);
    Log::Message("[FamilyAction] player sits at dining seat " + std::to_string(chair));
}

void FamilyPlayerActions::LateFrame()
{
    if (!animator) return;
    if (Seated() && table) PinToSeat();
    if (glide.time < Glides) ShowGlide();
}

void FamilyPlayerActions::PinToSeat()
{
    seatSettle += Clock().Delta();
    const Vec3 held = table->seats[std::size_t(seat)].sit->Position() + Up * HipsAboveSeat;
    const float share = seatSettle < Settles ? 1 : Hold01(Clock().Delta() * Follows);
    const Vec3 hips = animator->Bone(Animation::Role::Hips)->Position();
    motor->object.SetPosition(motor->object.Position() + (held - hips) * share);
}

/// past: a point that he passes, so that he comes round the back of the chair.
void FamilyPlayerActions::LeaveGliding(Vec3 past, float bends)
{
    const Vec3 hips = animator->Bone(Animation::Role::Hips)->Position();
    glide = {hips, past, Heading(motor->object.Rotation() * Forward), bends, 0};
}

/// Bones that are moved now stand so for this frame alone.
void FamilyPlayerActions::ShowGlide()
{
    glide.time += Clock().Delta();
    const float share = Smooth(glide.time / Glides);
    Object& hips = *animator->Bone(Animation::Role::Hips);
    const float turn = Wrap(glide.yaw - Heading(motor->object.Rotation() * Forward)) * (1 - share);
    Vec3 shown = Lerp(Lerp(glide.from, glide.past, share), Lerp(glide.past, hips.Position(), share), share);
    shown.y = Lerp(glide.from.y, hips.Position().y, Smooth(glide.time / glide.bends));
    hips.SetPlace({shown, Turn(turn, Up) * hips.Rotation()});
}

void FamilyPlayerActions::StandUp()
{
    if (!Seated()) return;
    const int left = std::exchange(seat, -1);
    if (table) {
        table->ReleasePlayer();
        if (table->seats[std::size_t(left)].eaten) table->ClearPlate(left);
    }
    LetGo();
    if (!motor) return;
    if (animator) LeaveGliding(Lerp(motor->object.Position(), seatExit, 0.5f), GetsUp);
    motor->object.SetPosition(seatExit + Up * AboveFloor);
    if (capsule) capsule->SetEnabled(previousCapsule);
    motor->SetEnabled(previousMotor);
}

}
