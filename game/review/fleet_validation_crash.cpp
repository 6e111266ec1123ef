/*
 * Crashes the cars of a range one by one and writes a row for each. CrashCar leads through a
 * gentle, a hard and a severe blow, a local blow on the windscreen and a repair, and the steps
 * leave their findings in the shared crash. Their order matters: the gentle damage is repaired,
 * while the hard blow's is kept for the severe one to build on. For a whole fleet the pedal cars
 * first drive into the wall under their own power, with a report of their own.
 */
#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "game/review/fleet_driving_validation.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"

/// Into the wall: gently, hard, and hard once more. Damage comes in stages, and all of it can be repaired.
namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleImpactPart;
using Vehicles::VehicleSignal;

namespace {

// The columns stand in the order of the values given to Row in CheckCrashRange; a new one has to
// go into both at the same place.
constexpr const char* Header =
    "car,gentle_contact_kmh,gentle_dents,gentle_bonnet_latched,medium_contact_kmh,medium_windscreen,medium_hinge,"
    "heavy_contact_kmh,bonnet_detached,front_glass_retained,local_glass_crack,repair,pass,medium_crack_pixels,"
    "heavy_crack_pixels,coolant_pixels,compartment_pixels,coolant_particles";
constexpr const char* DrivesHeader = "car,runup_m,impact_kmh,windscreen,bonnet_loose,bonnet_detached";
constexpr float FastMotion = 2.5f;
// In km/h these are 21.2, 72, 133.2 and 32.4. Pass asks for more than 10, 40 and 108 from the
// first three at contact, which leaves room for speed lost on the way.
constexpr float Gentle = 5.9f, Hard = 20, Severe = 37, OnGlass = 9;    // m/s
constexpr float SlowPush = 10;                              // m/s, up to which the nose begins close to the wall
constexpr float Close = 0.65f, RunUp = 4.6f, Clear = 13;    // metres: of the nose; of the car; to look at it
constexpr float DriveRunUps[] = {100, 250};

}

struct FleetDrivingValidation::Crash {
    float gentleKph = 0, mediumKph = 0, heavyKph = 0;
    int gentleDents = 0;
    bool latched = false, hinged = false, detached = false, retained = false, local = false, repaired = false;
    float windscreen = 0;    // its damage after the second blow
    CrashPicture medium, heavy;
    int coolant = 0;    // puffs

    // The count of coolant puffs is reported but does not decide; the coolant has to show in the
    // picture. In here Engine is a number of pixels and hides the namespace of that name.
    bool Pass() const
    {
        constexpr int Seen = 3, Engine = 100;    // pixels
        return gentleKph > 10 && gentleDents > 0 && latched && mediumKph > 40 && hinged && windscreen > 0.1f &&
               medium.glass > Seen && heavyKph > 108 && local && repaired && detached && retained &&
               heavy.glass > Seen && heavy.coolant > Seen && heavy.compartment > Engine;
    }
};

Sequence FleetDrivingValidation::CheckCrashRange(int first, int last)
{
    Begin("fleet-crashes.csv", Header);
    {
        // The block ends before Complete, so clock and controls are given back first. When a car
        // throws, the destructor still gives them back, but Complete is skipped and no marker of a
        // finished run is logged.
        const Takeover track(*this, FastMotion);
        if (first == 0 && last == int(Review().cars.size()) - 1) co_await CheckPedalImpacts();
        for (int number = first; number <= last; number++) {
            Review().Select(number);
            // The blows use both parts without asking again. A car that lacks one ends the run,
            // and the cars after it are not tested.
            if (!Review().Bonnet() || !Review().Windscreen())
                throw std::runtime_error("Missing crash geometry for " + Car().object.name);
            // A new one for each car, so no finding of the last car can count for this one.
            crash = std::make_shared<Crash>();
            co_await CrashCar(number);
            const Crash& its = *crash;
            report->Add(Row(Car().object.name, its.gentleKph, its.gentleDents, its.latched, its.mediumKph,
                            its.windscreen, its.hinged, its.heavyKph, its.detached, its.retained, its.local,
                            its.repaired, its.Pass(), its.medium.glass, its.heavy.glass, its.heavy.coolant,
                            its.heavy.compartment, its.coolant));
        }
    }
    Review().SetCameraView(FleetDrivingReview::Chase);
    Complete("Crash checks complete", "FLEET_CRASH_DONE ");
}

