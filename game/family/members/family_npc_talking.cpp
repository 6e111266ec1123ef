#include "game/family/members/family_npc.h"

#include "engine/maths/ground.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/welcome.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Earshot = 3.2f, SameFloor = 0.85f;                                  // metres to the player
constexpr float ChatsWithin = 2.2f, ChatEndsBeyond = 2.6f;                          // metres between members
constexpr float GreetingFeeds = 0.2f, LineFeeds = 0.15f, ListeningFeeds = 0.08f;    // of the need for company
constexpr double DeclinedFor = 240;                                                 // seconds
constexpr float LooksFor = 120;    // seconds, or until the talk is over

}

bool FamilyNpc::NearbyPlayer() const
{
    const auto* player = life ? life->player.Get() : nullptr;
    if (!player || !player->Live()) return false;
    const Vec3 there = player->object.Position(), here = object.Position();
    return HeightBetween(here, there) <= SameFloor && Distance(here, there) <= Earshot &&
           VisibleFrom(life->PlayerEyes());
}

bool FamilyNpc::ConversationReady() const { return FreeFor(Occasion::Talk) && Approachable(); }

bool FamilyNpc::Approachable() const
{
    return Ready() && !firework.On() && !IsPrivate() && phase != FamilyPhase::Aligning &&
           phase != FamilyPhase::Leaving && phase != FamilyPhase::Talking && phase != FamilyPhase::Yielding;
}

bool FamilyNpc::CanTalk() const { return ConversationReady() && NearbyPlayer() && life->Subtitle().empty(); }

bool FamilyNpc::CanAddressPlayer() const
{
    return initialized && Live() && !IsPrivate() && (ConversationReady() || life->IsSmallTalking(*this)) &&
           NearbyPlayer();
}

bool FamilyNpc::Speaking() const { return life && life->IsSpeaking(*this); }

/// A greeting, where there is no time for a whole conversation.
bool FamilyNpc::Talk()
{
    if (!CanTalk()) return false;
    const int variant =
        FamilyVoiceBank::SelectVariant(voiceBank.Get(), profile->actorId, profile->greetings, greetingIndex);
    if (variant < 0 || !life->Speak(*this, profile->greetings[std::size_t(variant)])) return false;
    greetingIndex = variant + 1;
    Enjoy(GreetingFeeds);
    Look(life->PlayerHead(), life->DialogueDuration());
    BeginConversation(nullptr, life->DialogueDuration());
    return true;
}

void FamilyNpc::Enjoy(float company) { needs.social = std::max(needs.social - company, 0.f); }

void FamilyNpc::BeginConversation(FamilyNpc* partner, float seconds)
{
    if (phase != FamilyPhase::Talking) {
        talkResumePhase = phase;
        if (occasion) occasion->Interrupted();
    }
    conversationPartner = partner;
    SetPhase(FamilyPhase::Talking);
    talkUntil = Clock().Now() + seconds;
}

void FamilyNpc::HoldPlayerConversation()
{
    if (IsAt(Occasion::Welcoming | Occasion::Camera)) EndOccasion();    // it has arrived
    Look(life->PlayerHead(), LooksFor);
    BeginConversation(nullptr, 0);
}

void FamilyNpc::FinishPlayerConversation()
{
    if (phase == FamilyPhase::Talking && !conversationPartner) ResumeConversation();
}

void FamilyNpc::Converse(float dt)
{
    legs.StandStill(dt);
    if (lookSource && seatWeight < 0.5f)    // also who was on his way to a seat
        if (const Vec3 way = Flat(lookSource->Position() - object.Position()); Length(way) > 0.1f)
            Face(Engine::Look(way), dt);
    if (life->IsConversing(*this)) return;
    const bool spoken = !Speaking() && !(conversationPartner && conversationPartner->Speaking());
    const bool left = conversationPartner && (!conversationPartner->Live() || conversationPartner->IsPrivate());
    if (left || (spoken && Clock().Now() >= talkUntil)) ResumeConversation();
}

