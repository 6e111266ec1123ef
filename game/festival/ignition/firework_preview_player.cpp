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

constexpr const char* Placing = "Set down";
constexpr Vec3 Palm{0, -0.04f, 0.09f};            // where the fingers close, in the hand
constexpr float GripHeight = 0.8f;                // of what he carries
constexpr float Lowers = 0.62f, Stands = 0.9f;    // seconds: it leaves his hand for the ground
constexpr float TurnSpeed = 360, Arrives = 5;     // degrees a second; m/s² on the last steps
constexpr float Here = 0.01f;                     // metres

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
    if (placing || !Figure() || !Figure()->Has(Placing)) return;
    placing = true;
    Figure()->Fade(Placing, 0.1f);
}

void FireworkPreviewPlayer::EndPlacementPose()
{
    carried = {};
    if (std::exchange(placing, false) && Figure()) Figure()->Fade("Idle", 0.12f);
}

void FireworkPreviewPlayer::Carry(Object& thing, Vec3 there, float height) { carried = {thing, there, height}; }

void FireworkPreviewPlayer::LateFrame()
{
    if (!carried.thing) return;
    carried.seconds += Clock().Delta();
    const float down = Smooth((carried.seconds - Lowers) / (Stands - Lowers));
    const Vec3 held = PlacementHandPosition() - Up * (GripHeight * carried.height);
    carried.thing->SetPosition(Lerp(held, carried.there, down));
}

Vec3 FireworkPreviewPlayer::PlacementHandPosition() const
{
    const Object* const hand = Figure() ? Figure()->Bone(Role::RightHand) : nullptr;
    return hand ? hand->ToWorld().Point(Palm) : object.ToWorld().Point({0, 1, 0.5f});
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
    const bool backs = Dot(push, turned * Forward) < 0;
    if (backs && Figure()) Figure()->SetNumber("GaitRate", -motor->GaitRate());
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
