#pragma once

#include "engine/core/component.h"
#include "game/family/speech/family_voice_bank.h"

namespace Engine::Audio {
class Sound;
}

namespace KelboGame::Family {

class FamilyMouthRig;
class FamilyNpc;

/// The one voice of the house: plays a line at its speaker's head and moves his lips. One line at a time.
class FamilyDialogueVoice final : public Engine::Component {
public:
    Engine::Ref<Engine::Audio::Sound> source;    // set in the scene

    // Seconds of what begins to play; 0 when nothing does. Whatever was playing ends in any case.
    float Play(FamilyNpc& actor, const std::string& subtitle);
    float PlayPlayer(Engine::Object& player, Engine::Object* playerHead, const FamilyVoiceBank* bank,
                     const std::string& subtitle);
    float PlaySynth(FamilyNpc* actor, Engine::Asset<Engine::Audio::Clip> clip,
                    FamilySpeechTrack track);    // owns the clip
    void Stop();

    bool Active() const;    // loading, paused or playing
    float RemainingSeconds() const;
    FamilyNpc* Actor() const { return actor.Get(); }
    Engine::Object* Player() const { return player.Get(); }

    void Frame() override;
    void LateFrame() override;
    void Disabled() override { Stop(); }

private:
    bool Usable() const;
    float Begin(const FamilyVoiceLine* line, Engine::Object& speaker);
    void MoveMouth();

    Engine::Ref<FamilyNpc> actor;
    Engine::Ref<Engine::Object> player, head;    // one of both speaks; where it comes from
    bool paused = false, loading = false;
    double loadDeadline = 0;    // real seconds
    Engine::Ref<FamilyMouthRig> mouth;
    FamilySpeechTrack speech;
    int cueCursor = 0;
    std::int64_t lastMouthTick = -1;
    bool releaseClip = false, ownedClip = false;

public:
    FIELDS(FamilyDialogueVoice, source, Active, RemainingSeconds)
};

}

// Looking for one by its type needs what its fields refer to.
#include "engine/audio/sound.h"