Sequence FleetDrivingValidation::CheckPedalImpacts()
{
    Report drives(world, "fleet-wall-drives.csv", DrivesHeader);
    for (const std::int32_t number : pedalCars) {
        Review().Select(number);
        for (const float runUp : DriveRunUps) {    // the second one meets what the first one has left
            co_await PedalToWall(runUp);
            const VehicleImpactPart *bonnet = Review().Bonnet(), *glass = Review().Windscreen();
            if (!bonnet || !glass) throw std::runtime_error("Missing crash geometry for " + Car().object.name);
            drives.Add(Row(Car().object.name, runUp, Review().damage->LastImpactSpeedKph(), glass->damage,
                           bool(bonnet->loosePanel), bonnet->detached));
        }
    }
}

Sequence FleetDrivingValidation::PedalToWall(float distance)
{
    Review().PlaceOnCrashLane(distance);
    co_await WaitPhysics(0.45f);
    // Taken after the car has settled. On the second run-up there may be dents already, so the
    // loop below waits for a change of this number, not for the first dent.
    const int dents = Review().damage->DentCount();
    Review().Controls->TouchMove = {0, 1};
    // Ends at the first new dent or after 26 seconds of steps. A car that never arrives is no
    // error here: its row is written all the same.
    for (int left = Steps(26); left > 0 && Review().damage->DentCount() == dents; left--) co_await StepEnd();
    Review().Controls->ResetInput();
    co_await WaitPhysics(0.65f);
}

Sequence FleetDrivingValidation::CrashCar(int number)
{
    const bool phone = Platform::Device::Of(world).phone, photos = phone && number == photoCar;
    if (photos) co_await PhotographSignals();
    co_await HitGently();
    co_await HitHard();
    if (photos) co_await DevicePhoto("range-hinged-bonnet");
    co_await HitSeverely();
    if (photos) co_await DevicePhoto("range-detached-bonnet");
    if (phone && std::ranges::count(compartmentCars, number))
        co_await DevicePhoto("range-compartment-" + Car().object.name);
    // Begins with a repair, so the photographs of the wreck have to be taken before it.
    co_await CrackLocally();
    crash->repaired = Repaired();
}

Sequence FleetDrivingValidation::PhotographSignals()
{
    constexpr double Patience = 2;    // real seconds, for both
    Review().PlaceOnCrashLane(DriveRunUps[0]);
    Review().SetNight(false);
    Review().SetCameraView(FleetDrivingReview::Chase);
    co_await WaitPhysics(0.3f);
    co_await DevicePhoto("range-straight-ahead");
    Review().SetNight(true);
    Review().SetCameraView(FleetDrivingReview::FrontQuarter);
    Review().Lights->SetSignal(VehicleSignal::Left);
    // One deadline for both loops: a wait of 1.5 seconds for the light leaves 0.5 for the dark.
    // When it passes, the photograph is taken anyway.
    const double end = Clock().Unscaled() + Patience;
    while (!Review().Lights->BlinkOn() && Clock().Unscaled() < end) co_await NextFrame();
    co_await DevicePhoto("range-left-signal-on");
    while (Review().Lights->BlinkOn() && Clock().Unscaled() < end) co_await NextFrame();
    co_await DevicePhoto("range-left-signal-off");
    Review().Lights->SetSignal(VehicleSignal::Left);
    Review().SetNight(false);
}

Sequence FleetDrivingValidation::HitGently()
{
    Review().Status = "Gentle frontal impact";
    co_await WallHit(Gentle);
    crash->gentleKph = Review().damage->LastImpactSpeedKph();
    crash->gentleDents = Review().damage->DentCount();
    crash->latched = !Review().Bonnet()->Away();
    // The next blow is to meet a sound latch again.
    Review().damage->Repair();
}

