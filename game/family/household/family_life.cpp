#include "game/family/household/family_life.h"

#include "engine/animation/figure.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "game/base/day_light.h"
#include "game/base/loading.h"
#include "game/character/filming.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/market_company.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/family/speech/family_dialogue_voice.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(FamilyLife)

namespace {

constexpr double ADay = 1440;                             // game minutes
constexpr float LongestFrame = 0.25f;                     // seconds that a slow frame counts
constexpr double SavePause = 45, InvitationLasts = 12;    // seconds
constexpr auto ElsewhereBusy =
    Character::Busy::PetTalk | Character::Busy::Activity | Character::AnyDevice | Character::AnyErrand;
constexpr const char* WalkInvitation = "walk-invitation";
constexpr double ARound = 0.35, ATurn = 0.035;    // seconds until it is a member's turn again, and at least between two

}

void FamilyLife::Started()
{
    if (!player) {
        Log::Error("Family life references missing", &object);
        return SetEnabled(false);
    }
    market = world.First<MarketCompany>();
    camera = world.First<Character::Filming>();
    auto& moment = Character::Moment::Of(world);
    moment.Ask(*this, Character::Busy::Talk, [this] { return ConversationActor() != nullptr; });
    moment.Ask(*this, Character::Busy::PetTalk, [this] { return bool(ActivePetConversation); });
    playerHead = player->animator ? player->animator->Bone(Animation::Role::Head) : nullptr;
    persist &= !SaveFolder().empty();    // a world that was given none keeps nothing
    if (!playerVoiceBank) playerVoiceBank = FamilyVoiceBank::Made("tavren");
    if (persist) Load();
    PrepareHouseArrival();
    for (const auto& actor : actors)
        if (actor) actor->Initialize(actor->profile ? FindSave(actor->profile->actorId) : nullptr);
    const FamilySave before = loaded.value_or(FamilySave{});
    const auto now = float(Clock().Now());
    RestoreConversations(before.conversations);
    naturalDialogue.Restore(before.dialogueHistory, now);
    StreetDialogue.Restore(before.streetDialogue, now);
    PiboDialogue.Restore(before.petDialogue);
    loaded.reset();
    ready = true;
    nextSave = Clock().Now() + SavePause;
}

void FamilyLife::Frame()
{
    if (!ready || Loading) return;
    if (!arrivalStarted) BeginHouseArrival();
    gameMinutes += std::min(Clock().Delta(), LongestFrame) * GameMinutesPerSecond();
    TickConversation();
    TickHouseArrival();
    if (saving.valid() && saving.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        ReportSave(saving.get());
    if (persist && Clock().Now() >= nextSave) {
        nextSave = Clock().Now() + SavePause;
        SaveInBackground();
    }
    DecideNext();
    ExpireDialogue();
    if (Clock().Now() >= inviteUntil) inviting = nullptr;
    TickSmallTalk();
}

/// One member in a frame. The turn passes on first, so whoever fails holds up nobody.
void FamilyLife::DecideNext()
{
    if (Clock().Now() < nextDecision || actors.empty()) return;
    nextDecision = Clock().Now() + std::max(ATurn, ARound / double(actors.size()));
    const Ref<FamilyNpc> actor = actors[decisionActor++ % actors.size()];
    if (!actor || !actor->Live()) return;
    const Marker timing("Family.Decision");
    actor->Decide();
}

void FamilyLife::Disabled()
{
    CancelConversation();
    EndSmallTalk();
    if (!subtitle.empty()) ClearDialogue();
    for (const auto& point : points)
        if (point)
            if (const FamilyNpc* owner = point->Owner()) point->Release(*owner);
}

void FamilyLife::Paused(bool inBackground)
{
    if (inBackground && persist) Save();
}

void FamilyLife::Quitting()
{
    if (persist) Save();
}

float FamilyLife::Hour() const
{
    const DayLight* cycle = DayLight::Instance.Get();
    return cycle && cycle->LeadsClockOf(*this) ? cycle->Hour() : float(std::fmod(gameMinutes, ADay) / 60);
}

int FamilyLife::Day() const { return int(gameMinutes / ADay) + 1; }

double FamilyLife::ScheduleMinutes() const { return std::floor(gameMinutes / ADay) * ADay + Hour() * 60; }

float FamilyLife::GameMinutesPerSecond() const { return float(ADay) / (std::max(realMinutesPerDay, 10.f) * 60); }

bool FamilyLife::PlayerInteractionBlocked() const
{
    if (Loading || !Live() || !ready || !player || !player->object.InPlay()) return true;
    return Character::Moment::Of(world).Is(ElsewhereBusy);
}

Vec3 FamilyLife::PlayerEyes() const
{
    return playerHead ? playerHead->Position() : player->object.Position() + Up * 1.5f;
}

bool FamilyLife::ClaimFollow(FamilyNpc& member)
{
    if (follower && follower != Ref(member)) return false;
    follower = member;
    inviting = nullptr;
    return true;
}

void FamilyLife::ReleaseFollow(const FamilyNpc& member)
{
    if (follower.Get() != &member) return;
    follower = nullptr;
    Memory(member).entered = true;    // whom he sends home begins no talk in the same moment
}

bool FamilyLife::Invite(FamilyNpc& member)
{
    const double now = Clock().Now();
    const auto allowed = [&] {
        return naturalDialogue.Allows(member.profile->actorId, WalkInvitation, FamilyTopicTheme::Outdoors, float(now));
    };
    if (PlayerInteractionBlocked() || talk || now < nextInvitation || inviting || follower || !subtitle.empty() ||
        !MayApproachNaturally(&member) || !allowed())
        return false;
    nextInvitation = now + Dice.FromTo(210, 299);
    if (!Speak(member, "Thodi der saath ghoomein?")) return false;
    inviting = member;
    inviteUntil = now + InvitationLasts;
    naturalDialogue.Remember(member.profile->actorId, WalkInvitation, FamilyTopicTheme::Outdoors, float(now));
    return true;
}

void FamilyLife::DeclineInvitation()
{
    if (const Ref<FamilyNpc> member = std::exchange(inviting, nullptr)) member->InvitationDeclined();
}

bool FamilyLife::MayApproachNaturally(const FamilyNpc* member) const
{
    if (!member || !member->profile || member->Celebrating() || member->HeadingToBed()) return false;
    if (!naturalDialogue.CanApproach(member->profile->actorId, float(Clock().Now()))) return false;
    const ConversationMemory* memory = FindMemory(*member);
    return !memory || Clock().Now() >= memory->after;
}

}
