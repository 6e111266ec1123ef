#include "game/vehicles/lights/vehicle_lights.h"

#include "engine/data/scene_file.h"
#include "game/base/day_light.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(VehicleLights)

namespace {

constexpr float OnFrom = 0.18f, OffBelow = 0.08f;          // night, for headlights that switch themselves
constexpr double BlinkSeconds = 0.8, HazardSeconds = 8;    // of one blink; after a blow
constexpr double BrakeHolds = 0.5;                         // on in the traffic, where feet tremble on the pedal
constexpr float HardBlow = 0.35f;
constexpr float PulseFades = 2.5f;                 // a second
constexpr float BeamsTo = 65;                      // metres from the viewer
constexpr float BeamsUntil = 0.02f;                // night: then the road's light takes their place
constexpr float White = 0.6f, Coloured = 0.33f;    // shown of a lamp's strength: brighter red glass would look pink
constexpr float Glare = 0.5f;                      // of that strength, around it
constexpr Colour Dark{0, 0, 0, 1};

Colour Brighter(Colour a, Colour b, float strength)
{
    return {std::max(a.r, b.r * strength), std::max(a.g, b.g * strength), std::max(a.b, b.b * strength), 1};
}

}

void VehicleLights::Created()
{
    vehicle = object.Get<CityVehicle>(), glow = object.Get<LampGlow>();
    glow->film = Load<Render::Film>("Lighting/HeadlightLED");
    if (const auto* cabin = object.Below<VehicleCabin>(true)) glow->body = cabin->object;
    viewer = Render::Camera::Main(world);
    lampDamage.resize(lamps.size());
    for (const VehicleLamp& lamp : lamps) {
        glow->spots.push_back({lamp.localContact, lamp.front, {}});
        if (!lamp.front || lamp.indicator) continue;
        headlamps.ahead = std::max(headlamps.ahead, lamp.localContact.z);
        headlamps.aside = std::max(headlamps.aside, std::fabs(lamp.localContact.x));
    }
    FindSurfaces();
    damage = object.Get<VehicleDamage>();
    if (!damage) return;
    damage->Impacted.Add<&VehicleLights::Struck>(*this);
    damage->SurfaceChanged.Add<&VehicleLights::FeelDamage>(*this);
    damage->Repaired.Add<&VehicleLights::Repaired>(*this);
}

void VehicleLights::FeelDamage()
{
    flickers = false, fresh = true;
    for (std::size_t i = 0; i < lamps.size(); i++) {
        const auto gone = [&](const auto& glass) {
            const auto* model = dynamic_cast<const Render::Model*>(glass.Get());
            return model && damage->IsGone(model->part);
        };
        lampDamage[i] = std::ranges::any_of(lamps[i].surfaces, gone) ? 1 : damage->LocalDamage(lamps[i].localContact);
        flickers |= lampDamage[i] > LampRules::Flickers && lampDamage[i] <= LampRules::Dead;
    }
}

void VehicleLights::FindSurfaces()
{
    for (const VehicleLamp& lamp : lamps) {
        std::vector<std::size_t>& own = surfacesOf.emplace_back();
        for (const auto& glass : lamp.surfaces) {
            if (!glass) continue;
            if (lamp.emissionOnlySurface) glass->hidden = true;
            if (lamp.emissionMaterialNames.empty())
                own.push_back(SurfaceOf(*glass, Render::Overrides::Everywhere, lamp.emissionOnlySurface));
            else
                for (int slot = 0; const Render::MaterialRef& material : glass->Materials()) {
                    if (std::ranges::count(lamp.emissionMaterialNames, material->name))
                        own.push_back(SurfaceOf(*glass, slot, lamp.emissionOnlySurface));
                    slot++;
                }
        }
    }
}

std::size_t VehicleLights::SurfaceOf(Render::Drawable& glass, int slot, bool overlay)
{
    const auto same = [&](const Surface& s) { return s.glass.Get() == &glass && s.slot == slot; };
    const auto found = std::ranges::find_if(surfaces, same);
    if (found == surfaces.end()) return surfaces.push_back({glass, slot, overlay}), surfaces.size() - 1;
    return std::size_t(found - surfaces.begin());
}

void VehicleLights::ToggleHeadlights() { Headlights = !Headlights, manualHeadlights = true; }

void VehicleLights::SetSignal(VehicleSignal to) { Signal = Signal == to ? VehicleSignal::Off : to; }

bool VehicleLights::BlinkOn() const { return std::fmod(Clock().Now(), BlinkSeconds) < BlinkSeconds / 2; }

void VehicleLights::UseTrafficSurfaceLights()
{
    trafficSurfaceOnly = fresh = true;
    for (const VehicleLamp& lamp : lamps)
        if (lamp.light) lamp.light->SetEnabled(false);
}

