#include "game/family/pet/family_pet.h"

#include "engine/audio/mixer.h"
#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/outings.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(FamilyPet)

namespace {

constexpr double DecisionPause = 0.25;      // seconds
constexpr float FindsFloorWithin = 0.7f;    // metres, at the start
constexpr float GreetingDistance = 5, RequestDistance = 1.9f, HurriesFrom = 4, SameFloor = 0.7f;    // metres
constexpr float TurnSpeed = 140;                              // degrees a second, towards a visitor
constexpr float HalfLength = 0.2f;                            // metres from his middle to his paws
constexpr float Listens = 6;                                  // metres
constexpr float FadeSeconds = 0.22f, SettleSeconds = 0.7f;    // the latter to sit or lie down, and up again
constexpr float RunsMost = 2.1f, HurriesMost = 3;             // times as fast as his usual steps; the latter to a car
constexpr float SitsFrom = 6;                                 // seconds of rest: shorter ones he stands
constexpr float Naps[] = {90, 240};                           // seconds, at night

}

void FamilyPet::Created()
{
    agent = object.Get<Navigation::Agent>();
    body = object.Below<PetBody>(true);
    if (!voice) return;
    voice->loop = voice->atOnce = false;
    voice->doppler = 0;
    voice->min = 1.2f, voice->max = 13;
    voice->falloff = Audio::Sound::Falloff::Logarithmic;
}

void FamilyPet::Started()
{
    if (!family || !animator || std::ranges::none_of(homePoints, [](const auto& point) { return bool(point); })) {
        Log::Error("Family pet needs household, animation and safe home points.", &object);
        return SetEnabled(false);
    }
    if (!agent->OnMesh()) {
        const auto floor = Navigation::Map::Of(world).Nearest(object.Position(), FindsFloorWithin, agent->areas);
        if (!floor || !agent->Warp(*floor)) {
            Log::Error("Family pet spawn is outside the household NavMesh.", &object);
            return SetEnabled(false);
        }
    }
    outings = world.First<Outings>();
    const double now = Clock().Now();
    ready = true;
    routeBlockedUntil.assign(homePoints.size(), 0);
    nextAttention = now + Dice.Between(12, 22);
    nextVoice = now + 8;
    nextBark = now + Dice.Between(20, 35);
    SetPause(PetActivity::Rest, Dice.Between(3, 6));
}

void FamilyPet::Enabled()
{
    facing = object.Rotation();
    if (!ready) return;
    SetPause(PetActivity::Rest, 2);
    nextDecision = Clock().Now();
}

void FamilyPet::Disabled()
{
    ClosePetConversation();
    trickUntil = 0;
    EndOuting(true);
    agent->ClearPath();
    agent->stopped = false;
    if (voice) voice->Stop();
    if (animator) animator->SetEnabled(true), animator->rate = 1;
    visitor = nullptr, visitingFamily = nullptr;
    suspended = audioPaused = false;
}

void FamilyPet::Frame()
{
    if (!ready) return;
    const Marker timing("Pibo.Update");
    if (!outing) GoHomeUnseen();
    const bool paused = Clock().scale <= 0 || Audio::Mixer::Of(world).paused;
    if (voice && audioPaused != paused) {
        audioPaused = paused;
        if (paused) voice->Pause();
        else voice->Resume();
    }
    const bool near = outing || PlayerWithin(simulationDistance);
    const bool far = !family || !family->Live() || !family->Ready() || !near;
    if (suspended != (paused || far)) Freeze(paused, far);
    if (suspended) return;

    if (TickConversation() || TickOuting()) return;
    if (activity == PetActivity::Request || activity == PetActivity::Bark) Face(visitor.Get(), TurnSpeed);
    if (activity == PetActivity::Eat) TickMeal();
    if (Clock().Now() >= nextDecision) {
        nextDecision = Clock().Now() + DecisionPause;
        TickActivity();
        LookAbout();
    }
    Animate();
}

