#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "game/family/speech/family_dialogue.h"
#include "game/spoken/family_brain_session.h"
#include "game/spoken/family_context_dialogue.h"

namespace KelboGame::Family {

class FamilyLife;
class FamilyNpc;

/// A talk in the player's own words: he speaks or taps what he could say, the member understands, answers aloud, and does
/// what he asks. Stands beside the household; without the release switch nobody can begin one.
class VoiceConversation final : public Engine::Component {
public:
    Engine::Ref<FamilyLife> life;

    static VoiceConversation* Of(FamilyLife& life);    // the only one, made by the first call

    // Who could be spoken to.
    bool VoiceInteractionBlocked() const;
    static bool HasVoice(const FamilyNpc& member);
    FamilyNpc* NearbyVoiceActor() const;

    // The talk. Whatever is refused changes nothing.
    bool BeginVoiceConversation(FamilyNpc& member);
    bool SetVoiceListening(bool on);
    bool MustHear(const std::string& text) const;         // in any words: he needs help. They are never shown
    void ShowVoiceTranscript(const std::string& text);    // as it is heard
    bool SubmitVoiceText(const std::string& text);        // a whole sentence
    void RejectVoiceInput();
    void ClearVoiceDraft();
    void ShowVoiceNotice(const std::string& text);
    std::vector<FamilyVariant> VoiceSuggestions();    // what he could say; none from members without a brain

    // What the screen shows.
    bool IsVoiceConversation() const;
    FamilyNpc* Partner() const { return partner.Get(); }
    bool VoiceListening() const { return listening; }
    const std::string& VoiceTranscript() const { return transcript; }
    const std::string& VoiceResponse() const { return response; }
    const std::string& VoiceNotice() const { return notice; }
    bool VoiceResponseHasAudio() const { return responseHasAudio; }
    bool VoiceInputRejected() const { return rejected; }
    bool BrainThinking() const { return brainBusy; }
    bool Answers() const;    // the member speaks, or is about to
    const FamilyBrainReply& LastBrainReply() const { return lastReply; }

    static constexpr bool OnePerObject = true;
    void Frame() override;
    void Disabled() override { Clear(); }

private:
    bool VoiceActorNear(const FamilyNpc& member) const;
    FamilyBrainContext ContextOf(const FamilyNpc& member) const;
    FamilyBrainSession& Session(FamilyNpc& member);
    bool Submit(const std::string& text);
    bool SubmitBrainText(const std::string& text);
    bool AnswerFromContext(const std::string& text);
    void VoiceBrainReply(FamilyBrainReply reply);
    void Stay(double seconds);
    void CloseAfterCommand();
    void Clear();
    void Tell();

    Engine::Ref<FamilyNpc> partner;
    bool listening = false, responseHasAudio = false, rejected = false, brainBusy = false;
    std::string transcript, response, notice;
    double until = 0;                  // seconds that don't stop in a pause
    bool closeAfterCommand = false;    // the member has promised something and wants to go
    double commandReplyAt = 0;
    int turn = 0;    // answers that come late belong to another one

    FamilySpokenSituation situation;
    FamilyContextHistory history;
    std::unique_ptr<FamilyBrainSession> session;
    Engine::Ref<FamilyNpc> sessionOf;
    FamilyBrainReply lastReply;

public:
    FIELDS(VoiceConversation, life, IsVoiceConversation, VoiceListening, VoiceTranscript, VoiceResponse, VoiceNotice,
           VoiceResponseHasAudio, BrainThinking)
};

}
