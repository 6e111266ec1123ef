#pragma once

#include "engine/audio/sound.h"

#include <array>

namespace KelboGame::Vehicles {

class CityVehicle;

/// The quad's engine: between idling and pulling by how hard it works.
class AtvEngineAudio {
public:
    AtvEngineAudio(Engine::Audio::Sound& idle, Engine::Audio::Sound& pull, Engine::Audio::Sound& ignition);

    bool Unavailable() const { return unavailable; }    // a clip can't be read: it needs another voice
    void Enter() { ignitionPending = true; }
    void Mix(const CityVehicle& vehicle, float engineSpeed, float step, float outside);    // 0 to 1; seconds; a gain
    void Stop();
    Engine::Ref<Engine::Audio::Sound> Second() const { return pull; }    // which other vehicles lack

private:
    enum { Idle, Pull, Start };
    bool Prepare();

    std::array<Engine::Asset<Engine::Audio::Clip>, 3> clips;
    Engine::Ref<Engine::Audio::Sound> idle, pull, ignition;
    float blend = 0;
    bool ignitionPending = false, unavailable = false;
};

}