/// Far away he costs nothing; a pause on the way never counts as being stuck.
void FamilyPet::Freeze(bool paused, bool far)
{
    suspended = paused || far;
    agent->stopped = suspended || arrived;
    animator->rate = suspended ? 0 : 1;
    animator->SetEnabled(!far);
    if (far && voice) voice->Stop();
    if (suspended) return;
    progressTime = Clock().Now();
    lastProgress = object.Position();
}

void FamilyPet::TickActivity()
{
    const bool near = PlayerWithin(GreetingDistance) && family->Inside(family->player->object.Position());
    const bool idles = activity == PetActivity::Rest || activity == PetActivity::Sniff;
    if (!std::exchange(playerWasNearby, near) && near && idles && TryBark()) return;
    if (idles && MakeWay()) return;

    if (activity == PetActivity::Request || activity == PetActivity::Bark) {
        if (!VisitorAvailable()) return SetPause(PetActivity::Rest, 3);
    } else if (activity == PetActivity::Approach && !TickApproach()) return;
    if (activity == PetActivity::Wander || activity == PetActivity::Play || activity == PetActivity::Approach)
        TickRoute();
    if (Clock().Now() >= activityUntil && activity != PetActivity::Eat) ChooseActivity();
}

/// False when he is no longer on his way.
bool FamilyPet::TickApproach()
{
    const auto giveUp = [&] { return SetPause(PetActivity::Sniff, 3), false; };
    if (!VisitorAvailable()) return giveUp();
    if (detouring || Clock().Now() < nextPath) return true;
    nextPath = Clock().Now() + 0.8;
    const Vec3 here = object.Position(), there = visitor->Position();
    const float way = Distance(here, there);
    const bool sees = visitingFamily ? ClearSight(*visitor) : SeenWhole(*visitor);
    if (way < RequestDistance && HeightBetween(here, there) < SameFloor && sees) {
        SetPause(PetActivity::Request, Dice.Between(3.5f, 6), false);
        TryWhine();
        return false;
    }
    const auto beside = VisitDestination(*visitor);
    return (beside && Navigate(*beside, way > HurriesFrom ? runSpeed : walkSpeed)) || giveUp();
}

void FamilyPet::TickRoute()
{
    const double now = Clock().Now();
    const bool blocked = PersonInPath() || SolidInPath();
    agent->stopped = blocked && !aside;
    if (detouring && (now >= detourUntil || (aside ? !WhoComesTowardsHim() : agent->Remaining() < 0.25f))) {
        detouring = aside = false;
        if (!Navigate(resumeDestination, agent->speed)) return AbandonRoute();
    }
    if (((blocked && now - progressTime > 1) || WhoComesTowardsHim()) && now >= nextDetour) {
        nextDetour = now + 1.5;
        if (!detouring && !TryDetour()) StepAside();
    }
    if (!detouring && activity != PetActivity::Approach && agent->HasPath() &&
        agent->Remaining() < agent->stopDistance + 0.12f) {
        if (activity == PetActivity::Play && Dice.Between(0, 1) < 0.35f && TryBark()) return;
        return SetPause(Dice.Between(0, 1) < 0.5f ? PetActivity::Sniff : PetActivity::Rest, Dice.Between(3, 8));
    }
    if (Distance(object.Position(), lastProgress) > 0.05f) {
        lastProgress = object.Position();
        progressTime = now;
    } else if (now - progressTime > 4.5) AbandonRoute();
}

void FamilyPet::ChooseActivity()
{
    if (SeekAttention()) return;
    const bool night = Night();
    if (activity != PetActivity::Rest && Dice.Between(0, 1) < (night ? 0.64f : 0.24f))
        return SetPause(PetActivity::Rest, night ? Dice.Between(Naps[0], Naps[1]) : Dice.Between(8, 18));
    if (!TryRoam()) SetPause(PetActivity::Sniff, Dice.Between(2, 5));
}

bool FamilyPet::Night() const { return HoursHold(22, 6, family->Hour()); }

