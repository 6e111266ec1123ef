#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/pavement_walker.h"
#include "game/family/pet/family_pet.h"
#include "game/street/traffic/traffic_agent.h"

/// How it gets over a junction, also where somebody left a vehicle in the middle.
namespace KelboGame::Street {

using namespace Engine;
using Physics::Volume;
using Town::TrafficLane;

namespace {

constexpr double BetweenLooks = 1, WalksRound = 8;    // seconds
// Metres that it swings out to the right, halfway.
constexpr float Asides[] = {0, 1.5f, -1.5f, 3, -3, 4.5f, -4.5f, 6, -6};

constexpr float Watches = 10, Bumper = 0.4f, Beside = 0.5f;    // metres ahead, for people on foot
constexpr float Steps = 1.4f;                                  // beside it: they will be there when it comes
constexpr float Crosses = 0.3f;                                // m/s towards its way
constexpr float AtHeel = 4, MakesRoom = 0.1f;                  // metres: a dog from the player; beside it
constexpr float Follows = 2.5f;                                // beside it: he runs after the player, and sees no car
constexpr std::size_t Crowd = 16;
constexpr float Room = 0.4f, Middle = 0.9f, HalfHeight = 0.5f;    // metres beside it; above the road

}

/// Where the way is blocked he lets the others go.
bool TrafficAgent::WayOver()
{
    if (heldJunction == Lane().end || Clock().Now() < nextCurve) return wayOver;
    const TrafficLane::Spot line = Lane().Sample(Lane().Length() - wheelbase);
    return wayOver = FindCurve(line.point, line.forward);
}

bool TrafficAgent::BeginJunction()
{
    joining = wayOver = FindCurve(object.Position() - Ahead() * (wheelbase / 2), Ahead());
    if (!joining) LetGoOfJunction();
    else if (passed) passed->right = 0;    // the curve leads round it
    return joining;
}

/// Round what was left there, or else to another exit.
bool TrafficAgent::FindCurve(Vec3 rear, Vec3 forward)
{
    nextCurve = Clock().Now() + BetweenLooks;
    const auto clear = [&](int exit) {
        return std::ranges::any_of(Asides, [&](float aside) {
            DrawCurve(rear, forward, exit, aside);
            return CurveClear(aside != 0);
        });
    };
    if (clear(exitLane)) return true;
    for (const int exit : Lane().next)
        if (exit != exitLane && clear(exit)) return exitLane = exit, true;
    DrawCurve(rear, forward, exitLane, 0);
    return false;
}

/// For the rear axle, which so runs inside the bend, to where the vehicle is straight on its new lane.
void TrafficAgent::DrawCurve(Vec3 from, Vec3 forward, int exit, float aside)
{
    const TrafficLane& lane = traffic->Lane(exit);
    const Vec3 to = lane.Sample(length + 3).point, right = Cross(Up, Normal(Flat(to - from)));
    const float handle = std::max(std::min(Distance(from, to) / 2, 8.f), wheelbase + 1);
    const Vec3 out = from + forward * handle, in = to - lane.Sample(0).forward * handle;
    for (std::size_t i = 0; i < curve.size(); i++) {
        const float t = float(i) / float(curve.size() - 1), s = 1 - t, swing = 16 * s * s * t * t;
        curve[i] = from * (s * s * s) + out * (3 * s * s * t) + in * (3 * s * t * t) + to * (t * t * t) +
                   right * (aside * swing);
    }
    curvePoint = 0;
}

/// Of vehicles that nobody will drive away; and where it swings out, of all that stands beside the road.
bool TrafficAgent::CurveClear(bool swings) const
{
    const auto stands = [&](const Physics::Collider& c) {
        if (c.object.IsUnder(object)) return false;
        return c.Body() ? LeftThere(c.object) : swings && Rises(c);
    };
    for (std::size_t i = curvePoint; i + 1 < curve.size(); i++) {
        const Vec3 way = Normal(Flat(curve[i + 1] - curve[i])), middle = curve[i] + way * (wheelbase / 2);
        const Volume hull = Volume::Box({middle + Up * Middle, Look(way)}, {width / 2 + Room, HalfHeight, length / 2});
        if (!Physics::Space::Of(world).Free(hull, {Physics::AllLayers, false, stands})) return false;
    }
    return true;
}

/// Who crosses the road that it turns into isn't ahead of it yet.
void TrafficAgent::WatchCurve()
{
    const auto player = [&](const Physics::Collider& c) { return c.object.IsUnder(*traffic->player); };
    const auto walks = [&](const Physics::Collider& c) { return OnFoot(c); };
    const Physics::Space& space = Physics::Space::Of(world);
    float along = 0;
    for (std::size_t i = curvePoint + 1; i + 1 < curve.size() && along < std::min(clearance, Watches); i++) {
        along += Distance(curve[i - 1], curve[i]);
        const Vec3 way = Normal(Flat(curve[i + 1] - curve[i]));
        const Vec3 bumper = curve[i] + way * ((wheelbase + length) / 2) + Up * Middle;
        const Volume front = Volume::Box({bumper, Look(way)}, {width / 2 + Beside, HalfHeight, Bumper});
        if (space.Free(front, {Physics::AllLayers, true, walks})) continue;
        clearance = std::max(along - Bumper, 0.f), obstacleSpeed = 0;
        obstaclePlayer = !space.Free(front, {Physics::AllLayers, true, player});
        obstacleVehicle = false, blocker = {}, parked = {};
        return;
    }
}

/// Who is about to step before it, as far as it needs to stop.
void TrafficAgent::WatchRoadside(float range)
{
    const Vec3 ahead = Ahead(), right = Cross(Up, ahead);
    const Vec3 middle = object.Position() + Up * Middle + ahead * ((length + range) / 2);
    const Volume road = Volume::Box({middle, object.Rotation()}, {width / 2 + Steps, HalfHeight, range / 2});
    const auto steps = [&](const Physics::Collider& c) {
        const auto* walker = c.object.Above<KelboGame::Character::PavementWalker>();
        if (!walker) return false;
        const float side = Dot(walker->object.Position() - middle, right);
        return Dot(walker->Velocity(), right) * -std::copysign(1.f, side) > Crosses;
    };
    std::array<Physics::Collider*, Crowd> people;
    const std::size_t count = Physics::Space::Of(world).Touching(road, {Physics::AllLayers, true, steps}, people);
    for (const auto* who : std::span(people).first(count)) {
        const float metres = Dot(who->object.Position() - object.Position(), ahead) - length / 2;
        if (metres >= clearance || metres < 0) continue;
        clearance = metres, obstacleSpeed = 0;
        obstacleVehicle = obstaclePlayer = false, blocker = {}, parked = {};
    }
}

/// The player's dog gets time to walk round the car that has stopped for him. Where he waits alone he must get up for it.
void TrafficAgent::WatchPet(float range)
{
    const Family::FamilyPet* pet = traffic->Pet();
    if (pet && pet->Speed() > Crosses) petWalked = Clock().Now();
    const Place bumper{object.Position() + Ahead() * (length / 2), object.Rotation()};
    const std::optional<float> metres = PetAhead(bumper, std::min(range, clearance));
    if (!metres) return;
    if (Clock().Now() - petWalked > WalksRound &&
        Distance(pet->object.Position(), traffic->player->Position()) > AtHeel)
        return AskPet(bumper, range);
    clearance = *metres, obstacleSpeed = 0;
    obstacleVehicle = obstaclePlayer = false, blocker = {}, parked = {};
}

/// He has no body that it could see.
std::optional<float> TrafficAgent::PetAhead(const Place& bumper, float range) const
{
    const Family::FamilyPet* pet = traffic->Pet();
    if (!pet || pet->Riding()) return {};
    const Vec3 his = pet->object.Position();
    const Quat turn = Inverse(bumper.rotation);
    const Vec3 there = turn * (his - bumper.position), runs = turn * (pet->object.Rotation() * Forward) * pet->Speed();
    const bool steps = runs.x * -std::copysign(1.f, there.x) > Crosses;
    if (there.z < 0 || there.z > range || std::fabs(there.y) > Middle) return {};
    return std::fabs(there.x) > width / 2 + (steps ? Follows : MakesRoom) ? std::nullopt : std::optional(there.z);
}

void TrafficAgent::AskPet(const Place& bumper, float range) const
{
    traffic->Pet()->LetPass(bumper, {width / 2 + Steps, range});
}

void TrafficAgent::LeaveJunction()
{
    joining = false;
    laneIndex = exitLane, progress = 0;
    junctionsCrossed++;
    exitLane = traffic->ChooseExit(laneIndex, chance);
    PickSignal();
    waitSince = INFINITY;
    if (passed) passed.reset(), nextSense = 0;
}

void TrafficAgent::LetGoOfJunction()
{
    traffic->Release(*this);
    heldJunction = -1;
}

}
