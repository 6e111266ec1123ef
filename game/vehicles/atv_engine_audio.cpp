#include "game/vehicles/atv_engine_audio.h"

#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Towards;
using Engine::Audio::Clip;
using Engine::Audio::Sound;

namespace {

constexpr const char* Names[] = {"idle", "pull", "start"};

}

AtvEngineAudio::AtvEngineAudio(Sound& idle, Sound& pull, Sound& ignition) : idle(idle), pull(pull), ignition(ignition)
{
    idle.loop = pull.loop = true;
    idle.volume = pull.volume = 0;
}

/// True when all three can be heard.
bool AtvEngineAudio::Prepare()
{
    if (clips[Start]) return true;
    for (std::size_t i = 0; i < clips.size(); i++) {
        const auto clip = Engine::Load<Clip>(std::string("sounds/atv/") + Names[i]);
        if (clip && clip->Now() == Clip::State::Unloaded) clip->Load();
        if (!clip || clip->Now() == Clip::State::Failed) {
            unavailable = true;
            Engine::Log::Warning(std::string("[ATV audio] Could not decode ") + Names[i]);
            return false;
        }
        if (clip->Now() != Clip::State::Loaded) return false;
        clips[i] = clip;
    }
    idle->clip = clips[Idle], pull->clip = clips[Pull];
    return true;
}

void AtvEngineAudio::Mix(const CityVehicle& vehicle, float engineSpeed, float step, float outside)
{
    if (!Prepare()) return;
    const float throttle = vehicle.Braking() ? 0 : std::fabs(vehicle.DriveInput().y);
    const float speed = Hold01(vehicle.SpeedKph() / vehicle.profile->topSpeedKph);
    const float load = Hold01(0.78f * engineSpeed + 0.22f * speed + 0.2f * throttle * (1 - engineSpeed));
    blend = Towards(blend, Engine::Smooth((load - 0.05f) / 0.69f), 3 * step);
    idle->pitch = Towards(idle->pitch, 0.96f + 0.9f * load, 2.8f * step);
    pull->pitch = Towards(pull->pitch, 0.6f + 0.74f * load, 2.8f * step);

    const float level = (0.28f + 0.19f * throttle + 0.05f * speed) * outside;
    idle->volume = Towards(idle->volume, level * std::sqrt(1 - blend), 2 * step);
    pull->volume = Towards(pull->volume, (0.53f + 0.47f * throttle) * level * std::sqrt(blend), 2 * step);
    if (std::exchange(ignitionPending, false)) ignition->PlayOnce(clips[Start], 0.58f);
    if (!idle->Playing()) idle->Play();
    if (blend > 0.005f && !pull->Playing()) pull->Play();
    else if (blend <= 0.005f && pull->volume <= 0.001f && pull->Playing()) pull->Stop();
}

void AtvEngineAudio::Stop()
{
    ignitionPending = false;
    blend = 0;
    pull->Stop(), pull->volume = 0;
}

}