bool FamilyPet::SeekAttention()
{
    const double now = Clock().Now();
    if (now < nextAttention || family->PlayerInteractionBlocked() || family->ConversationActor()) return false;
    if (Dice.Between(0, 1) < 0.72f && RequestAttention()) return true;
    if (!family->actors.empty()) {
        const auto& member = family->actors[std::size_t(Dice.Below(int(family->actors.size())))];
        if (member && member->Live() && !member->IsPrivate() && TryVisit(member->object, member.Get())) return true;
    }
    nextAttention = now + 12;
    return false;
}

bool FamilyPet::RequestAttention()
{
    return ready && !suspended && family && family->Ready() && family->player && !family->PlayerInteractionBlocked() &&
           !family->ConversationActor() && TryVisit(family->player->object, nullptr);
}

void FamilyPet::SetPause(PetActivity next, float seconds, bool clearVisitor)
{
    agent->ClearPath();
    agent->stopped = true;
    activity = next;
    detouring = false;
    arrived = true;
    activityUntil = Clock().Now() + seconds;
    settles = next == PetActivity::Rest && (seconds >= SitsFrom || Stays());
    if (clearVisitor) visitor = nullptr, visitingFamily = nullptr;
}

void FamilyPet::Face(const Object* person, float degreesPerSecond)
{
    if (!person) return;
    const Vec3 way = Flat(person->Position() - object.Position());
    if (Dot(way, way) > 0.1f)
        object.SetRotation(TurnTowards(object.Rotation(), Look(way), degreesPerSecond * Clock().Delta()));
}

/// He takes steps for a turn as well.
void FamilyPet::Animate()
{
    const float dt = Clock().Delta();
    const Quat before = std::exchange(facing, object.Rotation());
    const float turning = dt > 0 ? Angle(before, facing) / dt / DegreesPerRadian * HalfLength : 0;
    const float speed = std::max(Speed(), turning);
    const bool runs = speed > walkSpeed * 1.4f, walks = speed > 0.08f;
    const bool attends = conversationOpen || activity == PetActivity::Request || activity == PetActivity::Bark;
    const std::string_view state = runs                                                             ? "Run"
                                   : walks                                                          ? "Walk"
                                   : attends                                                        ? "Alert"
                                   : activity == PetActivity::Sniff || activity == PetActivity::Eat ? "Sniff"
                                   : !settles                                                       ? "Idle"
                                   : Night()                                                        ? "Lie"
                                                                                                    : "Sit";
    const auto low = [](std::string_view name) { return name == "Sit" || name == "Lie"; };
    if (state != currentAnimation) {
        const float seconds = low(state) || low(currentAnimation) ? SettleSeconds : FadeSeconds;
        animator->Fade(currentAnimation = state, seconds);
    }
    const float rate = runs    ? Hold(speed / runCycleSpeed, 0.65f, PetBoarding() ? HurriesMost : RunsMost)
                       : walks ? Hold(speed / walkCycleSpeed, 0.5f, 1.8f)
                               : 1;
    animator->rate = Towards(animator->rate, rate, 4 * dt);
}

/// His head turns to whom he is with, else to whoever speaks nearby.
void FamilyPet::LookAbout()
{
    if (!body) return;
    const auto headOf = [&](const FamilyNpc* member) -> const Object* {
        return member ? member->Head() : family->PlayerHead();
    };
    if (conversationOpen) body->attention = family->PlayerHead();
    else if (visitor) body->attention = headOf(visitingFamily.Get());
    else body->attention = activity == PetActivity::Rest ? Speaker() : nullptr;
}

const Object* FamilyPet::Speaker() const
{
    if (family->Subtitle().empty()) return nullptr;
    const Object* head = family->IsPlayerSpeaking() ? family->PlayerHead() : nullptr;
    for (const auto& member : family->actors)
        if (member && family->IsSpeaking(*member)) head = member->Head();
    return head && Distance(head->Position(), object.Position()) < Listens ? head : nullptr;
}

}
