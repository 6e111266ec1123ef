#include "game/family/household/family_life.h"

#include "engine/data/text.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/household/market_company.h"
#include "game/family/members/family_npc.h"
#include "game/family/speech/family_question_choice.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Earshot = 3.6f;                // metres; beyond it a talk is over
constexpr float Company = 2.8f, Parted = 4;    // metres to who may speak to him; from who may do so again
constexpr double HiddenFor = 0.75, BetweenTurns = 0.65, Scan = 0.25;    // seconds
constexpr double MemberRests = 4, AllRest = 0.8;                        // seconds after a talk
constexpr double LingersFor = 0.5;                                      // seconds
constexpr float Hurries = 1.85f, Walks = 0.45f;                         // m/s
constexpr float Exhausted = 0.15f;                                      // of its energy
constexpr float TalkFeedsCompany = 0.2f;                                // of its need
constexpr float StallReach = 18, StallHeight = 4;                       // metres to a stall of the market

}

FamilyConversationPlace FamilyLife::ConversationPlaceAt(Vec3 position) const
{
    if (Inside(position)) return FamilyConversationPlace::Home;
    const auto near = [&](Vec3 stall) {
        return HeightBetween(stall, position) <= StallHeight && Distance(stall, position) <= StallReach;
    };
    const bool amongStalls = market && std::ranges::any_of(market->CustomerSpots(), near);
    return amongStalls ? FamilyConversationPlace::Market : FamilyConversationPlace::Any;
}

bool FamilyLife::CanBeginPlayerConversation(const FamilyNpc* member) const
{
    if (Clock().scale <= 0 || PlayerInteractionBlocked() || talk || !member || !member->CanAddressPlayer())
        return false;
    return subtitle.empty() || (speakerActor && IsSmallTalking(*speakerActor));
}

bool FamilyLife::BeginPlayerConversation(FamilyNpc& member)
{
    if (!CanBeginPlayerConversation(&member)) return false;
    EndSmallTalk();
    if (StartConversationTurn(member) != Asking::Begun) return false;
    const bool festive = FamilyFestivalSettings::RadodoActive() && !naturalDialogue.FestivalIntroduced();
    talk->limit = festive ? 3 : Dice.FromTo(2, 3);
    DeclineInvitation();
    if (HouseArrivalPending() && welcomeActor && welcomeActor.Get() != &member) {
        welcomeActor->CancelWelcome();
        FinishHouseArrival(nullptr);
    }
    ConversationMemory& memory = Memory(member);
    memory.entered = true;
    memory.after = Clock().Now() + MemberRests;
    approachActor = nullptr;
    return true;
}

bool FamilyLife::BeginAutomaticPlayerConversation(FamilyNpc& member)
{
    return MayApproachNaturally(&member) && BeginPlayerConversation(member);
}

FamilyLife::Asking FamilyLife::StartConversationTurn(FamilyNpc& member)
{
    const FamilyProfile& profile = *member.profile;
    ConversationMemory& memory = Memory(member);
    const Talk next = talk.value_or(Talk{.context = FamilyDialogueContext::Capture(&member)});
    const FamilyQuestionChoice choice{.actorId = profile.actorId,
                                      .bank = member.voiceBank.Get(),
                                      .asked = memory.asked,
                                      .lastTopic = memory.lastTopic,
                                      .remembered = memory.remembered,
                                      .memoryAge = gameMinutes - memory.rememberedAt,
                                      .place = ConversationPlaceAt(member.object.Position()),
                                      .context = next.context,
                                      .hour = Hour(),
                                      .now = float(Clock().Now()),
                                      .variety = naturalDialogue};
    const FamilyQuestion* question = choice.Choose(profile.questions, Dice);
    if (!question) return Asking::NothingLeft;
    if (!Speak(member, question->prompt)) return Asking::Refused;

    talk = Talk{.actor = member,
                .question = WithThreeReplies(*question, profile.questions),
                .authoredReplies = int(question->replies.size()),
                .topic = int(question - profile.questions.data()),
                .turns = next.turns,
                .limit = next.limit,
                .deadline = Clock().Now() + dialogueDuration + AnswerPatience,
                .hiddenSince = next.hiddenSince,
                .nextLook = next.nextLook,
                .context = next.context};
    memory.asked.insert(question->id);
    memory.lastTopic = question->id;
    naturalDialogue.Remember(profile.actorId, question->id, question->theme, float(Clock().Now()));
    member.HoldPlayerConversation();
    ConversationChanged();
    return Asking::Begun;
}

