#include "game/devices/creator/drone_flight.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/digital_life.h"

namespace KelboGame::Devices {

using namespace Engine;
using Animation::Role;

COMPONENT(DroneFlight)

namespace {

constexpr int LongSide = 640, PhoneLongSide = 480;    // pixels of its picture, and of the phone's
constexpr float FirstPitch = 12;                      // degrees
constexpr float Head = 1.6f, Sky = 40;                // metres that must be free above him
constexpr float AboveHand = 0.12f;                    // metres
constexpr float Raises = 0.3f, Lowers = 0.8f;         // seconds
constexpr float ArmTurns = -105, ElbowTurns = -25;    // degrees

}

const Object& DroneFlight::Player() const { return life->player->object; }

bool DroneFlight::Launch()
{
    if (Airborne() || !life || !life->Camera()) return false;
    const char* refusal = nullptr;
    const Vec3 head = Player().Position() + Up * Head;
    if (Character::Moment::Of(world).Is(Character::Busy::Driving))
        refusal = "Step out of the vehicle to fly the drone.";
    else if (life->Tripod() && life->Tripod()->Mounted()) refusal = "Take the phone off the tripod first.";
    else if (Physics::Space::Of(world).Ray(head, Up, Sky, {Physics::AllLayers}))
        refusal = "Go outside to fly the drone.";
    if (refusal) return life->Notify(refusal), false;

    Build();
    yaw = Heading(Player().Rotation() * Forward);
    pitch = FirstPitch;
    flown = spin = Tilt = 0;
    velocity = {}, Move = Lift = {};
    Place(HandPoint());
    phase = Phase::Launching;

    VlogCamera& camera = *life->Camera();
    wasLandscape = camera.Landscape();
    camera.SetLongSide(LongSide);
    camera.SetWorldMount(lens, body);
    camera.Open(false);
    camera.SetOrientation(true, VlogCamera::Passing);
    return true;
}

void DroneFlight::Build()
{
    body = world.Copy(world.scenes.Template(model));
    body->name = "Phone drone";
    for (std::size_t i = 0; i < rotors.size(); i++) rotors[i] = body->Child("Rotor " + std::to_string(i));
    lens = world.Create("Drone lens mount", body.Get());
}

void DroneFlight::Recall()
{
    if (phase != Phase::Launching && phase != Phase::Flying) return;
    phase = Phase::Returning;
    Move = Lift = {};
}

void DroneFlight::Stow()
{
    if (!Airborne()) return;
    phase = Phase::Stowed;
    distance = height = Tilt = 0;
    Move = Lift = {};
    if (VlogCamera* camera = life ? life->Camera() : nullptr) {
        camera->Close();
        camera->SetWorldMount({});
        camera->SetLongSide(PhoneLongSide);
        camera->SetOrientation(wasLandscape, VlogCamera::Passing);
    }
    if (life && life->PhoneOpen()) life->phone->SetMode(Character::PhoneMode::UsePhone);
    Destroy(body);
}

Vec3 DroneFlight::HandPoint() const
{
    const auto* figure = life->phone->object.Get<Animation::Figure>();
    if (figure && figure->IsPerson()) return figure->Bone(Role::LeftHand)->Position() + Up * AboveHand;
    return Player().Position() + Up * 1.3f + Player().Rotation() * Forward * 0.35f;
}

void DroneFlight::LateFrame()
{
    if (phase != Phase::Launching || !body) return;
    RaiseArm();
    if (flown < InHand) Place(HandPoint());
}

void DroneFlight::RaiseArm()
{
    const auto* figure = life->phone->object.Get<Animation::Figure>();
    if (!figure || !figure->IsPerson()) return;
    const float raised = flown < InHand ? Smooth(flown / Raises) : 1 - Smooth((flown - InHand) / Lowers);
    const Vec3 side = Player().Rotation() * Right;
    for (const auto& [role, degrees] : {std::pair(Role::LeftUpperArm, ArmTurns), {Role::LeftLowerArm, ElbowTurns}}) {
        Object& bone = *figure->Bone(role);
        bone.SetRotation(Turn(degrees * raised, side) * bone.Rotation());
    }
}

}
