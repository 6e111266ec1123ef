#pragma once

#include "engine/audio/sound.h"
#include "engine/core/component.h"
#include "engine/core/sequence.h"
#include "game/family/speech/family_speech_track.h"

namespace KelboGame::Family {

class FamilyBrainSession;
class FamilyHindiTts;
class FamilyLife;
class FamilyNpc;

/// Speaks a script with a member by itself and logs how long all took. Only for test devices: the app's id ends in
/// ".perfqa", and "brain-selftest.txt" lies beside the saves. Each line of it is one thing that the player types;
/// "#mic SENTENCE" is played to the microphone instead, and "#loop ONE|TWO" is a whole talk by voice.
class FamilyBrainSelfTest final : public Engine::Component {
public:
    std::string file;    // the script; it is played once

    static void Boot(Engine::World& world);
    void Started() override;

private:
    struct Probe;

    Engine::Sequence Run();
    Engine::Sequence MicProbe(std::string sentence);
    Engine::Sequence VoiceLoop(std::vector<std::string> sentences);
    Engine::Sequence Typed(std::string text);
    Engine::Sequence Synthesise(std::string text, float pitch, float rate);    // into clip and track

    bool FindMember();
    void StandBefore();
    void PlayClip();
    void DropClip();

    Engine::Ref<FamilyLife> life;
    Engine::Ref<FamilyNpc> member;
    Engine::Ref<FamilyHindiTts> tts;
    std::shared_ptr<FamilyBrainSession> session;    // of all typed lines

    Engine::Ref<Engine::Audio::Sound> sound;
    Engine::Asset<Engine::Audio::Clip> clip;    // none: refused or failed
    FamilySpeechTrack track;
    bool answered = false;    // the device has spoken, or won't

public:
    FIELDS(FamilyBrainSelfTest, file)
};

}