bool FamilyLife::ReplyAvailable(int reply) const
{
    if (!Question() || reply < 0 || reply >= int(talk->question.replies.size())) return false;
    switch (talk->question.replies[std::size_t(reply)].action) {
    case FamilyReplyAction::TakeWalk: return talk->actor->FindSocialActivity(FamilyActivity::Walk, false);
    case FamilyReplyAction::VisitGarden: return talk->actor->FindSocialActivity(FamilyActivity::Garden, false);
    case FamilyReplyAction::WalkTogether:
        return !talk->actor->Following() && talk->actor->needs.energy >= Exhausted &&
               (!follower || follower == talk->actor) && player && Inside(player->object.Position());
    default: return true;
    }
}

bool FamilyLife::AwaitsReply() const { return Question() && talk->chosen < 0 && !talk->closing && !talk->responding; }

bool FamilyLife::ChooseReply(int reply)
{
    if (Clock().scale <= 0 || PlayerInteractionBlocked() || !AwaitsReply() || !ReplyAvailable(reply)) return false;
    talk->chosen = reply;
    ConversationChanged();
    return true;
}

int FamilyLife::SuggestReply(int availableMask) const
{
    if (!AwaitsReply()) return -1;
    const ConversationMemory* memory = FindMemory(*talk->actor);
    const FamilyReplyHistory heard = memory ? memory->repliesHeard : FamilyReplyHistory();
    return heard.Suggest(talk->question.replies, talk->authoredReplies, availableMask, talk->topic);
}

void FamilyLife::TickConversation()
{
    if (!talk) return ScanForCompany();
    if (talk->open) return;
    if (!ConversationHolds()) return EndPlayerConversation(false);
    if (talk->responding) return GoOnTalking();
    if (talk->chosen < 0 || !subtitle.empty()) {
        if (Clock().Now() >= talk->deadline) EndPlayerConversation(false);
        return;
    }
    const FamilyReply& reply = talk->question.replies[std::size_t(talk->chosen)];
    if (talk->answered) {
        if (!Speak(*talk->actor, reply.response)) return;    // again in the next frame
        talk->responding = true;
    } else if (ReplyAvailable(talk->chosen)) {
        if (!SpeakPlayer(reply.answer)) return;
        talk->answered = true;
    } else talk->chosen = -1;    // he may choose again
    ConversationChanged();
}

/// Whether both are still there for each other.
bool FamilyLife::ConversationHolds()
{
    if (!talk->actor) return false;
    const FamilyNpc& member = *talk->actor;
    if (PlayerInteractionBlocked() || !member.Live() || member.IsPrivate() || member.Phase() != FamilyPhase::Talking ||
        Distance(member.object.Position(), player->object.Position()) > Earshot)
        return false;
    const double now = Clock().Now();
    if (now < talk->nextLook) return true;
    talk->nextLook = now + Scan;
    if (member.VisibleFrom(PlayerEyes())) talk->hiddenSince = 0;
    else if (talk->hiddenSince == 0) talk->hiddenSince = now;
    return talk->hiddenSince == 0 || now - talk->hiddenSince <= HiddenFor;
}

/// After the member's response: what the reply asked for, the next question, or goodbye.
void FamilyLife::GoOnTalking()
{
    if (IsSpeaking(*talk->actor)) return;
    RememberFinishedReply();
    const FamilyReply& reply = talk->question.replies[std::size_t(talk->chosen)];
    if (talk->closing || reply.action != FamilyReplyAction::None) return EndPlayerConversation(true);
    const double now = Clock().Now();
    if (talk->nextTurn == 0) talk->nextTurn = now + BetweenTurns;
    if (now < talk->nextTurn) return;
    if (talk->turns + 1 >= talk->limit) return SayFarewell();
    switch (StartConversationTurn(*talk->actor)) {
    case Asking::Begun: talk->turns++; break;
    case Asking::NothingLeft: EndPlayerConversation(true); break;
    case Asking::Refused: break;    // again in the next frame
    }
}

void FamilyLife::SayFarewell()
{
    const FamilyProfile& profile = *talk->actor->profile;
    talk->farewell = FarewellLine(profile.questions, profile.busyLine);
    if (Text::Blank(talk->farewell)) return EndPlayerConversation(true);
    if (!Speak(*talk->actor, talk->farewell)) return;
    talk->closing = true;
    ConversationChanged();
}

void FamilyLife::RememberFinishedReply()
{
    if (!talk->actor || talk->remembered || talk->closing || talk->chosen < 0) return;
    talk->remembered = true;
    const FamilyReply& reply = talk->question.replies[std::size_t(talk->chosen)];
    ConversationMemory& memory = Memory(*talk->actor);
    memory.repliesHeard.Record(reply.response);
    memory.lastAnswer = reply.answer;
    if (reply.remember.empty()) return;
    memory.remembered = reply.remember;
    memory.rememberedAt = gameMinutes;
}

