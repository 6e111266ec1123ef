#pragma once

#include "engine/core/component.h"
#include "engine/platform/recogniser.h"
#include "game/family/voice/family_speech_turn.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>

namespace KelboGame::Family {

class VoiceConversation;

/// The microphone of a talk: hears a sentence, hands it over, and listens again after the answer until he switches it
/// off.
class FamilyVoiceInput final : public Engine::Component {
public:
    Engine::Ref<VoiceConversation> talk;

    void Toggle();             // the microphone's button
    void Cancel();             // off
    void SuspendForReply();    // he has tapped a sentence: it goes on after the answer

    bool InputEnabled() const { return inputEnabled; }    // he has switched it on
    bool PermissionPending() const { return permissionPending; }
    bool Listening() const { return listening; }
    bool ReadyForSpeech() const { return readyForSpeech; }
    bool FinishingSentence() const { return listening && (turn.StopRequested || turn.FinalReady); }

    /// Until the game ends: the phone's own recogniser turned out to know no Hindi.
    static inline bool preferDefault = false;

    void Frame() override;
    void Paused(bool inBackground) override;
    void Disabled() override { Cancel(); }

private:
    struct Report {
        int capture = 0;
        std::function<void(FamilyVoiceInput& self)> act;
    };
    struct Reports {    // from the recogniser's threads
        void Add(Report report);
        std::optional<Report> Take();

        std::atomic<int> loudIn = 0;    // the capture in which somebody was loud since this was last looked at

    private:
        std::mutex mutex;
        std::deque<Report> waiting;
    };

    Engine::Platform::Recogniser::Events EventsOf(int number) const;
    std::function<void(std::function<void(FamilyVoiceInput& self)>)> Teller(int number) const;
    void StartListening();
    void StopCapture();
    void ListenOn(double now);
    bool Submit(double now);
    void RequestSentenceEnd(double now);
    void Answered(bool given);

    void ReceiveReady();
    void ReceivePartial(const std::string& text);
    void ReceiveFinal(const std::string& text);
    void ReceiveEnd();
    void ReceiveError(int code);
    void RejectUtterance();
    void NoSpeech();
    void TransientError();
    void Fail(const char* notice);
    double Now() const { return Clock().Unscaled(); }

    bool inputEnabled = false, permissionPending = false, listening = false, readyForSpeech = false;
    int capture = 1;    // reports of earlier ones are dropped
    std::unique_ptr<Engine::Platform::Recogniser> recogniser;
    bool onDevice = false;
    static inline bool loggedMode = false;    // not again for each sentence
    const std::shared_ptr<Reports> reports = std::make_shared<Reports>();
    FamilySpeechTurn turn;
    double deadline = 0, nextListen = 0;
    int missedUtterances = 0, transientErrors = 0;    // in a row

public:
    FIELDS(FamilyVoiceInput, talk, InputEnabled, PermissionPending, Listening, ReadyForSpeech)
};

}
