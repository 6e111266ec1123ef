#pragma once

#include "engine/audio/sound.h"
#include "game/family/speech/street_dialogue_history.h"
#include "game/street/people/city_pedestrians.h"
#include "game/street/voices/street_voice_bank.h"

#include <set>

namespace Engine::Render {
class Camera;
}
namespace KelboGame::Character {
class Filming;
}
namespace KelboGame::Family {
class FamilyDialogueVoice;
class FamilyLife;
}
namespace KelboGame::Town {
class CityCommerce;
}
namespace KelboGame::Vehicles {
class InteriorAudio;
}

namespace KelboGame::Street {

/// The one voice of the street: a line comes from the speaker's head, duller from afar, out of cars and round corners.
/// People complain, greet the player's camera, marvel at his vehicle, or just talk.
class StreetCrowdVoice final : public Engine::Component, public DriverVoices, public WalkerVoices {
public:
    bool ambientDialogueEnabled = true;    // set in the scene: what is said without a reason

    bool TrySpeak(TrafficAgent& agent, StreetVoiceEvent kind) override;
    bool TrySpeak(StreetPedestrian& who, StreetVoiceEvent kind) override;
    bool PlayerOnFoot() const override;
    void Stop();

    int PlayedCount() const { return played; }
    StreetVoiceEvent LastEvent() const { return lastEvent; }
    const std::string& LastCaption() const { return lastCaption; }                                  // of what has one
    StreetVoiceBank::Choice PickAmbientLine(int profile, StreetVoiceEvent kind, int last) const;    // in this season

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

    // street_crowd_voice.cpp: one line
    bool Play(int profile, StreetVoiceEvent kind, const Mouth& mouth);
    bool MaySpeak() const;
    void Begin();
    bool StillThere() const;
    StreetVoiceBank::Choice Choose(int profile, StreetVoiceEvent kind);
    bool MayBeHeard(const StreetVoiceBank::VehicleLine& line) const;
    int ProfileOf(const StreetPedestrian& who) const;

    // street_crowd_voice_sound.cpp: how it sounds
    void Hear(bool atOnce);
    bool Covers(const Engine::Physics::Collider& part, const Engine::Object& root) const;
    bool Obstructed() const;
    bool AudibleFrom(Engine::Vec3 eye, Engine::Vec3 mouth, const Engine::Object& root) const;

    // street_crowd_voice_ambient.cpp: who says something by himself
    struct Scan {
        StreetVoiceEvent kind;
        const Engine::Render::Camera* view;    // the phone's while it records
        bool recording;
    };
    void TickAmbientDialogue();
    bool PlayerListens(bool recording) const;
    bool AskPedestrians(const Scan& scan);
    bool AskDrivers(const Scan& scan);
    bool Suits(const Engine::Object& speaker, Engine::Vec3 mouth, float range, const Scan& scan) const;
    void HasSpoken(const Engine::Object& speaker, bool recording);
    struct Marvel {    // that the player does with his vehicle
        StreetVoiceEvent kind;
        Engine::Vec3 centre;
        float height;    // metres up or down from where one still sees it
        double pause;    // seconds before the next one
    };
    std::optional<Marvel> WhatToMarvelAt(const Vehicles::CityVehicle& vehicle) const;
    bool TryVehicleReaction(Engine::Vec3 eye);

    Engine::Asset<StreetVoiceBank> bank;
    std::vector<int> previous;    // line of each profile and kind; -1: none
    Engine::Ref<CityPedestrians> city;
    Engine::Ref<CityTraffic> traffic;
    Engine::Ref<Town::CityCommerce> commerce;
    Engine::Ref<Family::FamilyLife> household;
    Engine::Ref<Family::FamilyDialogueVoice> family;    // goes first
    Engine::Ref<Character::Filming> camera;
    Engine::Ref<Vehicles::InteriorAudio> environment;
    Engine::Ref<Engine::Audio::Listener> listener;
    Engine::Ref<Engine::Audio::Sound> source;
    Engine::Ref<Engine::Object> player;

    Mouth speaker;
    Engine::Ref<StreetPedestrian> walker;    // one of both speaks
    Engine::Ref<TrafficAgent> driver;
    std::string caption;    // of the line that begins
    bool loading = false, releases = false;
    double loadDeadline = 0, nextVoice = 0, nextRay = 0;    // unscaled; game time; unscaled
    bool obstructed = false, paused = false;
    StreetVoiceEvent lastEvent = StreetVoiceEvent::Traffic;
    std::string lastCaption;
    int played = 0;

    Family::StreetDialogueHistory ownHistory;    // where there is no household
    Family::StreetDialogueHistory* heard = &ownHistory;
    std::set<std::uint32_t> greeted;                    // during this recording
    std::unordered_map<std::uint32_t, double> quiet;    // until then they say nothing by themselves
    std::size_t nextPedestrian = 0, nextDriver = 0;
    double nextScan = 0, nextAmbientLine = 0, nextVehicleReaction = 0;
    double reactedPop = -INFINITY;    // when the exhaust cracked that somebody has spoken about
    bool wasRecording = false, driversFirst = false;

public:
    FIELDS(StreetCrowdVoice, ambientDialogueEnabled, PlayedCount, LastEvent, LastCaption)
};

}
