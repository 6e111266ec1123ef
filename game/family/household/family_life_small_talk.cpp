#include "game/family/household/family_life.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_festival_settings.h"
#include "game/family/members/family_npc.h"

#include <climits>

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float BeginsWithin = 7, HeardWithin = 9;    // metres from the player
constexpr float SameFloor = 1.4f;                     // and above or below him: ceilings keep talk in
constexpr double Search = 6;                          // seconds

bool Hears(const Character::ThirdPersonMotor& player, const FamilyNpc& member, float within)
{
    const Vec3 there = member.object.Position(), here = player.object.Position();
    return Distance(there, here) <= within && HeightBetween(there, here) < SameFloor;
}

}

bool FamilyLife::IsSmallTalking(const FamilyNpc& member) const
{
    return smallTalk.first.Get() == &member || smallTalk.second.Get() == &member;
}

void FamilyLife::TickSmallTalk()
{
    const double now = Clock().Now();
    if (Clock().scale <= 0) return;
    if (!smallTalk.first && !smallTalk.second) {
        const bool quiet = subtitle.empty() && !talk && !inviting && !PlayerInteractionBlocked();
        if (quiet && now >= nextChat) SeekSmallTalk();
        return;
    }
    const auto& [first, second, answer, answered, goesOn] = smallTalk;
    if (PlayerInteractionBlocked() || talk || !first || !second || !first->CanContinueChatWith(*second) ||
        !Hears(*player, *first, HeardWithin))
        return EndSmallTalk();
    if (!subtitle.empty() || now < goesOn) return;
    if (answered) completedSmallTalks++;
    if (answered || !second->ReplyTo(*first, answer)) return EndSmallTalk();
    first->ListenTo(*second, dialogueDuration + 0.4f);
    smallTalk.answered = true;
    smallTalk.goesOn = now + dialogueDuration + 0.25;
}

void FamilyLife::SeekSmallTalk()
{
    const double now = Clock().Now();
    nextChat = now + Search;
    const auto willing = [&](const Ref<FamilyNpc>& actor) {
        if (!actor || !actor->profile || !MayApproachNaturally(actor.Get())) return false;
        const auto rests = socialCooldowns.find(actor->profile->actorId);
        return rests == socialCooldowns.end() || now >= rests->second;
    };
    const std::size_t count = actors.size();
    for (std::size_t i = 0; i < count; i++) {
        const std::size_t slot = (nextSocialActor + i) % count;
        const Ref<FamilyNpc> first = actors[slot];
        if (!willing(first) || !Hears(*player, *first, BeginsWithin)) continue;
        for (std::size_t j = 1; j < count; j++) {
            const Ref<FamilyNpc> second = actors[(slot + j) % count];
            if (!willing(second) || !first->CanChatWith(*second) || !TrySmallTalk(*first, *second)) continue;
            nextSocialActor = (slot + 1) % count;
            return;
        }
    }
}

/// Both must have the topic in their profiles: one asks with its line, the other answers with its own.
bool FamilyLife::TrySmallTalk(FamilyNpc& first, FamilyNpc& second)
{
    const FamilyProfile &asks = *first.profile, &answers = *second.profile;
    const std::size_t count = asks.smallTalk.size();
    if (count == 0) return false;
    const auto now = float(Clock().Now());
    const auto fits = [hour = Hour()](const FamilySmallTalk& entry) { return entry.Valid() && entry.Matches(hour); };
    const auto known = socialTopics.find(asks.actorId);
    const std::size_t start = known != socialTopics.end() ? known->second : std::size_t(Dice.Below(int(count)));
    std::size_t chosen = count;
    const FamilySmallTalk* answer = nullptr;
    int best = INT_MAX;
    for (std::size_t i = 0; i < count; i++) {
        const std::size_t index = (start + i) % count;
        const FamilySmallTalk& entry = asks.smallTalk[index];
        if (!fits(entry) || !naturalDialogue.Allows(asks.actorId, entry.id, entry.theme, now)) continue;
        const int priority = 4 * naturalDialogue.TimesHeardThisSession(asks.actorId, entry.id) +
                             (naturalDialogue.HeardRecently(asks.actorId, entry.id) ? 2 : 0) +
                             (entry.season != FamilyFestivalSettings::CurrentSeason() ? 1 : 0);
        if (priority >= best) continue;
        const auto same = std::ranges::find_if(
            answers.smallTalk, [&](const FamilySmallTalk& own) { return own.id == entry.id && fits(own); });
        if (same == answers.smallTalk.end()) continue;
        best = priority;
        chosen = index;
        answer = &*same;
    }
    if (!answer || !first.ChatWith(second, asks.smallTalk[chosen].question)) return false;

    const FamilySmallTalk& topic = asks.smallTalk[chosen];
    naturalDialogue.Remember(asks.actorId, topic.id, topic.theme, now, answers.actorId);
    second.ListenTo(first, dialogueDuration + 0.6f);
    smallTalk = {first, second, answer->answer, false, Clock().Now() + dialogueDuration + 0.35};
    socialTopics[asks.actorId] = (chosen + 1) % count;
    socialCooldowns[asks.actorId] = socialCooldowns[answers.actorId] = Clock().Now() + Dice.FromTo(180, 239);
    return true;
}

void FamilyLife::EndSmallTalk()
{
    const SmallTalk over = std::exchange(smallTalk, {});
    if (!over.first && !over.second) return;
    if (speakerActor && (speakerActor == over.first || speakerActor == over.second)) ClearDialogue();
    if (over.first && over.second) {
        over.first->FinishSocialConversation(*over.second);
        over.second->FinishSocialConversation(*over.first);
    }
    nextChat = Clock().Now() + Dice.FromTo(45, 74);
}

}
