#include "game/town/neighbour/wexmoor_visit.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/family/screen/family_interaction_ui.h"
#include "game/town/errands.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Environment {

using namespace Engine;
using Character::Busy;

COMPONENT(WexmoorVisit)

namespace {

constexpr double BetweenScans = 0.2, NoticeLasts = 5;    // seconds
constexpr float BehindDoor = 1, Storey = 5;              // metres
constexpr float DrivesPast = 10;                         // km/h
constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Settings | Busy::Advertisement | Character::AnyDevice |
                           Character::AnyErrand | Busy::Activity | Busy::Talk | Busy::PetTalk;

}

void WexmoorVisit::Started()
{
    if (!house) house = object.Get<WexmoorHouse>();
    commerce = world.First<Town::Errands>();
    Object* observer = house ? house->Observer() : nullptr;
    controls = observer ? observer->Get<Character::PlayerControls>() : nullptr;
    if (controls && !portrait.empty()) return;
    Log::Message("Wexmoor visit needs the house observer, device art and portrait.");
    SetEnabled(false);
}

bool WexmoorVisit::Available() const
{
    if (!controls || !controls->readDevices || Character::Moment::Of(world).Is(Elsewhere)) return false;
    if (commerce && commerce->RecoverySuggested()) return false;    // the crane's button would lie below it
    const auto* vehicle = commerce ? commerce->DrivingVehicle() : nullptr;
    if (vehicle && vehicle->SpeedKph() > DrivesPast) return false;    // it would hide the road
    const auto* family = world.First<Family::FamilyInteractionUI>();
    return !family || !family->Selected();
}

void WexmoorVisit::Frame()
{
    const auto* vehicle = commerce ? commerce->DrivingVehicle() : nullptr;
    const bool driving = vehicle, changed = std::exchange(drove, driving) != driving;
    const double now = Clock().Unscaled();
    if (now >= nextScan) Scan();
    if (notice && (now >= noticeUntil || !Available())) notice = false;
    const bool wanted = Wanted();
    if (wanted && !view)
        view.emplace(
            object, portrait, [this] { CallWexmoor(); }, [this] { Dismiss(); });
    if (!view) return;
    view->Present(wanted, notice);
    view->Tick(Clock().UnscaledDelta(), driving);
    called = called && world.Use<Input>().Held(Key::G);
    if (OfferVisible() && !changed) ListenToKeys(driving);
}

void WexmoorVisit::Scan()
{
    nextScan = Clock().Unscaled() + BetweenScans;
    const auto* vehicle = commerce ? commerce->DrivingVehicle() : nullptr;
    const Vec3 at = house->object.PointToLocal(vehicle ? vehicle->object.Position() : house->Observer()->Position());
    const float radius = near ? std::max(leaveDistance, showDistance + 1) : showDistance;
    near = at.z < BehindDoor && HeightBetween(at, entrance) < Storey && GroundDistance(at, entrance) <= radius;
    if (!near) dismissed = notice = false;
}

/// While it offers the call, these keys are its own.
void WexmoorVisit::ListenToKeys(bool driving)
{
    auto& input = world.Use<Input>();
    called = input.Take(Key::G);
    const bool pad = input.Take(driving ? Key::PadUp : Key::PadWest);
    if (called || pad) CallWexmoor();
}

void WexmoorVisit::CallWexmoor()
{
    if (!near || dismissed || !Available()) return;
    dismissed = notice = true;
    noticeUntil = Clock().Unscaled() + NoticeLasts;
    if (view) view->Present(true, true);
}

void WexmoorVisit::Dismiss() { dismissed = true, notice = false; }

void WexmoorVisit::Disabled()
{
    if (view) view->HideImmediately();
    near = dismissed = notice = false;
    nextScan = 0;
}

}
