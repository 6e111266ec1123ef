#include "game/street/people/street_pedestrian.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/noise.h"
#include "engine/render/skin.h"
#include "game/character/character_face_controls.h"
#include "game/street/people/city_pedestrians.h"
#include "game/street/people/passing_vehicles.h"
#include "game/vehicles/falls/traffic_rider_fall.h"

/// Where he walks, and how.
namespace KelboGame::Street {

using namespace Engine;
using Navigation::Map;
using Navigation::Pedestrians;

COMPONENT(StreetPedestrian)

namespace {

constexpr float Golden = 0.6180339f;
constexpr float FindsFloor = 0.9f, SameGoal = 0.1f, SameEnd = 0.01f;                                 // metres
constexpr float TurnsWalking = 540, TurnsStarting = 360, TurnsDodging = 600, TurnsStanding = 100;    // degrees a second
constexpr float Walks = 0.4f,
                Strolls = 0.9f;     // m/s: up to the first he faces his way, from the second on where he goes
constexpr float Settles = 3.5f;     // times a second that he makes up his mind which way to look
constexpr float Shuffles = 0.6f;    // metres that he steps aside or back without turning round
constexpr float Room = 0.78f, PlayerRoom = 0.62f;    // metres between two who walk; between him and the player
constexpr float CarRoom = 0.25f;                     // and between him and a car
constexpr float StepsAside = 0.7f, StepsBack = 2;    // m/s from another one; before a player who walks into him
constexpr float Beside = 1.5f;                       // metres from where he wants to be, when somebody stands there
constexpr float Unnoticed = 0.15f;                   // seconds between the steps of whom nobody sees or hears
constexpr float GetsOn = 1, There = 0.7f;            // metres: from where he was; from his goal
constexpr float Halts = 0.15f;                       // m/s
constexpr float Treads = 0.8f;                       // seconds before a parked car, until he looks for a way round

// m/s, for each evasion
constexpr float Dashes[] = {2.8f, 4.1f, 3.6f, 3.6f, 3.6f};

}

void StreetPedestrian::Created()
{
    agent = object.Get<Navigation::Agent>();
    agent->areas = Pedestrians;
    agent->turnsObject = false;
    animator = object.Below<Animation::Figure>(true);
    skin = object.Below<Render::Skin>(true);
    face = object.Below<Character::CharacterFaceControls>(true);
    fall = object.Below<Vehicles::TrafficRiderFall>(true);
    contact = object.Get<Physics::Collider>();
}

void StreetPedestrian::Configure(CityPedestrians& of, int index)
{
    owner = of;
    personality = index;
    phase = float(index) * Golden - std::floor(float(index) * Golden);
    object.Get<Navigation::Agent>()->priority = index % 40 + 30;
}

void StreetPedestrian::Begin(Vec3 at, Vec3 forward, float speed)
{
    object.SetPlace({at, Look(forward)});
    object.SetActive(true);
    GetUp();
    agent->SetEnabled(true);
    if (contact) contact->SetEnabled(true);
    agent->speed = walkSpeed = speed;
    agent->acceleration = 3.5f;
    agent->stopped = false, agent->movesObject = true;
    agent->Warp(at);

    const double now = Clock().Now();
    acceptedGoal.reset(), resumeGoal.reset(), escape.reset();
    agent->every = 0;
    facing = forward, arrived = lost = false, gotTo = at, gotThereAt = now;
    LookAt = {}, Rest = yielding = letsPass = false, Activity = PedestrianActivity::None;
    nextDodge = alertUntil = dodgeUntil = 0;
    pace = 1, nextPace = now + 5 + 8 * phase;
    nextSense = now + 0.12 * phase;
    alertness = 0, evasion = PedestrianEvasion::StepAside, reactionAt = -100, blockedSince = heldSince = -1;
    nextVoice = std::max(nextVoice, now + 1);

    idleStyle = int(3 * phase), nextIdle = now + 4 + 7 * phase;
    motion = motionChange = 0, shown = "";
    near = true, unposed = 0;
    if (animator) animator->SetEnabled(true), animator->Restart();
}

void StreetPedestrian::Enabled()
{
    if (owner) owner->Join(*this);
}

void StreetPedestrian::Disabled()
{
    if (owner) owner->Leave(*this);
    GetUp();
    escape.reset();
    dodgeUntil = 0;
}

void StreetPedestrian::Notice(bool on) { agent->every = on || Busy() ? 0 : Unnoticed; }

bool StreetPedestrian::Dodging() const { return escape || Clock().Now() < dodgeUntil; }

bool StreetPedestrian::NavigationAvailable() const { return !Fallen() && agent && agent->Live() && agent->OnMesh(); }

bool StreetPedestrian::InWorkZone(Vec3 at) const
{
    const CityTraffic* traffic = owner->Traffic();
    return traffic && traffic->WorkZoneCount() && traffic->InWorkZone(at);
}

void StreetPedestrian::Speak(StreetVoiceEvent kind)
{
    const double now = Clock().Now();
    if (now >= nextVoice && owner->Voices() && owner->Voices()->TrySpeak(*this, kind)) nextVoice = now + 14 + 7 * phase;
}

bool StreetPedestrian::Go(Vec3 target)
{
    if (!NavigationAvailable() || Dodging()) return false;
    if (acceptedGoal && Distance(target, *acceptedGoal) < SameGoal && agent->Complete() && !agent->Stale() &&
        Distance(agent->Goal(), acceptedEndpoint) < SameEnd)
        return true;
    acceptedGoal.reset();
    const Map& map = Map::Of(world);
    const auto floor = map.Nearest(target, FindsFloor, Pedestrians);
    lost = true;
    if (!floor || !map.FindPath(object.Position(), *floor, Pedestrians, path) || !path.Complete() ||
        !agent->SetPath(path))
        return false;
    acceptedGoal = target, acceptedEndpoint = agent->Goal(), lost = false;
    return true;
}

void StreetPedestrian::Frame()
{
    if (!owner) return;
    if (Fallen()) return Lie();
    if (agent->every > 0 && skin && skin->Seen()) Notice(true);
    if ((unmoved += Clock().Delta()) < agent->every) return;
    const float dt = std::exchange(unmoved, 0.f);
    if (!NavigationAvailable() && !escape && !FindBack()) return;
    const double now = Clock().Now();
    if (now >= nextSense) Sense();
    if (InWorkZone(object.Position())) yielding = true;
    if (escape) StepEscape(dt);
    else if (dodgeUntil > 0 && now >= dodgeUntil) dodgeUntil = 0, WalkOn();

    MindProgress();
    agent->avoids = HeldUp() < Lags;    // then others make room for him
    agent->stopped = escape || yielding || ((Rest || arrived) && !Dodging());
    if (yielding) agent->SetVelocity({});
    ChoosePace();
    if (!agent->stopped) Steer(dt);
    else facing = Ahead();
    if (const Vec3 to = LookAt ? Flat(LookAt->Position() - object.Position()) : Vec3{};
        Rest && !yielding && !Dodging() && Dot(to, to) > 0.1f)
        Turn(to, TurnsStanding * dt);
    if (!Busy()) KeepApart(dt);
    alertness = Towards(alertness, now < alertUntil ? 1 : 0, 3 * dt);
    Animate(dt);
}

bool StreetPedestrian::Halted() const { return agent->stopped || Length(agent->Velocity()) < Halts; }

bool StreetPedestrian::Reached(Vec3 place, float within) const
{
    const float distance = Distance(object.Position(), place);
    const auto takes = [&](const StreetPedestrian* other) {
        return other != this && GroundDistance(other->object.Position(), place) < Room && other->Halted();
    };
    return distance < within || (distance < Beside && std::ranges::any_of(owner->Out(), takes));
}

float StreetPedestrian::HeldUp() const { return float(Clock().Now() - gotThereAt); }

void StreetPedestrian::MindProgress()
{
    const Vec3 here = object.Position();
    const bool waits = Rest || arrived || Busy() || (!lost && GroundDistance(here, agent->Goal()) < There);
    if (waits || GroundDistance(here, gotTo) > GetsOn) gotTo = here, gotThereAt = Clock().Now();
}

void StreetPedestrian::ChoosePace()
{
    if (const double now = Clock().Now(); now >= nextPace) {
        pace = 0.92f + 0.16f * Noise(19 * phase, 0.11f * float(now));
        nextPace = now + 6 + 7 * phase;
    }
    agent->speed = Dodging() ? Dashes[int(evasion)] : walkSpeed * pace;
}

/// He turns into his way, and hardly walks before he does.
void StreetPedestrian::Steer(float dt)
{
    Vec3 way = Flat(agent->WantedVelocity());
    if (Dot(way, way) < 0.01f) way = agent->HasPath() ? Flat(agent->NextCorner() - object.Position()) : Vec3{};
    if (Dot(way, way) < 0.01f) return;
    const Vec3 velocity = Flat(agent->Velocity());
    const float pace = Length(velocity), walks = Hold01((pace - Walks) / (Strolls - Walks));
    if (pace < Walks && !Dodging() && GroundDistance(object.Position(), agent->Goal()) < Shuffles) {
        agent->speed = std::min(agent->speed, Walks * 0.9f);
        return;
    }
    const Vec3 towards = Dot(velocity, way) < 0 ? way : Lerp(Normal(way), Normal(velocity), walks);
    facing = Lerp(facing, Normal(towards), Ease(Settles, dt));
    Turn(!Dodging()     ? facing
         : pace > Walks ? velocity
                        : way,
         (Dodging() ? TurnsDodging : Engine::Lerp(TurnsStarting, TurnsWalking, walks)) * dt);
    if (!Dodging() && HeldUp() < Lags)
        agent->speed *= 0.04f + 0.96f * Hold01((Dot(Ahead(), Normal(way)) - 0.2f) / 0.72f);
}

void StreetPedestrian::Turn(Vec3 towards, float degrees)
{
    const Quat now = object.Rotation(), goal = Look(Flat(towards));
    if (Angle(now, goal) > 0.05f) object.SetRotation(TurnTowards(now, goal, degrees));
}

/// To the nearer end of the side that he stands at; when that leads nowhere, to the other.
Vec3 StreetPedestrian::AlongSide(const PassingVehicle& parked, Vec3 out) const
{
    const Vec3 side = Cross(Up, Normal(out));
    const bool nearer = Dot(object.Position() - parked.centre, side) >= 0, turns = int(HeldUp() / Lags) % 2 == 1;
    return nearer != turns ? side : -side;
}

/// Two who come too near drift apart; a player who walks into him pushes him aside, and so does a car that crawls by.
void StreetPedestrian::KeepApart(float dt)
{
    const Vec3 here = object.Position();
    Vec3 push;
    if (!yielding)
        for (const StreetPedestrian* other : owner->Out()) {
            const Vec3 off = Flat(here - other->object.Position());
            const float square = Dot(off, off);
            if (other == this || square >= Room * Room || HeightBetween(here, other->object.Position()) > 0.7f)
                continue;
            if (other->Busy() || !other->NavigationAvailable()) continue;
            const float distance = std::sqrt(square);
            const Vec3 away =
                distance < 0.001f ? Right * (object.Id() < other->object.Id() ? -1.f : 1.f) : off / distance;
            push += away * ((Room - distance) * 0.5f);
        }
    push = Shorten(push, StepsAside * dt);
    if (owner->player) {
        const Vec3 off = Flat(here - owner->player->Position());
        if (Length(off) < PlayerRoom && HeightBetween(here, owner->player->Position()) < 1)
            push += Shorten(Normal(off) * (PlayerRoom - Length(off)), StepsBack * dt);
    }
    for (const PassingVehicle& one : owner->Vehicles().Now()) {
        const Vec3 out = one.WayOut(here, CarRoom);
        push += Shorten(out, StepsBack * dt);
        if (one.roundIt && HeldUp() > Treads && Dot(out, Ahead()) < 0) push += AlongSide(one, out) * (StepsAside * dt);
    }
    if (Dot(push, push) > 1e-8f) agent->Shift(push);
}

}
