#include "game/family/household/passenger_talk.h"

#include "engine/data/text.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"

namespace KelboGame::Family {

using namespace Engine;
using Vehicles::CityVehicle;
using Vehicles::TyreSurfaceKind;

namespace {

constexpr const char* Replies[] = {"Haan, dhyan se chalaunga", "Aage kahan chalein?"};
constexpr FamilyRideEvent Answers[] = {FamilyRideEvent::ReplySafe, FamilyRideEvent::ReplyScenic};

constexpr double BetweenSamples = 0.2, LongestSample = 0.4;
constexpr double FirstCruise = 18, AfterLine = 1.1;                      // seconds
constexpr float Fast = 75, Slow = 52, OffRoadFrom = 14;                  // km/h
constexpr float CruiseFrom = 12, CruiseTo = 65;                          // km/h
constexpr float Faint = 0.1f, Severe = 0.55f;                            // strength of a blow
constexpr double ImpactLasts = 3, RepairAfter = 7;                       // seconds
constexpr float Worn = 0.8f;                                             // condition of the vehicle
constexpr float LetterSeconds = 0.065f, Shortest = 3.2f, Longest = 6;    // seconds, without a recording

// What is right ahead.
constexpr float Looks = 9, Closes = 7;                              // m/s
constexpr float Bonnet = 0.85f, Ball = 0.42f, HalfLength = 2.2f;    // metres
constexpr float Ahead = 0.8f, Farthest = 22;                        // seconds; metres
constexpr float Walkable = 0.65f;                                   // height of a normal

}

PassengerTalk::PassengerTalk(FamilyNpc& actor, CityVehicle& vehicle) : actor(actor), life(actor.life), vehicle(vehicle)
{
    for (int& next : variant) next = Dice.Below(100);
    sampledAt = Now();
    nextCruise = Now() + FirstCruise;
    if (auto* damage = vehicle.object.Get<Vehicles::VehicleDamage>())
        damage->Impacted.Add<&PassengerTalk::Impact>(*this);
}

PassengerTalk::~PassengerTalk()
{
    if (!life) return;
    if (replySpoken) life->StopPlayerSpeaking();
    if (actor) life->StopSpeaking(*actor);
}

double PassengerTalk::Now() const { return life ? life->Clock().Now() : 0; }

void PassengerTalk::Tick()
{
    if (!actor || !actor->Riding() || !life || !vehicle || life->Clock().scale <= 0) return;
    const double since = Now() - sampledAt;
    if (since < BetweenSamples) return;
    sampledAt = Now();
    Evaluate(Look(), float(std::min(since, LongestSample)));
}

/// Motorcycles have no wheels to ask: what is under their middle counts for both.
PassengerTalk::Sample PassengerTalk::Look()
{
    int road = 0, off = 0;
    const auto count = [&](std::size_t wheel, Physics::Collider* below, int weight) {
        if (!below) return;
        Ground& known = grounds[wheel];
        if (known.collider.Get() != below) {
            const TyreSurfaceKind kind = Vehicles::TyreSurface::Classify(*below);
            known = {below, kind == TyreSurfaceKind::Paved ? 1 : kind == TyreSurfaceKind::Loose ? -1 : 0};
        }
        if (known.kind != 0) (known.kind > 0 ? road : off) += weight;
    };
    const Object& body = vehicle->object;
    for (std::size_t i = 0; i < std::min(vehicle->wheels.size(), grounds.size()); i++)
        if (vehicle->wheels[i]) count(i, vehicle->wheels[i]->Ground().collider, 1);
    if (vehicle->wheels.empty()) {
        const auto ground = [](const Physics::Collider& c) { return !c.Body(); };
        count(0,
              Physics::Space::Of(body.world)
                  .Ray(body.Position() + Up, -Up, 2, {Physics::WorldLayers, false, ground})
                  .collider,
              2);
    }
    return {vehicle->SpeedKph(), road >= 2, off >= 2 && road == 0, AboutToHit()};
}

bool PassengerTalk::AboutToHit() const
{
    const auto* body = vehicle->object.Get<Physics::Body>();
    const Vec3 velocity = body ? body->Velocity() : Vec3{}, way = Normal(Flat(velocity));
    const float speed = Length(Flat(velocity));
    if (speed < Looks || vehicle->GroundedWheels() < 2) return false;
    const auto* hull = vehicle->object.Get<Physics::Collider>();
    const float half = hull && hull->Form() == Physics::Shape::Box ? hull->Size().z / 2 : HalfLength;
    const auto other = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(vehicle->object) && !c.object.IsUnder(actor->object);
    };
    std::array<Physics::Hit, 24> hits;
    const std::size_t count =
        Physics::Space::Of(vehicle->world)
            .Sweeps(Physics::Volume::Ball(vehicle->object.Position() + Up * Bonnet + way * half, Ball), way,
                    std::min(Ahead * speed, Farthest), {Physics::WorldLayers, false, other}, hits);
    return std::any_of(hits.begin(), hits.begin() + std::ptrdiff_t(count), [&](const Physics::Hit& hit) {
        const float closing = Dot(way, velocity - (hit.body ? hit.body->Velocity() : Vec3{}));
        return hit.normal.y <= Walkable && closing > Closes && hit.distance / closing < Ahead;
    });
}

