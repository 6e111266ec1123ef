/*
 * Runs the test track: sets it up once, swaps the car that is out, and decides in each frame who
 * may act on it. Select is the centre, as it replaces the car and all references to its parts,
 * which the other methods then use and which may be null. A run that is testing shuts out the
 * reviewer's input, and so does a refill until it ends. The camera follows late in the frame,
 * unless the refill is under way.
 */
#include "game/review/fleet_driving_review.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "game/base/mobile_device_quality.h"
#include "game/review/fleet_driving_validation.h"
#include "game/review/fleet_lamp_glow.h"

namespace KelboGame::Review {

using namespace Engine;
using Platform::Device;
using Vehicles::VehicleImpactKind;
using Vehicles::VehicleImpactPart;

COMPONENT(FleetDrivingReview)

namespace {

constexpr const char* WalletKey = "KelboGame.PrivateFleetReview.Fuel";
constexpr std::int32_t Coins = 1'000'000;
constexpr float PhoneDetail = 0.65f;
constexpr int PhoneRate = 30;    // pictures a second

}

Sequence FleetDrivingReview::Begin()
{
    if (cars.empty()) throw BadData("the test track has no cars");
    // Both must be there before Select, which uses them without asking.
    Controls = object.Add<Character::PlayerControls>();
    Service = object.Add<Town::FuelRefillCinematic>();
    if (impactWall) wallCollider = impactWall->Get<Physics::Collider>();
    if (daylight) {
        day = daylight->hours;
        night = Always(AtNight(daylight->Now()));
    }
    auto& store = world.Use<Preferences>();
    // Removed first, so that nothing stored under this key by an earlier run carries over.
    store.Remove(WalletKey);
    Wallet.emplace(store, WalletKey, Coins);
    if (Device::Of(world).phone) PrepareDevice();
    panel.Build(*this);
    Select(0);
    co_await NextFrame();
    StartRun();
}

/// Pictures as on a weak phone, so that their times can be compared.
void FleetDrivingReview::PrepareDevice()
{
    using Quality = MobileDeviceQuality;
    const Device& device = Device::Of(world);
    auto& picture = Render::Picture::Of(world);
    // Works on a copy, so what isn't named here stays as it was.
    Render::RenderProfile profile = picture.Profile();
    profile.detail = PhoneDetail;
    profile.textureLimit = Quality::SharpTextures(Quality::MemoryMb()) ? 0 : 1;
    picture.SetProfile(profile);
    Clock().targetRate = PhoneRate;
    const auto number = [](float value) { return F(value); };
    // Size, detail and limit are read back from the picture, so the log tells what is in force
    // rather than what was asked for.
    Log::Plain("FLEET_DEVICE " + device.model + " " + device.gpu + " " + number(picture.Size().x) + "x" +
               number(picture.Size().y) + " target=" + std::to_string(Clock().targetRate) +
               " lod=" + number(picture.Profile().detail) + " mip=" + std::to_string(picture.Profile().textureLimit));
}

void FleetDrivingReview::StartRun()
{
    auto* runs = object.Get<FleetDrivingValidation>();
    const auto& extras = Device::Of(world).extras;
    const auto wants = [&](const char* extra) { return std::ranges::find(extras, extra) != extras.end(); };
    if (!runs) return;
    // The first match wins: with several extras, crash checks go before handling, and handling
    // before the benchmark.
    if (wants("fleet_crash_checks")) runs->RunCrashChecks(0, int(cars.size()) - 1);
    else if (wants("fleet_handling")) runs->RunHandling(0, -1);
    else if (wants("fleet_benchmark")) runs->RunBenchmark();
}

// The old car is cleared away first: the refill ends, its twin returns to the line, and the brake
// lets go while the car it holds still exists.
void FleetDrivingReview::Select(int index)
{
    Service->End();
    if (parked) parked->SetActive(true);
    serviceBrake.reset();
    if (Car) {
        Car->object.SetActive(false);
        Destroy(Ref<Object>(Car->object));
    }
    const int count = int(cars.size());
    // The second remainder is for negative numbers. Of five cars, -1 gives -1, then 4, then 4; and
    // 5 gives 0. An empty list would divide by zero, which Begin rules out.
    Selected = (index % count + count) % count;
    const std::string& name = cars[std::size_t(Selected)];
    parked = {};
    // The first child whose name begins with the car's is taken. Without a lineup there is nothing
    // to go through, and parked stays empty.
    for (const auto& one : lineup ? lineup->Children() : std::span<const std::unique_ptr<Object>>())
        if (!parked && one->name.starts_with(name)) parked = *one;
    if (parked) parked->SetActive(false);

    // Keeps input meant for the last car from driving the new one.
    Controls->ResetInput();
    Car = Vehicles::Make(world, name, {StartPosition, LaneRotation()});
    Car->driver = Controls;
    const Object& out = Car->object;
    damage = out.Get<Vehicles::VehicleDamage>();
    Lights = out.Get<Vehicles::VehicleLights>();
    GlassRoof = out.Get<Vehicles::VehicleSunroof>();
    FoldingRoof = out.Get<Vehicles::VehicleConvertibleRoof>();
    RemovableTop = out.Get<Vehicles::VehicleRemovableRoof>();
    if (Lights) {
        // Night outlasts the car, so one that comes out after dark has its lights set for it.
        Lights->LocalNightAmount = Night;
        Lights->fittedLensGlow = true;
        Car->object.Add<FleetLampGlow>();
    }
    SetCamera(true);
    Status = "";
}

VehicleImpactPart* FleetDrivingReview::Bonnet() const
{
    if (!damage) return nullptr;
    // The result points into the damage's own parts, so it is good only as long as they are.
    const auto found = std::ranges::find(damage->impactParts, VehicleImpactKind::Bonnet, &VehicleImpactPart::kind);
    return found == damage->impactParts.end() ? nullptr : &*found;
}

VehicleImpactPart* FleetDrivingReview::Windscreen() const
{
    if (!damage) return nullptr;
    const auto found = std::ranges::find_if(damage->impactParts, [](const VehicleImpactPart& part) {
        // Other panes are glass too; being laminated is what marks the windscreen.
        return part.kind == VehicleImpactKind::Glass && part.laminated;
    });
    return found == damage->impactParts.end() ? nullptr : &*found;
}

Vehicles::IVehicleRoof* FleetDrivingReview::Roof() const
{
    if (GlassRoof) return GlassRoof.Get();
    if (FoldingRoof) return FoldingRoof.Get();
    return RemovableTop.Get();
}

void FleetDrivingReview::SetNight(bool on)
{
    // Kept even without lights or daylight, for the next car.
    Night = on;
    if (Lights) Lights->LocalNightAmount = on;
    if (daylight) daylight->hours = on ? night : day;
}

void FleetDrivingReview::SetServiceBrake(bool on)
{
    serviceBrake.reset();
    if (on && Car) serviceBrake.emplace(*Car, "the review");
}

void FleetDrivingReview::Frame()
{
    // Fingers from before the run must not count as still down after it.
    if (Testing) touches.clear();
    if (Testing || !Car) return;
    if (Service->Running()) {
        // Returning here also keeps a touched pedal from letting go of the brake in the middle of
        // a refill.
        if (Service->Tick(Clock().Delta())) FinishFuel();
        return;
    }
    if (Device::Of(world).phone) ReadTouch();
    constexpr float Wants = 0.1f;    // of a pedal or the wheel
    // Touches are read before this, so a pedal frees the car in the same frame.
    if (Length(Controls->VehicleMove()) > Wants) SetServiceBrake(false);
}

void FleetDrivingReview::LateFrame()
{
    if (!Car) return;
    if (!Service->Running()) SetCamera(false);
    panel.Show();
}

void FleetDrivingReview::Destroyed()
{
    // Undoes SetNight, but only if Begin had hours to remember.
    if (daylight && day) daylight->hours = day;
}

}
