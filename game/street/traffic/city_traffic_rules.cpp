#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/render/camera.h"
#include "game/street/traffic/city_traffic.h"
#include "game/street/traffic/traffic_agent.h"

/// What several vehicles must agree on.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double LeaseSeconds = 15, BetweenHorns = 0.9;

// metres
constexpr float Hearing = 65;
constexpr float RoomBehind = 3;              // the last one on a lane, for who turns into it
constexpr float AtTheLine = 9, Moves = 4;    // from the lane's end; free before who could go first
constexpr float Storey = 8, BeforeZone = 2;

}

bool CityTraffic::Reserve(int junction, TrafficAgent& agent)
{
    Lease& lease = leases[std::size_t(junction)];
    const double now = Clock().Now();
    if (lease.owner && lease.owner->object.InPlay()) {
        if (lease.owner.Get() == &agent) return true;
        if (lease.owner->CrossingJunction() || now < lease.expires) return false;
    }
    if (!FirstOnLane(agent) || !ExitAvailable(agent)) return false;
    for (const auto& other : agents)
        if (other.Get() != &agent && GoesFirst(junction, *other, agent)) return false;
    lease = {agent, now + LeaseSeconds};
    return true;
}

/// Whoever has waited longest, if he can go.
bool CityTraffic::GoesFirst(int junction, const TrafficAgent& other, const TrafficAgent& asking) const
{
    if (!other.object.InPlay() || other.Wrecked() || other.CinematicHeld()) return false;
    const Town::TrafficLane& lane = Lane(other.LaneIndex());
    return lane.end == junction && other.JunctionWaitSince() < asking.JunctionWaitSince() &&
           other.Clearance() > Moves && lane.Length() - other.Progress() < AtTheLine && ExitAvailable(other);
}

/// Else he would keep the junction from all who could go, until whoever stands before him goes.
bool CityTraffic::FirstOnLane(const TrafficAgent& agent) const
{
    return std::ranges::none_of(agents, [&](const auto& other) {
        return other->object.InPlay() && !other->Wrecked() && other->LaneIndex() == agent.LaneIndex() &&
               other->Progress() > agent.Progress();
    });
}

bool CityTraffic::ExitAvailable(const TrafficAgent& agent) const
{
    return agent.ExitLane() < 0 || std::ranges::none_of(agents, [&](const auto& other) {
               return other.Get() != &agent && other->object.InPlay() && other->LaneIndex() == agent.ExitLane() &&
                      other->Progress() < other->length + agent.length + RoomBehind;
           });
}

void CityTraffic::Release(const TrafficAgent& agent)
{
    for (Lease& lease : leases)
        if (lease.owner.Get() == &agent) lease = {};
}

/// Nobody drives to where others queue, if he can drive elsewhere.
int CityTraffic::ChooseExit(int lane, SeededRandom& by) const
{
    const std::vector<std::int32_t>& next = Lane(lane).next;
    if (next.empty()) return -1;
    const auto drawn = std::size_t(by.Below(int(next.size())));
    for (std::size_t i = 0; i < next.size(); i++)
        if (const int exit = next[(drawn + i) % next.size()]; !Jammed(exit)) return exit;
    return next[drawn];
}

bool CityTraffic::CanSoundHorn(Vec3 at)
{
    const Render::Camera* camera = Render::Camera::Main(world);
    const double now = Clock().Now();
    if (!hornClip || now < nextHorn || InWorkZone(at) || !camera) return false;
    if (Distance(camera->object.Position(), at) > Hearing) return false;
    nextHorn = now + BetweenHorns;
    return true;
}

void CityTraffic::HoldCinematic(const Zone& zone)
{
    zones.push_back(&zone);
    for (const auto& agent : agents)
        if (agent->object.InPlay()) agent->RefreshCinematicHold();
}

void CityTraffic::ReleaseCinematic(const Zone& zone)
{
    std::erase(zones, &zone);
    for (const auto& agent : agents)
        if (agent->object.InPlay()) agent->RefreshCinematicHold();
}

bool CityTraffic::InWorkZone(Vec3 at) const
{
    return std::ranges::any_of(zones, [&](const Zone* zone) {
        return std::ranges::any_of(zone->centres, [&](Vec3 centre) {
            return HeightBetween(centre, at) < Storey && GroundDistance(centre, at) < zone->radius;
        });
    });
}

float CityTraffic::WorkZoneClearance(Vec3 at, Vec3 forward) const
{
    const Vec3 way = Normal(Flat(forward));
    float nearest = INFINITY;
    for (const Zone* zone : zones)
        for (const Vec3 centre : zone->centres) {
            if (HeightBetween(centre, at) > Storey) continue;
            const Vec3 to = Flat(centre - at);
            const float radius = zone->radius + BeforeZone, along = Dot(to, way);
            const float square = radius * radius - (Dot(to, to) - along * along);
            if (square < 0) continue;
            const float half = std::sqrt(square);
            if (along + half >= 0) nearest = std::min(nearest, std::max(along - half, 0.f));
        }
    return nearest;
}

}
