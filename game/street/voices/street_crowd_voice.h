#pragma once

#include "engine/audio/sound.h"
#include "game/street/traffic/city_traffic.h"
#include "game/street/voices/street_voice_bank.h"

namespace KelboGame::Family {
class FamilyDialogueVoice;
}
namespace KelboGame::Vehicles {
class InteriorAudio;
}

namespace KelboGame::Street {

/// The one voice of the street: a line comes from the speaker's head, duller from afar, out of cars and round corners.
class StreetCrowdVoice final : public Engine::Component, public DriverVoices {
public:
    bool TrySpeak(TrafficAgent& agent, StreetVoiceEvent kind) override;
    void Stop();

    int PlayedCount() const { return played; }
    StreetVoiceEvent LastEvent() const { return lastEvent; }

    static constexpr int Order = 130;    // after all that moves a speaker
    void Created() override;
    void Started() override;
    void LateFrame() override;
    void Disabled() override { Stop(); }

private:
    struct Mouth {
        Engine::Ref<Engine::Object> head, root;
        bool enclosed = false;    // in a car
    };
    struct Turn {
        int next = -1, last = -1;    // lines of one profile and kind
    };

    bool Play(int profile, StreetVoiceEvent kind, const Mouth& mouth);
    bool MaySpeak() const;
    bool Obstructed() const;
    void Hear(bool atOnce);

    Engine::Asset<StreetVoiceBank> bank;
    std::vector<Turn> turns;
    Engine::Ref<CityTraffic> traffic;
    Engine::Ref<Family::FamilyDialogueVoice> family;    // goes first
    Engine::Ref<Vehicles::InteriorAudio> environment;
    Engine::Ref<Engine::Audio::Listener> listener;
    Engine::Ref<Engine::Audio::Sound> source;

    Mouth speaker;
    Engine::Ref<TrafficAgent> driver;
    double nextVoice = 0, nextRay = 0;    // game time; unscaled
    bool obstructed = false, paused = false;
    StreetVoiceEvent lastEvent = StreetVoiceEvent::Traffic;
    int played = 0;

public:
    FIELDS(StreetCrowdVoice, PlayedCount, LastEvent)
};

}
