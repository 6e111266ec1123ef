#include "game/devices/creator/tripod_camera_experiment.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/collider.h"
#include "game/character/third_person_motor.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"

namespace KelboGame::Devices {

using namespace Engine;

COMPONENT(TripodCameraExperiment)

namespace {

constexpr Vec3 PhoneOnStand{0, 1.318f, 0}, LensOnStand{0, 1.375f, 0.015f};    // metres
constexpr float Placing = 1.15f, Taking = 0.85f;                              // seconds
constexpr float LeavesHand = 0.65f;    // share of the placing, and of the taking, so that he ends it with the phone up
constexpr float Lifted = 0.13f, BelowLens = 0.06f;    // metres: the stand before it is set down; where the hand goes
constexpr float StepsAway = 0.3f, Stands = 0.3f;      // metres; metres a second
constexpr float LeavesBehind = 100;                   // metres: nobody sees him in its picture any more
constexpr float Half = std::numbers::pi_v<float>;     // a wave: out and back

}

TripodCameraExperiment::TripodCameraExperiment() = default;
TripodCameraExperiment::~TripodCameraExperiment() = default;

bool TripodCameraExperiment::Available() const
{
    return experimentalEnabled && Live() && !tripodPrefab.empty() && life && life->Live() && life->Ready() &&
           life->Camera();
}

bool TripodCameraExperiment::Walking() const
{
    using Character::Busy;
    return life->player->IsEnabled() && !Character::Moment::Of(world).Is(Busy::Driving | Busy::Laptop);
}

bool TripodCameraExperiment::TryPlace()
{
    if (busy || mounted || !Available() || !Walking() || !life->PhoneOpen() || life->App() != "Camera") return false;
    const auto& player = *life->player;
    if (!player.Grounded() || player.GroundSpeed() > Stands) {
        life->Notify("Stand still on level ground to place the tripod.");
        return false;
    }
    const auto found = FindPlacement();
    if (!found) {
        life->Notify("Not enough clear, level ground for the tripod.");
        return false;
    }
    floor = *found;
    if (!stand) BuildStand();
    life->Camera()->StopRecording();
    Begin();
    transition = Start(Place());
    return true;
}

void TripodCameraExperiment::Begin()
{
    stood = life->player->object.Position();
    stays = std::make_unique<Character::Stay>(*life->player);
    busy = true;
    solid->SetEnabled(false);    // his arm goes through the middle of it
}

void TripodCameraExperiment::BuildStand()
{
    stand = world.Copy(world.scenes.Template(tripodPrefab));
    stand->name = "Experimental imported phone tripod";
    stand->SetActive(false);
    solid = stand->Below<Physics::Collider>(true);
    const Object& held = *life->phone->phone;
    phone = world.Copy(held, stand.Get());
    phone->name = "Mounted existing phone";
    for (auto* part : phone->AllBelow<Physics::Collider>(true)) part->SetEnabled(false);
    phone->SetLocalScale(held.Scale());
    phone->SetLocalPlace({PhoneOnStand, {}});
    lens = world.Create("Fixed tripod lens", stand.Get());
    lens->SetLocalPlace({LensOnStand, {}});
}

void TripodCameraExperiment::Reach(float weight)
{
    life->phone->PlacementTarget = lens->Position() - Up * BelowLens;
    life->phone->PlacementWeight = weight;
}

void TripodCameraExperiment::LetGo()
{
    life->phone->WorldMounted = true;
    phone->SetActive(true);
    life->Camera()->SetWorldMount(lens, phone);    // his hand goes back without it
}

Sequence TripodCameraExperiment::Place()
{
    phone->SetActive(false);
    for (float passed = 0; passed < Placing;) {
        passed += Clock().Delta();
        const float share = Hold01(passed / Placing);
        stand->SetPlace({floor.position + Up * Lifted * (1 - Smooth(share)), floor.rotation});
        stand->SetActive(true);
        Reach(std::sin(share * Half));
        if (share >= LeavesHand) LetGo();
        co_await NextFrame();
    }
    stand->SetPlace(floor);
    Reach(0);
    LetGo();
    mounted = true;
    busy = false;
    stays.reset();
    solid->SetEnabled(true);
    life->Notify("Tripod placed. Camera stays here.");
    life->Shell().Render();
}

bool TripodCameraExperiment::TryPickup()
{
    if (!CanPickup()) {
        if (mounted && Available()) life->Notify("Move closer to take the phone.");
        return false;
    }
    if (!life->PhoneOpen()) life->OpenCamera();
    if (!life->PhoneOpen()) return false;
    life->Camera()->StopRecording();
    Object& player = life->player->object;
    if (const Vec3 way = Flat(floor.position - player.Position()); Length(way) > 0.1f) player.SetRotation(Look(way));
    Begin();
    transition = Start(Pickup());
    return true;
}

Sequence TripodCameraExperiment::Pickup()
{
    for (float passed = 0; passed < Taking;) {
        passed += Clock().Delta();
        const float share = Hold01(passed / Taking);
        Reach(std::sin(share * Half));
        life->phone->WorldMounted = share < LeavesHand;
        co_await NextFrame();
    }
    TakeBack();
    if (!life->PhoneOpen()) life->OpenCamera();
    TellItIsPacked();
}

void TripodCameraExperiment::TellItIsPacked()
{
    life->Notify("Phone picked up. Tripod packed away.");
    life->Shell().Render();
}

void TripodCameraExperiment::ResetMount()
{
    transition.Stop();
    TakeBack();
}

void TripodCameraExperiment::TakeBack()
{
    mounted = busy = false;
    stays.reset();
    if (VlogCamera* camera = life ? life->Camera() : nullptr) {
        camera->StopRecording();
        camera->SetWorldMount({});
    }
    if (life && life->phone) life->phone->WorldMounted = false, life->phone->PlacementWeight = 0;
    if (stand) stand->SetActive(false);
}

void TripodCameraExperiment::Frame()
{
    if (!mounted && !busy) return;
    const bool acts = experimentalEnabled && life && life->Live();
    if (!acts || (busy && (!Walking() || Distance(life->player->object.Position(), stood) > StepsAway)))
        return ResetMount();
    if (busy) return;
    phone->SetLocalRotation(Turn(life->Camera()->Landscape() ? 90 : 0, Forward));
    if (life->Recording() || Distance(life->player->object.Position(), floor.position) < LeavesBehind) return;
    ResetMount();    // or he could film nowhere else, and would have to remember where it stands
    TellItIsPacked();
}

void TripodCameraExperiment::Destroyed()
{
    if (stand) Destroy(stand);
}

}
