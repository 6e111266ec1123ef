#include "game/festival/ignition/firework_preview_player.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/character/phone_performance.h"

namespace KelboGame::Festival {

using namespace Engine;
using Animation::Role;
using Character::PhonePerformance;
using Character::TakenOver;

COMPONENT(FireworkPreviewPlayer)

namespace {

constexpr const char* Placing = "CapturedIgnition";
constexpr float TurnSpeed = 360, Arrives = 5;    // degrees a second; m/s² on the last steps
constexpr float Here = 0.01f;                    // metres

}

void FireworkPreviewPlayer::Created()
{
    motor = object.Get<Character::ThirdPersonMotor>();
    controls = object.Get<Character::PlayerControls>();
    body = object.Get<Physics::Walker>();
}

void FireworkPreviewPlayer::Disabled()
{
    SetPlacementReach({}, 0);
    EndPlacementPose();
    EndScriptedWalk();
    SetInputLocked(false);
}

void FireworkPreviewPlayer::SetInputLocked(bool on)
{
    if (on == InputLocked()) return;
    if (!on) return taken.reset();
    listened = controls->readDevices;
    taken.emplace(*controls, TakenOver::Input);
}

void FireworkPreviewPlayer::AllowCameraLook(bool on)
{
    if (InputLocked()) controls->AllowLockedCameraLook = on && listened;
}

void FireworkPreviewPlayer::BeginPlacementPose()
{
    Animation::Figure* const figure = Figure();
    if (placing || !figure || !figure->Has(Placing)) return;
    placing.emplace(motor->animator, &Animation::Figure::rate, figure->ClipLength(Placing) / PlacementSeconds);
    figure->Fade(Placing, 0.1f);
}

void FireworkPreviewPlayer::EndPlacementPose()
{
    if (!placing) return;
    placing.reset();
    if (Figure()) Figure()->Fade("Idle", 0.12f);
}

Vec3 FireworkPreviewPlayer::PlacementHandPosition() const
{
    const Object* const hand = Figure() ? Figure()->Bone(Role::RightHand) : nullptr;
    return hand ? hand->Position() : object.ToWorld().Point({0, 1, 0.5f});
}

void FireworkPreviewPlayer::SetPlacementReach(Vec3 target, float weight)
{
    auto* const arm = Figure() ? Figure()->object.Get<PhonePerformance>() : nullptr;
    if (!arm) return;
    arm->PlacementTarget = target;
    arm->PlacementWeight = Hold01(weight);
}

void FireworkPreviewPlayer::BeginScriptedWalk()
{
    if (!driven) driven.emplace(motor, &Character::ThirdPersonMotor::automated, true);
}

float FireworkPreviewPlayer::StepScriptedWalk(Vec3 target, Vec3 faceTarget, float speed)
{
    if (!driven || !body->Live()) return 0;
    const float seconds = Clock().Delta();
    const Vec3 before = object.Position(), way = Flat(target - before), ahead = Flat(faceTarget - before);
    const Quat turned =
        Length(ahead) > Here ? TurnTowards(object.Rotation(), Look(ahead), TurnSpeed * seconds) : object.Rotation();
    const float pace = std::min(speed, std::sqrt(2 * Arrives * Length(way))) / motor->walkSpeed;
    const Vec3 push = Normal(way) * pace;
    motor->Step({push.x, push.z}, false, false, seconds);
    object.SetRotation(turned);
    return GroundDistance(before, object.Position());
}

void FireworkPreviewPlayer::EndScriptedWalk() { driven.reset(); }

void FireworkPreviewPlayer::Teleport(const Place& to)
{
    const bool solid = body->IsEnabled();
    body->SetEnabled(false);
    object.SetPlace(to);
    body->SetEnabled(solid);
}

}
