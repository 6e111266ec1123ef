#include "game/family/voice/family_voice_input.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/voice/voice_conversation.h"
#include "game/spoken/family_speech_filter.h"

namespace KelboGame::Family {

using namespace Engine;
using Platform::Recogniser;

COMPONENT(FamilyVoiceInput)

namespace {

constexpr const char* Language = "hi-IN";
constexpr int ReportsAFrame = 8;
constexpr float Loud = 3.5f;    // decibels
constexpr std::size_t ShortestSentence = 2;
constexpr int MostErrors = 7;

// Seconds.
constexpr double NobodySpeaks = 12, LongestSentence = 30;
constexpr double AfterAnswer = 0.6, AfterTap = 0.45, AfterLeave = 0.3;
constexpr double AfterMiss = 0.35, MissAdds = 0.15, LongestMiss = 1.2, AfterError = 0.4, ErrorAdds = 0.25;

constexpr const char* StillOn = "Mic is still on · speak when it pulses";
constexpr const char* Off = "Mic off · tap to speak";
constexpr const char* Waits = "Mic on · waiting for the reply";
constexpr const char* Allow = "Allow microphone access to speak Hindi";
constexpr const char* Declined = "Microphone permission was declined. The question buttons still work.";
constexpr const char* Forbidden = "Microphone permission is off. Allow it in settings to talk.";
constexpr const char* NoRecogniser = "Speech recognition is not available on this phone. Use the question buttons.";
constexpr const char* NoStart = "Offline Hindi speech could not start. Use the question buttons.";
constexpr const char* NoHindi = "Hindi speech is not available on this phone. Use the question buttons.";
constexpr const char* KeepsStopping = "Speech recognition keeps stopping. Tap the mic to try again.";
constexpr const char* NotTaken = "Please try a short question about this activity.";

enum AndroidError { SpeechTimeout = 6, NoMatch = 7, NoPermission = 9, UnknownLanguage = 12, MissingLanguage = 13 };

/// What counts as said: of a long speech, its beginning. A cry for help does in any words, however late it comes.
std::optional<std::string> Accepted(const std::string& text, const VoiceConversation& talk)
{
    const std::string beginning(Text::Cut(text, FamilySpeechFilter::MaximumCharacters));
    auto accepted = FamilySpeechFilter::TryAccept(beginning);
    if ((!accepted || beginning != text) && talk.MustHear(text)) accepted = text;
    return accepted;
}

}

void FamilyVoiceInput::Reports::Add(Report report)
{
    const std::lock_guard lock(mutex);
    waiting.push_back(std::move(report));
}

std::optional<FamilyVoiceInput::Report> FamilyVoiceInput::Reports::Take()
{
    const std::lock_guard lock(mutex);
    if (waiting.empty()) return {};
    Report first = std::move(waiting.front());
    waiting.pop_front();
    return first;
}

void FamilyVoiceInput::Toggle()
{
    if (!talk) return;
    if (inputEnabled) {
        Cancel();
        return talk->ShowVoiceNotice(Off);
    }
    inputEnabled = true;
    missedUtterances = transientErrors = 0;
    nextListen = Now();
    if (!Recogniser::Allowed()) {
        permissionPending = true;
        talk->ShowVoiceNotice(Allow);
        Recogniser::AskLeave(
            [tell = Teller(capture)](bool given) { tell([given](FamilyVoiceInput& self) { self.Answered(given); }); });
    } else if (talk->Answers()) talk->ShowVoiceNotice(Waits);
}

void FamilyVoiceInput::Answered(bool given)
{
    permissionPending = false;
    if (!given) return Fail(Declined);
    nextListen = Now() + AfterLeave;
}

void FamilyVoiceInput::Cancel()
{
    inputEnabled = permissionPending = false;
    StopCapture();
}

void FamilyVoiceInput::SuspendForReply()
{
    StopCapture();
    nextListen = Now() + AfterTap;
}

/// The question for the microphone pauses the game itself.
void FamilyVoiceInput::Paused(bool inBackground)
{
    if (inBackground && !permissionPending) Cancel();
}

void FamilyVoiceInput::Frame()
{
    for (int i = 0; i < ReportsAFrame; i++) {
        const auto report = reports->Take();
        if (!report) break;
        if (report->capture == capture) report->act(*this);
    }
    if (!inputEnabled && !listening) return;
    if (!talk || !talk->IsVoiceConversation()) return Cancel();
    if (permissionPending) return;
    if (talk->VoiceInteractionBlocked()) return Cancel();
    const double now = Now();
    if (talk->Answers()) {
        if (listening) StopCapture();
        nextListen = now + AfterAnswer;
    } else if (listening) ListenOn(now);
    else if (now >= nextListen) StartListening();
}

void FamilyVoiceInput::ListenOn(double now)
{
    const bool ending = turn.StopRequested || turn.FinalReady;
    if (reports->loudIn.exchange(0) == capture && turn.HasSpeech && !ending) turn.LastActivity = now;
    if (turn.CanCommit(now)) {
        transientErrors = 0;
        if (!Submit(now)) talk->ShowVoiceNotice(NotTaken);
    } else if (turn.ShouldRequestStop(now)) RequestSentenceEnd(now);
    else if (turn.FinalTimedOut(now)) {
        if (Text::Length(turn.Candidate) < ShortestSentence || !Submit(now)) NoSpeech();
    } else if (!ending && now > (turn.HasSpeech ? turn.StartedAt + LongestSentence : deadline)) NoSpeech();
}

bool FamilyVoiceInput::Submit(double now)
{
    const std::string sentence = turn.Candidate;
    StopCapture();
    missedUtterances = 0;
    nextListen = now + AfterAnswer;
    return talk->SubmitVoiceText(sentence);
}

void FamilyVoiceInput::StartListening()
{
    StopCapture();
    if (!talk->SetVoiceListening(true)) return;
    listening = true;
    const double now = Now();
    deadline = now + NobodySpeaks;
    turn.Reset(now);
    if (!preferDefault) recogniser = Recogniser::Create(Recogniser::Kind::OnDevice, Language, EventsOf(capture));
    onDevice = bool(recogniser);
    if (!recogniser) recogniser = Recogniser::Create(Recogniser::Kind::Usual, Language, EventsOf(capture));
    if (!recogniser) return Fail(NoRecogniser);
    if (!std::exchange(loggedMode, true) || !onDevice)
        Log::Message(std::string("[FamilyVoice] recognizer: ") + (onDevice ? "on-device" : "phone default"));
    if (!recogniser->Start()) Fail(NoStart);
}

void FamilyVoiceInput::StopCapture()
{
    capture++;
    listening = readyForSpeech = false;
    turn.Reset(Now());
    recogniser.reset();
    if (talk && talk->VoiceListening()) talk->SetVoiceListening(false);
}

void FamilyVoiceInput::RequestSentenceEnd(double now)
{
    readyForSpeech = false;
    turn.End(now);
    recogniser->Finish();
}

std::function<void(std::function<void(FamilyVoiceInput& self)>)> FamilyVoiceInput::Teller(int number) const
{
    return [to = reports, number](auto act) { to->Add({number, std::move(act)}); };
}

Recogniser::Events FamilyVoiceInput::EventsOf(int number) const
{
    using Self = FamilyVoiceInput;
    const auto tell = Teller(number);
    return {.ready = [tell] { tell([](Self& self) { self.ReceiveReady(); }); },
            .began = [tell] { tell([](Self& self) { self.turn.Activity(self.Now()); }); },
            .ended = [tell] { tell([](Self& self) { self.ReceiveEnd(); }); },
            .heard =
                [to = reports, number](float decibels) {
                    if (decibels > Loud) to->loudIn = number;
                },
            .growing = [tell](const std::string& text) { tell([text](Self& self) { self.ReceivePartial(text); }); },
            .complete = [tell](const std::string& text) { tell([text](Self& self) { self.ReceiveFinal(text); }); },
            .failed = [tell](int error) { tell([error](Self& self) { self.ReceiveError(error); }); }};
}

void FamilyVoiceInput::ReceiveReady()
{
    if (turn.StopRequested || turn.FinalReady) return;
    readyForSpeech = true;
    Log::Message("[FamilyVoice] listening");
}

void FamilyVoiceInput::ReceiveEnd()
{
    if (turn.FinalReady) return;
    readyForSpeech = false;
    turn.End(Now());
}

void FamilyVoiceInput::ReceivePartial(const std::string& text)
{
    if (FamilySpeechFilter::EmptyOrFiller(text)) return;
    const auto accepted = Accepted(text, *talk);
    if (!accepted) return RejectUtterance();
    if (turn.FinalReady) return;
    turn.Partial(*accepted, Now());
    talk->ShowVoiceTranscript(*accepted);
}

void FamilyVoiceInput::ReceiveFinal(const std::string& text)
{
    const bool mutters = FamilySpeechFilter::EmptyOrFiller(text);
    if (mutters && (Text::Blank(text) || !talk->MustHear(text))) return NoSpeech();
    const auto accepted = Accepted(text, *talk);
    if (!accepted) return RejectUtterance();
    readyForSpeech = false;
    turn.Final(*accepted, Now());
    talk->ShowVoiceTranscript(*accepted);
    Log::Development("[FamilyVoice] heard: " + *accepted);
}

void FamilyVoiceInput::ReceiveError(int code)
{
    Log::Message("[FamilyVoice] error " + std::to_string(code));
    switch (code) {
    case SpeechTimeout:
    case NoMatch: return NoSpeech();
    case NoPermission: return Fail(Forbidden);
    case UnknownLanguage:
    case MissingLanguage:
        if (!onDevice || preferDefault) return Fail(NoHindi);
        preferDefault = true;
        Log::Message("[FamilyVoice] on-device Hindi missing -> phone default recognizer");
        return TransientError();
    default: return TransientError();
    }
}

void FamilyVoiceInput::RejectUtterance()
{
    StopCapture();
    nextListen = Now() + AfterAnswer;
    talk->RejectVoiceInput();
}

void FamilyVoiceInput::NoSpeech()
{
    const bool draft = !turn.Candidate.empty();
    StopCapture();
    missedUtterances++;
    nextListen = Now() + std::min(LongestMiss, AfterMiss + MissAdds * missedUtterances);
    if (draft) talk->ClearVoiceDraft();
    talk->ShowVoiceNotice(StillOn);
}

void FamilyVoiceInput::TransientError()
{
    if (++transientErrors >= MostErrors) return Fail(KeepsStopping);
    const std::string heard = turn.Candidate;    // still counts
    StopCapture();
    nextListen = Now() + AfterError + ErrorAdds * transientErrors;
    if (!heard.empty() && talk->SubmitVoiceText(heard)) transientErrors = 0;
    else talk->ShowVoiceNotice(StillOn);
}

void FamilyVoiceInput::Fail(const char* notice)
{
    Log::Message(std::string("[FamilyVoice] off: ") + notice);
    Cancel();
    talk->ShowVoiceNotice(notice);
}

}