Sequence FleetDrivingValidation::HitHard()
{
    Review().Status = "Frontal impact with a sound latch";
    co_await WallHit(Hard);
    const VehicleImpactPart& bonnet = *Review().Bonnet();
    crash->mediumKph = Review().damage->LastImpactSpeedKph();
    // The bonnet must have sprung loose and still hang on its hinge: one that stayed shut fails,
    // and so does one that came off.
    crash->hinged = bonnet.loosePanel && bonnet.loosePanel->object.Get<Physics::Hinge>() && !bonnet.detached;
    crash->windscreen = Review().Windscreen()->damage;
    // Only moved away from the wall for the picture, not repaired: the severe blow needs this
    // damage.
    Review().PlaceOnCrashLane(Clear);
    co_await WaitPhysics(0.85f);
    Review().SetCameraView(FleetDrivingReview::Inspection);
    crash->medium = InspectPicture(*Review().damage, *Review().Windscreen());
}

Sequence FleetDrivingValidation::HitSeverely()
{
    Review().Status = "Second, severe frontal impact";
    co_await WallHit(Severe);
    Vehicles::VehicleDamage& damage = *Review().damage;
    const VehicleImpactPart &bonnet = *Review().Bonnet(), &glass = *Review().Windscreen();
    const auto gone = [&damage](const std::string& surface) { return damage.IsGone(surface); };
    crash->heavyKph = damage.LastImpactSpeedKph();
    crash->detached = bonnet.detached && std::ranges::all_of(bonnet.surfaces, gone);
    // The pane must have been hurt and still be in its place; one without a crack does not count
    // as retained.
    crash->retained = std::ranges::none_of(glass.surfaces, gone) && glass.damage > 0 && !damage.CracksIn(glass).empty();
    Review().PlaceOnCrashLane(Clear);
    co_await WaitPhysics(0.95f);
    Review().SetCameraView(FleetDrivingReview::Inspection);
    crash->heavy = InspectPicture(damage, glass);
    crash->coolant = damage.CoolantParticleCount();
}

Sequence FleetDrivingValidation::CrackLocally()
{
    Vehicles::VehicleDamage& damage = *Review().damage;
    // Clears the wreck, so that the cracks found below come from this one blow.
    damage.Repair();
    Review().PlaceOnCrashLane(Clear);
    co_await WaitPhysics(0.36f);
    const VehicleImpactPart& glass = *Review().Windscreen();
    // Strikes the middle of the pane's first surface from the front, against the way the car
    // faces.
    const bool struck = damage.Impact(damage.BoundsOf(glass.surfaces[0]).centre, -Ahead(), OnGlass);
    co_await BendOut();
    // Damage of 0 would be a miss and 1 a pane wholly broken; a local crack lies between.
    crash->local = struck && glass.damage > 0 && glass.damage < 1 && !damage.CracksIn(glass).empty();
}

bool FleetDrivingValidation::Repaired()
{
    Vehicles::VehicleDamage& damage = *Review().damage;
    damage.Repair();
    const VehicleImpactPart &bonnet = *Review().Bonnet(), &glass = *Review().Windscreen();
    const auto gone = [&damage](const std::string& surface) { return damage.IsGone(surface); };
    // The flags, the surfaces and the cracks are asked separately, since a part could be marked
    // whole while its surface is still gone. The condition may fall short of 1 by a rounding
    // error.
    return damage.DentCount() == 0 && !bonnet.Away() && std::ranges::none_of(bonnet.surfaces, gone) &&
           glass.damage == 0 && std::ranges::none_of(glass.surfaces, gone) && damage.CracksIn(glass).empty() &&
           Car().condition > 0.999f;
}

Sequence FleetDrivingValidation::WallHit(float speed)
{
    // The gentle 5.9 starts with the nose 0.65 metres off and gets there in about 0.11 seconds,
    // before it can lose much speed. 20 and 37 start from the run-up.
    Review().PlaceOnCrashLane(speed < SlowPush ? BeforeWall(Close) : RunUp);
    co_await WaitPhysics(0.46f);
    // After the wait, or the car would still be settling on its wheels when it is sent off.
    Push(speed);
    co_await WaitPhysics(1.28f);
    co_await BendOut();
}

// The name is taken by value, because a sequence that waits must not lean on a string its caller
// may have let go.
Sequence FleetDrivingValidation::DevicePhoto(std::string name)
{
    co_await FrameEnd();
    auto& picture = Render::Picture::Of(world);
    const std::vector<std::uint8_t> pixels = picture.Read();
    if (pixels.empty()) co_return;    // nothing is drawn without a display
    Render::SavePicture(Platform::Device::Of(world).dataFolder + "/" + name + ".png", int(picture.Size().x),
                        int(picture.Size().y), pixels);
}

}
