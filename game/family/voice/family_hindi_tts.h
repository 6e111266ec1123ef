#pragma once

#include "engine/audio/clip.h"
#include "engine/core/component.h"
#include "engine/platform/speaker.h"
#include "game/family/speech/family_speech_track.h"

#include <map>
#include <mutex>

namespace KelboGame::Family {

/// Gets what was asked for, once; no clip when it failed. The clip is the receiver's.
using SpeechDone = std::function<void(Engine::Asset<Engine::Audio::Clip> clip, FamilySpeechTrack track)>;

/// Speaks Devanagari texts with the device's voice. One for the whole game.
class FamilyHindiTts final : public Engine::Component {
public:
    static FamilyHindiTts& Ensure(Engine::World& world);    // it takes a moment until it is ready: ask early

    bool Ready() const { return ready; }
    const std::string& Status() const { return status; }                                // for developers
    bool Request(const std::string& text, float pitch, float rate, SpeechDone done);    // false: not now

    struct Sound {
        std::vector<float> samples;    // of the first channel
        int rate = 0;
    };
    static std::optional<Sound> Wav(std::string_view file);    // none: not usable

    void Created() override;
    void Frame() override;
    void Destroyed() override { speaker.reset(); }

private:
    struct Job {
        std::string text;
        double since = 0;
        SpeechDone done;
    };
    struct Reports {    // from the speaker's threads
        std::mutex mutex;
        std::vector<std::string> written;
        std::optional<bool> able;
    };

    void Begin(bool able);
    void Finish(const std::string& file);
    void TimeoutJobs();

    std::unique_ptr<Engine::Platform::Speaker> speaker;
    const std::shared_ptr<Reports> reports = std::make_shared<Reports>();
    std::string files;                  // how their paths begin
    std::map<std::string, Job> jobs;    // by their files
    int serial = 0;
    bool ready = false;
    std::string status = "starting";

public:
    FIELDS(FamilyHindiTts, Ready, Status)
};

}
