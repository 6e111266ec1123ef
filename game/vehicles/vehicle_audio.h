#pragma once

#include "game/vehicles/atv_engine_audio.h"

#include <optional>

namespace KelboGame::Vehicles {

class InteriorAudio;

/// What one hears of a vehicle: its engine, how it starts, and its tyres. All of it follows from the vehicle's own record.
class VehicleAudio final : public Engine::Component {
public:
    void Stop();    // the next drive begins with the ignition

    static constexpr int Order = 120;    // after all that moves it
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Disabled() override { Stop(); }

    // what one hears now
    float EnginePitch() const;    // as if all of it were one recording: 1 is that of the lowest
    bool EngineRuns() const;
    bool Ignites() const { return start && start->Playing(); }

private:
    using Sound = Engine::Audio::Sound;

    void MakeSounds();
    bool HeldBack();             // by the game's own pause
    void Place(bool traffic);    // near the ear for who drives
    void Ignite();
    void MixEngine(float outside);
    void MixLoop(float engineSpeed, float gain);
    void MixLayers(float gain);
    void MixSkid(float outside);
    std::vector<Engine::Ref<Sound>> All() const;

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<InteriorAudio> environment;    // none: one hears everything
    Engine::Ref<Sound> engine, skid, start;    // made by the first drive
    std::vector<Engine::Ref<Sound>> layers;    // one for each of the record's
    std::optional<AtvEngineAudio> atv;

    bool wasDriving = false, paused = false, placed = false, placedForTraffic = false;
    double lastMix = 0, nextRemoteMix = 0;    // unscaled time; 0: nothing was mixed yet
    float step = 0;                           // seconds since the last mix

public:
    FIELDS(VehicleAudio)
};

}