void VehicleLights::Struck(Vec3, float strength)
{
    ImpactPulse = std::max(ImpactPulse, strength);
    if (strength > HardBlow) crashHazardsUntil = Clock().Now() + HazardSeconds;
}

void VehicleLights::Repaired()
{
    crashHazardsUntil = ImpactPulse = 0;
    fresh = true;
}

void VehicleLights::Frame()
{
    const auto& day = DayLight::Instance;
    const float night = day ? day->NightAmount() : Hold01(LocalNightAmount);
    SwitchByNight(night);
    ReadKeys();
    ImpactPulse = Towards(ImpactPulse, 0, PulseFades * Clock().Delta());
    const LampState now = Observe(night);
    if (std::exchange(fresh, false) || flickers || now != state) {
        state = now;
        for (std::size_t i = 0; i < lamps.size(); i++) Light(i);
        Show();
    }
    LightRoad(night);
}

/// In between they stay as they are, or they would go on and off at dusk.
void VehicleLights::SwitchByNight(float night)
{
    if (manualHeadlights && !trafficSurfaceOnly) return;
    if (!trafficSurfaceOnly && !vehicle->HasDriver()) Headlights = false;
    else if (night >= OnFrom) Headlights = true;
    else if (night < OffBelow) Headlights = false;
}

void VehicleLights::ReadKeys()
{
    if (!vehicle->driver || !vehicle->driver->readDevices) return;
    const Input& devices = world.Use<Input>();
    if (devices.Pressed(Key::L)) ToggleHeadlights();
    if (devices.Pressed(Key::Z)) SetSignal(VehicleSignal::Left);
    if (devices.Pressed(Key::X)) SetSignal(VehicleSignal::Right);
    if (devices.Pressed(Key::H)) SetSignal(VehicleSignal::Hazard);
}

LampState VehicleLights::Observe(float night)
{
    LampState now;
    now.headlights = Headlights, now.driver = vehicle->HasDriver(), now.traffic = trafficSurfaceOnly;
    now.braking = vehicle->ServiceBrake() || (now.driver && (vehicle->Braking() || vehicle->Handbraking()));
    if (now.braking) brakedAt = Clock().Now();
    else now.braking = trafficSurfaceOnly && Clock().Now() < brakedAt + BrakeHolds;
    now.reverse = now.driver && vehicle->Reversing();
    now.signal = Signal, now.hazards = Signal == VehicleSignal::Hazard || Clock().Now() < crashHazardsUntil;
    now.blink = (now.hazards || Signal != VehicleSignal::Off) && BlinkOn();
    const bool near = !viewer || Distance(viewer->object.Position(), object.Position()) < BeamsTo;
    now.beams = !trafficSurfaceOnly && night <= BeamsUntil && near;
    return now;
}

void VehicleLights::Light(std::size_t number)
{
    VehicleLamp& lamp = lamps[number];
    lamp.Lit = LampRules::Works(lampDamage[number], Clock().Now(), number) && LampRules::Lit(lamp, state);
    const Colour colour = LampRules::Tint(lamp, state);
    const float strength = LampRules::Strength(lamp, state);
    if (lamp.Lit)
        for (const std::size_t i : surfacesOf[number])
            surfaces[i].wanted = Brighter(surfaces[i].wanted, colour, strength);
    glow->spots[number].colour = colour;
    glow->spots[number].colour.a = lamp.Lit ? Hold01(Glare * strength) : 0;
    if (!lamp.light || trafficSurfaceOnly) return;
    lamp.light->SetEnabled(lamp.Lit && state.beams);
    lamp.light->colour = colour, lamp.light->intensity = LampRules::Intensity(lamp, state);
}

/// What broke off stays away: that is the component's own switch, and this is another one.
void VehicleLights::Show()
{
    for (Surface& surface : surfaces) {
        const Colour wanted = std::exchange(surface.wanted, Dark);
        if (wanted == surface.shown || !surface.glass) continue;
        surface.shown = wanted;
        if (surface.overlay) surface.glass->hidden = wanted == Dark;
        surface.glass->values.Set("_EmissionColor", wanted, surface.slot);
        surface.glass->values.Set("_EmissionShown", wanted.g * 2 > wanted.r ? White : Coloured, surface.slot);
    }
    glow->hidden = fittedLensGlow || std::ranges::none_of(lamps, &VehicleLamp::Lit);
}

void VehicleLights::Disabled()
{
    LeaveRoad();
    for (VehicleLamp& lamp : lamps) {
        lamp.Lit = false;
        if (lamp.light) lamp.light->SetEnabled(false);
    }
    Show();
}

}
