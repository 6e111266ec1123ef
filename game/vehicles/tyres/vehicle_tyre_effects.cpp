#include "game/vehicles/tyres/vehicle_tyre_effects.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "game/base/mobile_device_quality.h"
#include "game/base/mobile_preferences.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(VehicleTyreEffects)

namespace {

constexpr const char* Template = "VehicleTyreEffects139";
constexpr double BetweenSamples = 1 / 30., Gap = 0.12;    // seconds; after the latter everything begins anew
constexpr double LongestSample = 0.08;
constexpr int WeakSegments = 768, WeakParticles = 96;
constexpr int EnoughMemoryMb = 4000;
constexpr float MarksASecond = 128;    // that the ring holds as long as they last

/// What a world has of them.
struct Run final : System {
    Ref<VehicleTyreEffects> effects;
    bool unavailable = false;
};

}

void VehicleTyreEffects::Created()
{
    const bool tier = MobilePreferences::EffectiveGraphics() > 0;
    const bool phone = Platform::Device::Of(world).phone;
    capable = tier && (phone || MobileDeviceQuality::MemoryMb() >= EnoughMemoryMb);
    if (!capable)
        segmentLimit = std::min(segmentLimit, WeakSegments), particleLimit = std::min(particleLimit, WeakParticles);
    markLifetime = std::min(markLifetime, float(segmentLimit) / MarksASecond);
    marks.Begin(object, skidMaterial, segmentLimit);
    if (particles) particles->most = particleLimit, particles->Play();
    mud = object.Get<WheelMud>();
}

VehicleTyreEffects* VehicleTyreEffects::Serving(CityVehicle& vehicle)
{
    World& world = vehicle.world;
    if (!vehicle.driver || vehicle.recoveryHeld || world.clock.scale <= 0) return nullptr;
    Run& run = world.Use<Run>();
    if (run.effects || run.unavailable) return run.effects.Get();
    if (world.scenes.CanOpen(Template))
        run.effects = world.Copy(world.scenes.Template(Template)).Get<VehicleTyreEffects>();
    run.unavailable = !run.effects;
    if (run.unavailable) Log::Warning("The template of tyre effects is missing; one can drive all the same.");
    return run.effects.Get();
}

void VehicleTyreEffects::Submit(CityVehicle& car, float seconds)
{
    if (car.bike || car.ServiceBrake()) return;
    VehicleTyreEffects* effects = Serving(car);
    if (!effects || (seconds = effects->Begin(car, seconds)) <= 0) return;
    const int wheels = int(std::min(car.wheels.size(), effects->contacts.size()));
    for (int i = 0; i < wheels; i++) effects->SampleWheel(car, i, seconds);
}

void VehicleTyreEffects::SubmitBike(CityVehicle& bike, const BikeTyre& front, const BikeTyre& rear, float sidewaysSlip,
                                    bool burnout, float seconds)
{
    VehicleTyreEffects* effects = Serving(bike);
    if (!effects || (seconds = effects->Begin(bike, seconds)) <= 0) return;
    effects->SampleTyre(bike, 0, front, {.sidewaysSlip = sidewaysSlip}, seconds);
    effects->SampleTyre(bike, 1, rear, {.sidewaysSlip = sidewaysSlip, .burnout = burnout}, seconds);
}

float VehicleTyreEffects::Begin(CityVehicle& from, float seconds)
{
    const double now = Clock().Now();
    if (vehicle.Get() != &from || now - submittedAt > Gap) {
        for (int i = 0; i < int(contacts.size()); i++) Leave(i);
        vehicle = from, nextSample = 0;
    }
    submittedAt = now;
    if (now < nextSample) return 0;
    if (nextSample > 0) seconds = float(std::min(now - nextSample + BetweenSamples, LongestSample));
    nextSample = now + BetweenSamples;
    roadSlip = 0, mudWheels = 0;
    return seconds;
}

float VehicleTyreEffects::CurrentRoadSlip(const CityVehicle& vehicle)
{
    const Run* run = vehicle.world.Made<Run>();
    return run && run->effects && run->effects->vehicle.Get() == &vehicle ? run->effects->roadSlip : 0;
}

int VehicleTyreEffects::ParticleCount() const
{
    return (particles ? particles->Count() : 0) + (mud ? mud->Flying() : 0);
}

int VehicleTyreEffects::Room() const { return std::max(particleLimit - ParticleCount(), 0); }

void VehicleTyreEffects::LateFrame()
{
    if (Clock().Now() - submittedAt > Gap) roadSlip = 0;
    marks.Show();
}

void VehicleTyreEffects::Disabled()
{
    marks.Hide();
    for (int i = 0; i < int(contacts.size()); i++) Leave(i);
    submittedAt = -100;
}

}