void PassengerTalk::Evaluate(const Sample& now, float seconds)
{
    const auto count = [seconds](float& time, bool holds) { time = holds ? time + seconds : 0; };
    count(fastFor, now.kph > Fast);
    count(offFor, now.offRoad && now.kph > OffRoadFrom);
    count(roadFor, now.onRoad);
    count(slowFor, now.kph < Slow);
    if (SayUrgent(now)) return;
    if (reply) AnswerReply();
    else if (Now() >= nextLine && !life->IsSpeaking(*actor)) Remark(now);
}

bool PassengerTalk::SayUrgent(const Sample& now)
{
    if (impact && Now() > impactExpires) impact.reset();
    if (impact && Say(*impact, 8, true)) return impact.reset(), true;
    return now.danger && Say(Event::NearCollision, 18, true);
}

/// The first of these that fits, and only one.
void PassengerTalk::Remark(const Sample& now)
{
    if (repairAt > 0 && Now() >= repairAt) {
        if (vehicle->condition >= Worn) repairAt = 0;
        else if (Say(Event::Repair, 65)) return void(repairAt = 0);
    }
    if (fastFor >= 2 && Say(Event::Fast, 40)) return void(warnedFast = true);
    if (offFor >= 1.6f && Say(Event::OffRoad, 45)) return void(warnedOff = true);
    if (warnedOff && roadFor >= 2.5f && Say(Event::BackOnRoad, 35)) return void(warnedOff = false);
    if (warnedFast && slowFor >= 3 && Say(Event::Slowed, 35)) return void(warnedFast = false);
    if (greets && Say(Event::Boarded, 60)) return;
    if (now.kph > CruiseFrom && now.kph < CruiseTo && now.onRoad && Now() >= nextCruise && Say(Event::Cruise, 30))
        nextCruise = Now() + Dice.FromTo(28, 41);
}

/// First one hears the player, then the answer.
void PassengerTalk::AnswerReply()
{
    if (!life->Subtitle().empty()) return;
    if (!replySpoken) replySpoken = life->SpeakPlayer(Replies[*reply]);
    else if (Say(Answers[*reply], 0)) reply.reset(), replySpoken = false;
}

bool PassengerTalk::Say(Event event, double cooldown, bool urgent)
{
    const auto index = std::size_t(event);
    const bool afterCrash = lastEvent == Event::Crash || lastEvent == Event::SevereCrash;
    if (Now() < after[index] || (event == Event::NearCollision && afterCrash && Now() < nextLine)) return false;
    std::vector<std::string> fitting;
    for (const FamilyRideLine& line : actor->profile->rideLines)
        if (line.situation == event && Fits(line.vehicle))
            fitting.insert(fitting.end(), line.variants.begin(), line.variants.end());
    const int which =
        FamilyVoiceBank::SelectVariant(actor->voiceBank.Get(), actor->profile->actorId, fitting, variant[index]);
    if (which < 0) return false;
    const std::string& text = fitting[std::size_t(which)];
    if (urgent) life->StopSpeaking(*actor);
    if (!life->Speak(*actor, text, Hold(float(Text::Length(text)) * LetterSeconds, Shortest, Longest))) return false;

    const double shows = life->DialogueDuration();
    variant[index] = which + 1;
    after[index] = Now() + cooldown;
    lastEvent = event;
    spoken++;
    greets = false;
    nextLine = Now() + shows + AfterLine;
    const bool answer = event == Event::ReplySafe || event == Event::ReplyScenic;
    replyUntil = urgent || answer ? 0 : Now() + shows;
    return true;
}

bool PassengerTalk::Fits(FamilyRideVehicle kind) const
{
    switch (kind) {
    case FamilyRideVehicle::Any: return true;
    case FamilyRideVehicle::Car: return !vehicle->bike;
    case FamilyRideVehicle::Closed: return !vehicle->InTheOpen();
    case FamilyRideVehicle::Open: return vehicle->InTheOpen();
    case FamilyRideVehicle::Petrol: return !vehicle->Electric();
    }
    return false;
}

void PassengerTalk::Impact(Vec3, float strength)
{
    const Event event = strength >= Severe ? Event::SevereCrash : Event::Crash;
    if (strength < Faint || !life || !vehicle || Now() < after[std::size_t(event)]) return;
    if (impact != Event::SevereCrash) impact = event;
    impactExpires = Now() + ImpactLasts;
    replyUntil = 0;
    reply.reset();
    if (std::exchange(replySpoken, false)) life->StopPlayerSpeaking();
    greets = warnedFast = warnedOff = false;
    fastFor = offFor = 0;
    if (vehicle->condition < Worn) repairAt = Now() + RepairAfter;
}

bool PassengerTalk::RepliesOpen() const { return Now() < replyUntil && !reply && actor && life->IsSpeaking(*actor); }

std::string PassengerTalk::ReplyLabel(int choice) const { return Replies[choice]; }

void PassengerTalk::Reply(int choice)
{
    if (choice < 0 || choice >= int(std::size(Replies)) || !RepliesOpen() || life->Clock().scale <= 0) return;
    reply = choice;
    replySpoken = false;
    replyUntil = 0;
}

}
