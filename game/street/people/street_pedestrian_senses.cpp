#include "engine/animation/figure.h"
#include "engine/physics/body.h"
#include "game/character/player_controls.h"
#include "game/street/people/city_pedestrians.h"
#include "game/street/people/passing_vehicles.h"
#include "game/vehicles/city_vehicle.h"

/// What he notices, eight times a second.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double BetweenSenses = 0.12, StaysAlert = 2.8, Complains = 0.85, Patience = 4;    // seconds
constexpr float Animated = 100, Sees = 22, Storey = 2.5f;                                   // metres
constexpr float Touches = 0.8f, PlayerTouches = 1.05f, LeavesPlayer = 2.5f;
constexpr float Steps = 1.3f, Comes = 2.5f;    // metres ahead; seconds until a vehicle is there
constexpr float Blocks = 0.55f;                // the cosine between his way and the player

}

void StreetPedestrian::Sense()
{
    nextSense = Clock().Now() + BetweenSenses;
    const Vec3 here = object.Position();
    arrived = agent->HasPath() && Reached(agent->Goal(), 0);
    yielding = InWorkZone(here) || InWorkZone(here + Ahead() * 2);
    letsPass = false;
    const Object* player = owner->player.Get();
    near = !player || Distance(player->Position(), here) < Animated;
    if (yielding || !near) return;

    const PassingVehicle* threat = Threat();
    yielding |= letsPass;
    if (threat) {
        gazeTarget = threat->centre;
        alertUntil = Clock().Now() + StaysAlert;
        if (threat->vehicle->driver) Speak(StreetVoiceEvent::Traffic);
        if (!Dodging() && Clock().Now() >= nextDodge && !TryDodge(*threat)) yielding = true;
    }
    if (player) MindPlayer();
}

/// The one that would be here first. He also lets those pass that crawl by, and those before whom he would step.
const PassingVehicle* StreetPedestrian::Threat()
{
    const Vec3 here = object.Position(), chest = here + Up * 0.8f;
    const PassingVehicle* threat = nullptr;
    float soonest = INFINITY;
    for (const PassingVehicle& one : owner->Vehicles().Now()) {
        if (!one.counts || one.roundIt || HeightBetween(one.centre, here) > Storey) continue;
        const float distance = GroundDistance(one.centre, here);
        if (distance > Sees + one.half.z) continue;
        if (one.speed < PedestrianRules::Slowest) {
            if (distance > one.half.z + one.half.x + Touches || LostPatience()) continue;
            const auto* hull = one.vehicle->Hull();
            if (hull && Distance(hull->Closest(chest), chest) < Touches) yielding = true;
            continue;
        }
        const float front = one.Approaches(here);
        const float needs = LostPatience() ? one.vehicle->StopsWithin() : one.speed * Comes;
        letsPass |= !Rest && front == INFINITY && one.Approaches(here + Ahead() * Steps) < needs;
        if (!PedestrianRules::ReactionDue(one.speed, front)) continue;
        if (const float seconds = std::max(front / one.speed, 0.f); seconds < soonest) threat = &one, soonest = seconds;
    }
    return threat;
}

void StreetPedestrian::MindPlayer()
{
    const Vec3 here = object.Position(), to = owner->player->Position() - here, flat = Flat(to);
    const Vec3 way = agent->HasPath() ? Normal(Flat(agent->NextCorner() - here)) : Vec3{};
    const float distance = Length(flat), ahead = Dot(way, Normal(flat));
    const bool blocks = owner->Voices() && owner->Voices()->PlayerOnFoot() && !Rest && !Busy() && agent->HasPath() &&
                        std::fabs(to.y) < 1 && distance > 0.14f && distance < 1.65f && ahead > Blocks;
    const double now = Clock().Now();
    if (!blocks) blockedSince = -1;
    else if (blockedSince < 0) blockedSince = now;
    else if (now - blockedSince > Complains) Speak(StreetVoiceEvent::Blocked);
    if (Length(to) > LeavesPlayer) heldSince = -1;
    if (Dodging() || Length(to) >= PlayerTouches || ahead <= -0.2f) return;    // who turns back may go
    if (heldSince < 0) heldSince = now;
    if (now - heldSince < Patience && HeldUp() < Lags) yielding = true;
    else owner->WalkRoundPlayer();
}

}
