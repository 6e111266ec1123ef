#include "game/festival/yard/gathering_voices.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/celebration.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/yard/radodo_gathering.h"

namespace KelboGame::Festival {

using namespace Engine;
using Family::FamilyNpc;
using Family::FamilyPhase;
using Family::FamilyVoiceLine;

namespace {

const std::map<std::string, const char*, std::less<>> Warnings{
    {"neka", "Beta, dekho aage! Zara sambhalkar!"},
    {"papa", "Beta, dekho aage! Zara sambhalkar!"},
    {"chacha", "Bas, ab ruk ja! Pehle aaram se sambhalte hain."},
    {"oskira", "Bhaiya, dekho aage! Zara sambhalkar!"},
    {"mirvan", "Bhaiya, dekho aage! Zara sambhalkar!"},
    {"dovil", "Arre sambhal, aage jagah kam hai!"},
    {"dada", "Achha, jaldi mat karna, sambhal kar jaana."},
};

constexpr float Unrecorded = 4;    // seconds that a line shows
constexpr float GreetsWithin = 8, SameLevel = 1.45f;
constexpr float HeardWithin = 18, SeenWithin = 16, WarnsWithin = 12;    // metres: from a burst, a firework
constexpr double GreetingPause = 40, WarningPause = 22, SameWarning = 85, SameLine = 120;    // seconds
constexpr double BurstLasts = 6, ReactionRetry = 0.45, GreetingRetry = 1;
constexpr float ReactionPause[] = {8, 13};
constexpr float AdultsWait = 75, ChildrenWait = 200;    // square metres, beside the parents: who warns first

constexpr float UntilItBursts = 2;    // seconds, high up

constexpr std::string_view General = "radodo-watch-general", Bang = "radodo-watch-general-bang",
                           Sky = "radodo-watch-sky";

std::string_view Prefix(const std::string& product)
{
    const CrackerProduct* const known = CrackerCatalog::Find(product);
    switch (known ? known->Category : CrackerCategory::Crackers) {
    case CrackerCategory::Fountains: return "radodo-watch-fountain";
    case CrackerCategory::Spinners: return "radodo-watch-spinner";
    case CrackerCategory::Rockets:
    case CrackerCategory::SkyShots:
    case CrackerCategory::PeacockSkyshots: return Sky;
    default: return Bang;
    }
}

}

double GatheringVoices::Now() const { return family.Clock().Now(); }

void GatheringVoices::Tick(bool mayGreet)
{
    const double now = Now();
    if (burst && now > burst->deadline) burst.reset();
    if (burst && now >= burst->nextTry) TryReaction();
    if (!greets || !mayGreet || burst || now < nextGreeting || !Quiet()) return;
    nextGreeting = now + GreetingRetry;
    Greet();
}

/// Nobody talks with the player or anybody else.
bool GatheringVoices::Quiet() const { return !family.ConversationActor() && family.Subtitle().empty(); }

bool GatheringVoices::SpeakTake(FamilyNpc& member, const std::string& lineId)
{
    if (!member.voiceBank) return false;
    const auto& lines = member.voiceBank->lines;
    const auto found =
        std::ranges::find_if(lines, [&](const FamilyVoiceLine& line) { return line.id == lineId && line.clip; });
    return found != lines.end() && family.Speak(member, found->subtitle, Unrecorded);
}

/// Who has come out first has a word for the player.
void GatheringVoices::Greet()
{
    for (int i = 0; i < gathering.Count(); i++) {
        if (!gathering.Invited(i) || !gathering.Member(i)->AtCelebrationSpot()) continue;
        FamilyNpc& member = *gathering.Member(i);
        if (GroundDistance(member.object.Position(), family.player->object.Position()) > GreetsWithin ||
            !SpeakTake(member, "festive-2026-" + member.profile->actorId + "-08"))
            continue;
        greets = false;
        nextGreeting = Now() + GreetingPause;
        return;
    }
}

void GatheringVoices::React(const std::string& product, Vec3 position)
{
    if (Distance(position, family.player->object.Position()) > HeardWithin) return;
    const float rises = Prefix(product) == Sky ? UntilItBursts : 0;
    for (int i = 0; i < gathering.Count(); i++)
        if (gathering.Invited(i)) gathering.Member(i)->On<Family::Celebration>()->Cheer(rises);
    burst = Spectacle{product, position, Now() + BurstLasts, Now() + rises};
}

void GatheringVoices::TryReaction()
{
    const double now = Now();
    burst->nextTry = now + ReactionRetry;
    if (now < nextReaction || !Quiet()) return;
    for (int i = 0; i < gathering.Count(); i++) {
        const int index = (speakerCursor + i) % gathering.Count();
        if (!gathering.Invited(index)) continue;
        FamilyNpc& member = *gathering.Member(index);
        if ((member.Phase() != FamilyPhase::Active && !member.WatchingFirework()) ||
            Distance(member.object.Position(), burst->position) > SeenWithin)
            continue;
        const FamilyVoiceLine* const line = ChooseReaction(member, Prefix(burst->product));
        if (!line || !family.Speak(member, line->subtitle, Unrecorded)) continue;
        lastSpoken[line->subtitle] = now;
        burst.reset();
        speakerCursor = (index + 1) % gathering.Count();
        nextReaction = now + Dice.Between(ReactionPause[0], ReactionPause[1]);
        return;
    }
}

/// One that fits this firework; else one that fits all. Never the same within two minutes.
const FamilyVoiceLine* GatheringVoices::ChooseReaction(const FamilyNpc& member, std::string_view prefix) const
{
    if (!member.voiceBank) return nullptr;
    const FamilyVoiceLine* best = nullptr;
    double least = INFINITY;
    int equals = 0;
    for (const FamilyVoiceLine& line : member.voiceBank->lines) {
        if (!line.clip || line.subtitle.empty()) continue;
        const bool fits = !line.id.empty() && line.id.starts_with(prefix);
        if (!fits && line.id != General && !line.celebrationAside) continue;
        double score = fits ? -INFINITY : -1;
        if (const auto spoken = lastSpoken.find(line.subtitle); spoken != lastSpoken.end()) {
            if (Now() - spoken->second < SameLine) continue;
            score = spoken->second;
        }
        if (score > least || (equals > 0 && score == least && Dice.Below(++equals) != 0)) continue;
        if (score < least) equals = 1;
        least = score;
        best = &line;
    }
    return best;
}

/// The nearest of those who have something to say about it; parents before others, children last.
void GatheringVoices::Warn(PurchasedFireworkWorld::Unit& unit)
{
    const double now = Now();
    if (unit.WarningGiven || now < nextWarning || !Quiet()) return;
    FamilyNpc* speaker = nullptr;
    const char* warning = nullptr;
    float least = INFINITY;
    for (int i = 0; i < gathering.Count(); i++) {
        FamilyNpc* const member = gathering.Member(i);
        if (!member || member->Riding() || !member->voiceBank) continue;
        const std::string& id = member->profile->actorId;
        const Vec3 there = member->object.Position();
        const auto line = Warnings.find(id);
        const float distance = GroundDistance(there, unit.Position);
        if (line == Warnings.end() || distance > WarnsWithin || HeightBetween(there, unit.Position) >= SameLevel ||
            !gathering.Outdoors(there))
            continue;
        if (const auto spoken = lastSpoken.find(line->second);
            spoken != lastSpoken.end() && now - spoken->second < SameWarning)
            continue;
        const bool parent = id == "papa" || id == "neka";
        const float score = distance * distance + (member->profile->child ? ChildrenWait : parent ? 0 : AdultsWait);
        if (score < least) least = score, speaker = member, warning = line->second;
    }
    if (!speaker || !family.Speak(*speaker, warning, Unrecorded)) return;
    unit.WarningGiven = true;
    lastSpoken[warning] = now;
    nextWarning = now + WarningPause;
}

}
