#include "game/vehicles/vehicle_audio.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/interior_audio.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"

namespace KelboGame::Vehicles {

using Engine::Hold;
using Engine::Hold01;
using Engine::Towards;

COMPONENT(VehicleAudio)

namespace {

constexpr double BetweenRemoteMixes = 0.05;    // seconds
constexpr float LongestStep = 0.1f;            // seconds
constexpr float Remote = 0.55f;                // of the volume that a driver hears
constexpr float Near = 6, Far = 90;            // metres
constexpr int Driven = 8, Passing = 150;       // priorities: the player's own comes first
constexpr float Silent = 0.003f;               // a volume

}

void VehicleAudio::Created()
{
    vehicle = object.Get<CityVehicle>();
    environment = world.First<InteriorAudio>();
}

void VehicleAudio::MakeSounds()
{
    if (engine) return;
    const auto add = [this](bool loop) {
        auto& sound = world.Create("Sound", &object).Add<Sound>();
        sound.loop = loop, sound.volume = loop ? 0 : 1;
        sound.min = Near, sound.max = Far;
        return Engine::Ref(sound);
    };
    engine = add(true), skid = add(true), start = add(false);
    if (vehicle->profile->vehicleId == "tavren-atv") atv.emplace(*engine, *add(true), *start);
    for (const EngineSoundLayer& layer : vehicle->profile->engineLayers) {
        layers.push_back(add(true));
        layers.back()->clip = layer.clip;
    }
}

std::vector<Engine::Ref<Engine::Audio::Sound>> VehicleAudio::All() const
{
    std::vector<Engine::Ref<Sound>> all = layers;
    for (const auto& sound : {engine, skid, start}) all.push_back(sound);
    if (atv) all.push_back(atv->Second());
    return all;
}

void VehicleAudio::Frame()
{
    if (!vehicle || !vehicle->HasDriver() || vehicle->recoveryHeld || vehicle->FuelEmpty() || !vehicle->profile)
        return Stop();
    MakeSounds();
    if (HeldBack()) return;
    const double now = Clock().Unscaled();
    const bool traffic = vehicle->TrafficControlled();
    if (traffic && wasDriving && now < nextRemoteMix) return;
    step = lastMix > 0 ? std::min(float(now - lastMix), LongestStep) : Clock().UnscaledDelta();
    nextRemoteMix = now + BetweenRemoteMixes, lastMix = now;

    Place(traffic);
    const float outside = traffic && environment ? environment->ExteriorGain() : 1;
    start->volume = outside;
    if (!std::exchange(wasDriving, true)) Ignite();
    MixEngine(outside);
    MixSkid(outside);
    for (const auto& sound : All()) {
        sound->muffled = false;
        if (traffic && environment) environment->Filter(*sound);
    }
}

bool VehicleAudio::HeldBack()
{
    const bool stands = Clock().scale <= 0;
    if (std::exchange(paused, stands) != stands)
        for (const auto& sound : All()) stands ? sound->Pause() : sound->Resume();
    return stands;
}

void VehicleAudio::Place(bool traffic)
{
    if (std::exchange(placed, true) && std::exchange(placedForTraffic, traffic) == traffic) return;
    placedForTraffic = traffic;
    for (const auto& sound : All()) {
        sound->placed = traffic ? 1 : sound == skid ? 0.25f : 0.2f;
        sound->doppler = traffic && sound != skid ? 0.45f : 0;
        sound->priority = traffic ? Passing : Driven;
    }
}

void VehicleAudio::Ignite()
{
    if (atv && !atv->Unavailable()) return atv->Enter();
    const VehicleProfile& profile = *vehicle->profile;
    if (profile.ignition && (!profile.electric || profile.electricReadyTone)) start->PlayOnce(profile.ignition, 0.5f);
}

void VehicleAudio::MixEngine(float outside)
{
    const VehicleProfile& profile = *vehicle->profile;
    const float speed = Engine::InverseLerp(profile.idleRpm, profile.redlineRpm, vehicle->EngineRpm());
    if (atv && !atv->Unavailable()) return atv->Mix(*vehicle, speed, step, outside);
    const float gain = outside * (vehicle->TrafficControlled() ? Remote : 1);
    layers.empty() ? MixLoop(speed, gain) : MixLayers(gain);
}

void VehicleAudio::MixLoop(float engineSpeed, float gain)
{
    const VehicleProfile& profile = *vehicle->profile;
    const float throttle = std::fabs(vehicle->DriveInput().y);
    const float pitch = profile.electric ? 0.75f + 1.05f * engineSpeed : 0.85f + 1.25f * engineSpeed;
    const float volume = profile.electric ? 0.12f + 0.28f * std::max(throttle, Hold01(vehicle->SpeedKph() / 45))
                                          : 0.24f + 0.32f * throttle;
    engine->pitch = Towards(engine->pitch, pitch * profile.enginePitch, 2.5f * step);
    engine->volume = Towards(engine->volume, volume * gain, 1.5f * step);
    engine->clip = profile.engineLoop;
    if (engine->clip && !engine->Playing()) engine->Play();
}

/// Neighbouring recordings fade into each other, with the same power at any speed between them.
void VehicleAudio::MixLayers(float gain)
{
    const VehicleProfile& profile = *vehicle->profile;
    const auto place = [](float rpm) { return std::log(std::max(rpm, 100.f)); };
    const auto at = [&](std::size_t layer) { return place(profile.engineLayers[layer].rpm); };
    const float now = place(vehicle->EngineRpm()), throttle = std::fabs(vehicle->DriveInput().y);
    for (std::size_t i = 0; i < layers.size(); i++) {
        Sound& sound = *layers[i];
        const float own = at(i);
        const bool below = now <= own, last = below ? i == 0 : i + 1 == layers.size();
        const float next = last ? own : at(below ? i - 1 : i + 1);
        const float weight = last ? 1 : Engine::InverseLerp(next, own, now);
        const float level = (0.26f + 0.34f * throttle) * gain * std::sin(weight * float(M_PI) / 2);
        sound.pitch = Hold(std::exp(now - own), 0.5f, 2.4f) * profile.enginePitch;
        sound.volume = Towards(sound.volume, level, 3 * step);
        if (sound.volume <= Silent) {
            if (sound.Playing()) sound.Stop();
        } else if (!sound.Playing()) {
            sound.Play();
            sound.SetAt(std::int64_t(Engine::Dice.Between(0.f, 1.f) * float(sound.clip->Samples() - 1)));
        }
    }
}

void VehicleAudio::MixSkid(float outside)
{
    constexpr float Loudest = 0.45f, SpotTurn = 0.3f;
    const VehicleProfile& profile = *vehicle->profile;
    const float fast = vehicle->GroundedWheels() ? Hold01((vehicle->SpeedKph() - 30) / 78) : 0;
    const bool leavesMarks = vehicle->driver && !vehicle->bike;
    const float slip = leavesMarks ? VehicleTyreEffects::CurrentRoadSlip(*vehicle)
                                   : Hold01((vehicle->TyreSlip() - 0.55f) / 0.8f) * fast;
    const float level = vehicle->SpotTurning() ? std::max(slip * Loudest, SpotTurn) : slip * Loudest;
    const float heavy = std::sqrt(Hold(profile.massKg / 1800, 0.65f, 1.5f));
    skid->pitch = vehicle->SpotTurning() ? 0.82f : (0.94f + 0.18f * Hold01(level / Loudest)) / heavy;
    skid->volume = Towards(skid->volume, outside * level, 1.8f * step * Clock().scale);
    if (skid->volume <= 0.01f) {
        if (skid->Playing()) skid->Stop();
    } else if (!skid->Playing() && profile.tyreSkid) {
        skid->clip = profile.tyreSkid;
        skid->Play();
    }
}

void VehicleAudio::Stop()
{
    if (!wasDriving && !paused) return;
    for (const auto& sound : All()) {
        if (!sound) continue;
        sound->Stop();
        if (sound != start) sound->volume = 0;
    }
    if (atv) atv->Stop();
    wasDriving = paused = false;
    lastMix = nextRemoteMix = 0;
}

bool VehicleAudio::EngineRuns() const
{
    const auto plays = [](const auto& sound) { return sound->Playing(); };
    return layers.empty() ? engine && engine->Playing() : std::ranges::any_of(layers, plays);
}

float VehicleAudio::EnginePitch() const
{
    if (layers.empty()) return engine ? engine->pitch : 1;
    const auto loudest = std::ranges::max_element(layers, {}, [](const auto& layer) { return layer->volume; });
    const auto& recorded = vehicle->profile->engineLayers;
    return (*loudest)->pitch * recorded[std::size_t(loudest - layers.begin())].rpm / recorded[0].rpm;
}

}