void FamilyNpc::ResumeConversation()
{
    using enum FamilyPhase;
    conversationPartner = nullptr;
    lookUntil = Clock().Now();
    const bool needsPoint = talkResumePhase == Travelling || talkResumePhase == Aligning || talkResumePhase == Active ||
                            talkResumePhase == Yielding;
    const bool alone = talkResumePhase == FamilyPhase::Following && !this->Following();
    SetPhase(alone || (needsPoint && !point) ? Waiting : talkResumePhase);
    legs.ForgetPath();
    nextChoice = Clock().Now() + 0.3;
}

void FamilyNpc::InvitationDeclined() { invitationAfter = Clock().Now() + DeclinedFor; }

bool FamilyNpc::SeesFace(const FamilyNpc& other) const
{
    return head && other.head && VisibleFrom(other.head->Position()) && other.VisibleFrom(head->Position());
}

bool FamilyNpc::CanChatWith(const FamilyNpc& other) const
{
    const auto idle = [](const FamilyNpc& member) {
        return member.initialized && member.Live() && member.phase == FamilyPhase::Active && !member.IsPrivate() &&
               !member.Following();
    };
    return idle(*this) && idle(other) && HeightBetween(object.Position(), other.object.Position()) <= 0.5f &&
           Distance(object.Position(), other.object.Position()) <= ChatsWithin && SeesFace(other);
}

bool FamilyNpc::CanContinueChatWith(const FamilyNpc& other) const
{
    const auto there = [](const FamilyNpc& member, const FamilyNpc& partner) {
        return member.initialized && member.Live() && !member.IsPrivate() &&
               (member.phase == FamilyPhase::Active || member.TalksWith(partner));
    };
    return there(*this, other) && there(other, *this) &&
           Distance(object.Position(), other.object.Position()) <= ChatEndsBeyond && SeesFace(other);
}

bool FamilyNpc::TalksWith(const FamilyNpc& other) const
{
    return phase == FamilyPhase::Talking && conversationPartner.Get() == &other;
}

bool FamilyNpc::ChatWith(FamilyNpc& other, const std::string& text)
{
    if (!CanChatWith(other) || !life->Speak(*this, text)) return false;
    Attend(other, life->DialogueDuration(), LineFeeds);
    return true;
}

bool FamilyNpc::ReplyTo(FamilyNpc& other, const std::string& text)
{
    if (!CanContinueChatWith(other) || !life->Speak(*this, text)) return false;
    Attend(other, life->DialogueDuration() + 0.4f, LineFeeds);
    return true;
}

void FamilyNpc::ListenTo(FamilyNpc& other, float seconds)
{
    const bool free = phase == FamilyPhase::Active || TalksWith(other);
    if (initialized && free && !IsPrivate() && !other.IsPrivate() && other.head) Attend(other, seconds, ListeningFeeds);
}

void FamilyNpc::Attend(FamilyNpc& other, float seconds, float company)
{
    Look(other.Head(), seconds);
    Enjoy(company);
    BeginConversation(&other, seconds);
}

void FamilyNpc::FinishSocialConversation(const FamilyNpc& other)
{
    if (TalksWith(other)) ResumeConversation();
}

void FamilyNpc::ReturnHome()
{
    if (!FreeFor(Occasion::Dismissal)) return;
    EndOccasion();
    resumePointId.clear();
    GoTo(home.Get());
}

bool FamilyNpc::ApproachWelcome(Vec3 goal)
{
    if (!initialized || IsPrivate() || seatWeight > 0.01f || !legs.Reachable(goal) || !Begin<Welcome>(goal))
        return false;
    ReleasePoint();
    SetOut();
    return true;
}

void FamilyNpc::CancelWelcome()
{
    if (!Welcoming()) return;
    EndOccasion();
    Wait("Returning to household routine");
}

}