bool FamilyLife::BeginOpenConversation(FamilyNpc& member)
{
    if (!subtitle.empty() && !IsSpeaking(member) && !(speakerActor && IsSmallTalking(*speakerActor))) return false;
    EndPlayerConversation(false);
    EndSmallTalk();
    talk = Talk{.actor = member, .open = true};
    DeclineInvitation();
    member.HoldPlayerConversation();
    return true;
}

void FamilyLife::EndOpenConversation(bool speaksOn)
{
    if (talk && talk->open) EndPlayerConversation(false, speaksOn);
}

void FamilyLife::EndPlayerConversation(bool applyReply, bool speaksOn)
{
    approachActor = nullptr;
    if (!talk) return;
    if (talk->responding && !(talk->actor && IsSpeaking(*talk->actor))) RememberFinishedReply();
    const Talk over = *std::exchange(talk, {});
    nextAutoConversation = Clock().Now() + AllRest;
    FamilyNpc* member = over.actor.Get();
    if (!speaksOn && (IsPlayerSpeaking() || (member && IsSpeaking(*member)))) ClearDialogue();
    if (member) {
        ConversationMemory& memory = Memory(*member);
        memory.entered = true;
        memory.after = Clock().Now() + MemberRests;
        member->FinishPlayerConversation();
        if (applyReply) ApplyReply(*member, over.question.replies[std::size_t(over.chosen)].action);
    }
    ConversationChanged();
}

void FamilyLife::ApplyReply(FamilyNpc& member, FamilyReplyAction action)
{
    member.needs.social = std::max(member.needs.social - TalkFeedsCompany, 0.f);
    switch (action) {
    case FamilyReplyAction::WalkTogether: member.RequestFollow(false); break;
    case FamilyReplyAction::ReturnToRoutine: member.ReturnHome(); break;
    case FamilyReplyAction::TakeWalk: member.RequestSocialActivity(FamilyActivity::Walk); break;
    case FamilyReplyAction::VisitGarden: member.RequestSocialActivity(FamilyActivity::Garden); break;
    default: break;
    }
}

bool FamilyLife::PlayerStandsAbout() const
{
    if (!player || !player->IsEnabled() || player->GroundSpeed() > Walks) return false;
    const auto* controls = player->object.Get<Character::PlayerControls>();
    return !controls || (controls->readDevices && Length(controls->Move()) < 0.1f);
}

/// Whoever lingers beside a member, or walks up to it and stops, is spoken to.
void FamilyLife::ScanForCompany()
{
    const double now = Clock().Now();
    if (Clock().scale <= 0 || now < nextConversationScan || !player) return;
    nextConversationScan = now + Scan;
    const Vec3 here = player->object.Position();
    for (const auto& actor : actors)
        if (actor && actor->profile && FindMemory(*actor) && Distance(actor->object.Position(), here) > Parted)
            Memory(*actor).entered = false;

    const bool awaits = std::ranges::any_of(    // what he asked for
        actors, [](const auto& actor) { return actor && actor->IsAt(Occasion::Task); });
    FamilyNpc* nearest = nullptr;
    if (AutoConversations && !awaits && !PlayerInteractionBlocked() && now >= nextAutoConversation && !inviting &&
        player->GroundSpeed() <= Hurries)
        nearest = NearestToTalkWith();
    if (nearest && player->GroundSpeed() > Walks) {
        const Vec3 way = Normal(Flat(nearest->object.Position() - here));
        if (Dot(player->object.Rotation() * Forward, way) < 0.35f) nearest = nullptr;
    }
    if (approachActor.Get() != nearest) {
        approachActor = nearest;
        approachSince = now;
    } else if (nearest && now - approachSince >= LingersFor && PlayerStandsAbout() &&
               !BeginPlayerConversation(*nearest)) {
        Memory(*nearest).after = now + 2;
        approachActor = nullptr;
    }
}

FamilyNpc* FamilyLife::NearestToTalkWith() const
{
    FamilyNpc* nearest = nullptr;
    float least = Company;
    for (const auto& actor : actors) {
        if (!actor || !actor->profile || actor->Following() || actor->Celebrating() || actor->HeadingToBed()) continue;
        const ConversationMemory* memory = FindMemory(*actor);
        if (memory && (memory->entered || Clock().Now() < memory->after)) continue;
        const float distance = Distance(actor->object.Position(), player->object.Position());
        if (distance >= least || !CanBeginPlayerConversation(actor.Get())) continue;
        least = distance;
        nearest = actor.Get();
    }
    return nearest;
}

}
