#include "game/festival/ignition/firework_preview_player.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"

namespace KelboGame::Festival {

using namespace Engine;
using Character::TakenOver;

COMPONENT(FireworkPreviewPlayer)

namespace {

constexpr const char* Placing = "Set down";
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

void FireworkPreviewPlayer::BeginPlacementPose(Object& thing, Vec3 spot, Vec3 size)
{
    if (placing || !Figure() || !Figure()->Has(Placing)) return;
    placing = true;
    Figure()->Fade(Placing, 0.1f);
    Figure()->object.Add<CarriedFirework>().Take(thing, spot, size);
}

void FireworkPreviewPlayer::EndPlacementPose()
{
    if (!std::exchange(placing, false) || !Figure()) return;
    Figure()->object.Add<CarriedFirework>().LetGo();
    Figure()->Fade("Idle", 0.12f);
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
