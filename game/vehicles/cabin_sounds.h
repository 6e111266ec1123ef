#pragma once

#include "engine/audio/sound.h"

namespace KelboGame::Vehicles {

class CityVehicle;
class VehicleLights;

/// What a driver hears of the cabin: a door when he gets in or out, and the relay of the indicators.
class CabinSounds final : public Engine::Component {
public:
    static constexpr int Order = 121;    // after all that moves the vehicle
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;

private:
    void Play(const char* clip, float volume);

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<VehicleLights> lights;
    Engine::Ref<Engine::Audio::Sound> sound;    // made by the first one
    bool driven = false, bright = false;

public:
    FIELDS(CabinSounds)
};

}
