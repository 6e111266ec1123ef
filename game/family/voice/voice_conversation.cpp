#include "game/family/voice/voice_conversation.h"

#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/maths/ground.h"
#include "game/character/filming.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_commands.h"
#include "game/family/voice/family_hindi_tts.h"
#include "game/family/voice/synthesis.h"
#include "game/spoken/family_brain_cloud.h"
#include "game/spoken/family_speech_filter.h"
#include "game/spoken/utterance.h"

namespace KelboGame::Family {

using namespace Engine;
using Character::Busy;

COMPONENT(VoiceConversation)

namespace {

constexpr double Patience = 45, ListensOn = 30, AfterReply = 2;    // seconds
constexpr double GoesAfter = 2.2, GoesSpeaking = 0.5;              // seconds after a promise
constexpr float Reach = 3.2f, SameFloor = 0.85f;                   // metres

constexpr const char* Tap = "Tap the mic and speak Hindi";
constexpr const char* Listens = "Listening… speak Hindi";
constexpr const char* Friendly = "Please keep it friendly · try another sentence";
constexpr const char* Silent = "Audio is unavailable. You can read the reply.";

}

VoiceConversation* VoiceConversation::Of(FamilyLife& life)
{
    auto& talk = life.object.Add<VoiceConversation>();
    talk.life = life;
    return &talk;
}

bool VoiceConversation::VoiceInteractionBlocked() const
{
    const auto& moment = Character::Moment::Of(world);
    if (!life || !life->Live() || !life->Ready() || !life->player || !life->player->object.InPlay()) return true;
    const bool films = life->Camera() && life->Camera()->Recording();    // who films may talk, phone in hand
    return moment.Is(Busy::Loading | Busy::Stopped | Busy::Laptop | Busy::PetTalk | Busy::Activity |
                     Character::AnyErrand) ||
           (moment.Is(Busy::Phone) && !films);
}

bool VoiceConversation::HasVoice(const FamilyNpc& member)
{
    if (!member.profile) return false;
    const auto& brain = member.brain;
    const auto& dialogue = member.profile->voiceDialogue;
    return (brain && brain->HasPayload()) ||
           (dialogue && dialogue->ready && dialogue->actorId == member.profile->actorId);
}

bool VoiceConversation::VoiceActorNear(const FamilyNpc& member) const
{
    const Vec3 him = life->player->object.Position(), there = member.object.Position();
    return member.Live() && !member.Riding() && !member.WaitingForService() && !member.IsPrivate() &&
           HeightBetween(him, there) <= SameFloor && Distance(him, there) <= Reach &&
           member.VisibleFrom(life->PlayerEyes());
}

FamilyNpc* VoiceConversation::NearbyVoiceActor() const
{
    if (VoiceInteractionBlocked()) return nullptr;
    const auto near = std::ranges::find_if(
        life->actors, [this](const auto& actor) { return actor && HasVoice(*actor) && VoiceActorNear(*actor); });
    return near == life->actors.end() ? nullptr : near->Get();
}

bool VoiceConversation::BeginVoiceConversation(FamilyNpc& member)
{
    if (!FamilyReleaseFeatures::VoiceInputEnabled || VoiceInteractionBlocked() || !VoiceActorNear(member) ||
        !HasVoice(member))
        return false;
    if (partner == &member) {
        Stay(Patience);
        return true;
    }
    const bool free = member.CanAddressPlayer() || Actions::FamilyTaskQueue::Of(member).CanTakeVoiceCommand();
    if (!free && !life->IsConversing(member)) return false;
    if (!life->BeginOpenConversation(member)) return false;
    Clear();
    partner = member;
    situation = FamilySpokenSituation::Capture(member, life->Camera() && life->Camera()->Recording());
    notice = Tap;
    Stay(Patience);
    if (const auto& brain = member.brain) {
        FamilyHindiTts::Ensure(world);
        brain->Prepare();
    }
    Tell();
    return true;
}

bool VoiceConversation::IsVoiceConversation() const { return partner && life->IsConversing(*partner); }

bool VoiceConversation::Answers() const { return partner && (brainBusy || life->IsSpeaking(*partner)); }

void VoiceConversation::Stay(double seconds) { until = Clock().Unscaled() + seconds; }

void VoiceConversation::Tell() { life->ConversationChanged(); }

/// Silence never keeps a talk open: only words and taps do.
bool VoiceConversation::SetVoiceListening(bool on)
{
    if (!partner || VoiceInteractionBlocked() || (on && (life->IsSpeaking(*partner) || brainBusy))) return false;
    listening = on;
    if (on) transcript.clear();               // his last sentence was answered
    if (on && !rejected) notice = Listens;    // he shall have time to read why he isn't answered
    Tell();
    return true;
}

bool VoiceConversation::MustHear(const std::string& text) const
{
    return session ? session->MustHear(text) : FamilyBrainSession::CriesForHelp(text);
}

void VoiceConversation::ShowVoiceTranscript(const std::string& text)
{
    if (!partner || !listening) return;
    const auto accepted = FamilySpeechFilter::TryAccept(text);
    if (!accepted && MustHear(text)) return;
    if (!accepted) return RejectVoiceInput();
    rejected = false;
    transcript = *accepted;
    Stay(Patience);
    Tell();
}

void VoiceConversation::RejectVoiceInput()
{
    if (!partner) return;
    transcript.clear();
    listening = false;
    rejected = true;
    notice = Friendly;
    Stay(Patience);    // he does speak
    Tell();
}

void VoiceConversation::ClearVoiceDraft()
{
    if (!partner) return;
    transcript.clear();
    Tell();
}

void VoiceConversation::ShowVoiceNotice(const std::string& text)
{
    if (!partner) return;
    listening = rejected = false;    // what came of an earlier sentence no longer counts
    notice = text;
    Tell();
}

bool VoiceConversation::SubmitVoiceText(const std::string& text)
{
    if (!partner || VoiceInteractionBlocked() || !VoiceActorNear(*partner) || life->IsSpeaking(*partner) || brainBusy ||
        Text::Blank(text))
        return false;
    const auto accepted = FamilySpeechFilter::TryAccept(text);
    if (!accepted && !MustHear(text)) {
        RejectVoiceInput();
        return false;
    }
    rejected = listening = false;
    transcript = accepted.value_or("");
    Stay(Patience);
    return Submit(accepted.value_or(text));
}

bool VoiceConversation::Submit(const std::string& text)
{
    return partner->brain ? SubmitBrainText(text) : AnswerFromContext(text);
}

bool VoiceConversation::AnswerFromContext(const std::string& text)
{
    const bool records = life->Camera() && life->Camera()->Recording();
    auto intent =
        FamilyHindiIntent::NamesAnotherMember(text) ? FamilySpokenIntent::Unknown : FamilyHindiIntent::Recognize(text);
    if (intent == FamilySpokenIntent::Vlog && !records) intent = FamilySpokenIntent::Unknown;
    const auto* line = partner->profile->voiceDialogue->Select(intent, situation.place, situation.travelling, history);
    if (!line) return false;
    response = line->subtitle;
    responseHasAudio = partner->voiceBank && partner->voiceBank->Find(partner->profile->actorId, response);
    notice = responseHasAudio ? "" : Silent;
    if (!life->Speak(*partner, response)) return false;
    Stay(std::max(ListensOn, life->DialogueDuration() + AfterReply));
    Tell();
    return true;
}

FamilyBrainSession& VoiceConversation::Session(FamilyNpc& member)
{
    if (!session || sessionOf != &member) {
        auto next = std::make_unique<FamilyBrainSession>(member.brain);
        if (session) next->HearOf(*session);
        session = std::move(next);
        sessionOf = member;
    }
    return *session;
}

FamilyBrainContext VoiceConversation::ContextOf(const FamilyNpc& member) const
{
    return {.place = situation.place,
            .travelling = situation.travelling,
            .recording = life->Camera() && life->Camera()->Recording(),
            .following = member.Following(),
            .hour = life->Hour(),
            .weekday = int((Dates::Local() / Dates::Day + 1) % 7),    // the first day of all was a Monday
            .activity = member.Point() ? member.Point()->activity : FamilyActivity::Leisure,
            .locateMember = [this](std::string_view id) -> std::optional<FamilySpokenPlace> {
                const FamilyNpc* who = Actions::FamilyCommands::Of(*life).ActorById(id);
                if (!who || who->IsPrivate()) return {};
                return FamilySpokenSituation::Capture(*who, false).place;
            },
            .now = Clock().Real()};
}

bool VoiceConversation::SubmitBrainText(const std::string& text)
{
    FamilyNpc& member = *partner;
    FamilyBrainSession& brain = Session(member);
    const FamilyBrainContext context = ContextOf(member);
    const double heard = Clock().Real();
    FamilyBrainReply reply = brain.Respond(text, context);
    if (!reply) return false;
    auto& commands = Actions::FamilyCommands::Of(*life);
    Log::Guarded("an order", [&] {
        const auto routed = commands.RouteCommand(
            member, AsMeant(text), reply, [&](std::string_view group) { return brain.LineFromGroup(group, context); });
        if (routed.reply.speech != reply.speech) brain.ReplaceLastReply(routed.reply.speech, routed.reply.subtitle);
        reply = routed.reply;
        closeAfterCommand = routed.closes;
        commandReplyAt = Clock().Unscaled();
    });
    Log::Development("[FamilyBrain] \"" + text + "\" -> " + reply.intent + " (" + Text::Decimal(reply.confidence, 2) +
                     ") -> " + reply.subtitle + " action=" + reply.action + " item=" + reply.itemRo +
                     " member=" + reply.member + " [" + Text::Decimal((Clock().Real() - heard) * 1000, 1) + " ms]");
    lastReply = reply;
    response.clear();
    responseHasAudio = false;
    notice = "…";
    brainBusy = true;
    Stay(Patience);
    const int asked = ++turn;
    const auto answered = [self = Ref(*this), asked, reply](const FamilyVariant& better) {
        if (!self || self->turn != asked) return;
        FamilyBrainReply said = reply;
        if (better) {
            said.speech = better.t;
            said.subtitle = better.r;
            self->session->ReplaceLastReply(better.t, better.r);
        }
        self->VoiceBrainReply(said);
    };
    const auto* point = member.Point();
    if (!reply.cloudCandidate || !FamilyBrainCloud::Ask(world, brain.Member(), text, point ? point->label : "", "",
                                                        life->Hour(), brain.History(), answered))
        answered({});
    Tell();
    return true;
}

void VoiceConversation::VoiceBrainReply(FamilyBrainReply reply)
{
    if (!reply.safety &&
        (!FamilySpeechFilter::TryAccept(reply.subtitle) || !FamilySpeechFilter::TryAccept(reply.speech))) {
        reply = {.speech = "हम्म, चलो कुछ और बात करते हैं।",
                 .subtitle = "Hmm, chalo kuch aur baat karte hain.",
                 .intent = reply.intent};
    }
    if (!partner) return void(brainBusy = false);
    response = reply.subtitle;
    Tell();
    Synthesise(
        world, *partner->brain, reply.speech,
        [self = Ref(*this), asked = turn, line = reply.subtitle](Asset<Audio::Clip> clip, FamilySpeechTrack track) {
            if (!self || self->turn != asked || !self->partner) return Release(clip);
            self->brainBusy = false;
            self->responseHasAudio = bool(clip);
            self->notice = clip ? "" : Silent;
            self->life->SpeakSynth(self->partner.Get(), line, clip, std::move(track));
            self->Stay(std::max(ListensOn, self->life->DialogueDuration() + AfterReply));
            self->Tell();
        });
}

std::vector<FamilyVariant> VoiceConversation::VoiceSuggestions()
{
    if (!partner || !partner->brain) return {};
    return Session(*partner).Suggest();
}

void VoiceConversation::Frame()
{
    if (!partner) return;
    if (!life->IsConversing(*partner)) return Clear();    // somebody else has ended it
    const bool over = VoiceInteractionBlocked() || !VoiceActorNear(*partner) || Clock().Unscaled() >= until ||
                      partner->Phase() != FamilyPhase::Talking;
    if (over) {
        life->EndOpenConversation(false);
        Clear();
    } else if (closeAfterCommand && !brainBusy) CloseAfterCommand();
}

/// Whoever has promised something goes as soon as the answer has begun, and speaks on.
void VoiceConversation::CloseAfterCommand()
{
    if (!Actions::FamilyTaskQueue::Of(*partner).TaskActive()) return void(closeAfterCommand = false);
    const double since = Clock().Unscaled() - commandReplyAt;
    if (since <= (life->IsSpeaking(*partner) ? GoesSpeaking : GoesAfter)) return;
    life->EndOpenConversation(true);
    Clear();
}

void VoiceConversation::Clear()
{
    partner = nullptr;
    listening = responseHasAudio = rejected = brainBusy = closeAfterCommand = false;
    transcript.clear(), response.clear(), notice.clear();
    turn++;
}

}
