#include "tools/street_life/diaries.h"

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"

#include <cstdio>

namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double Frozen = 25;                                                  // seconds
constexpr float Steps = 0.3f, Chest = 0.95f, Body = 0.16f, TooNear = 0.38f;    // metres
constexpr float Jumps = 1;                                                     // metres in a frame: he comes anew
constexpr float OnTheSpot = 1;                                                 // metres in a window
constexpr float Company = 3, MostCompany = 40;       // metres; seconds beside who stands still
constexpr float Rare = 100;                          // minutes of a walk with one turn on the spot
constexpr float Spins = 400;                         // degrees in all looks of a window
constexpr float Stands = 0.4f;                       // m/s
constexpr float UsualWait = 30, LongestWait = 90;    // seconds before a crossing

}

void WalkerDiaries::Turn()
{
    for (auto& [one, d] : diaries) {
        const Vec3 at = one->object.Position();
        const bool anew = Distance(std::exchange(d.last, at), at) > Jumps;
        const float now = Heading(one->object.Rotation() * Forward), turned = Wrap(now - std::exchange(d.heading, now));
        if (!anew) d.turning += std::fabs(turned);
    }
}

void WalkerDiaries::Look(const CityPedestrians& people, double time, float passed)
{
    looks++, out += int(people.Out().size()), seconds += passed;
    for (const StreetPedestrian* one : people.Out()) Watch(*one, people, time, passed);
}

void WalkerDiaries::Watch(const StreetPedestrian& one, const CityPedestrians& people, double time, float passed)
{
    Diary& d = diaries[&one];
    const Vec3 at = one.object.Position();
    if (Distance(at, d.place) > 30) d.place = at, d.since = time, d.turning = 0, d.turns.fill(0);    // he comes anew
    if (Distance(at, d.place) > Steps || one.Rest) d.way += Distance(at, d.place), d.place = at, d.since = time;
    if (time - d.since > Frozen) {
        if (d.frozen == 0) d.frozenAt = at;
        d.frozen += passed;
        char where[99];
        std::snprintf(where, sizeof where, "%.0f %.0f %s%s", double(at.x), double(at.z),
                      one.Yielding() ? "yields " : "", one.NavigationAvailable() ? "" : "off the mesh");
        stuck[where] += passed;
    }
    const std::size_t now = std::size_t(looks) % Window;
    const bool stays = !one.Dodging() && Distance(d.places[(now + 1) % Window], at) < OnTheSpot;
    lateChildren += one.child && !people.ChildrenOut();
    d.turns[now] = std::exchange(d.turning, 0.f), d.places[now] = at;
    float turned = 0;
    for (const float some : d.turns) turned += some;
    if (turned > d.widest) d.widest = turned, d.turnedAt = at;
    if (!stays) turned = 0;
    if (turned > Spins) d.spins++, d.turns.fill(0);
    const bool beside = people.player && GroundDistance(people.player->Position(), at) < Company;
    d.lingers = beside ? d.lingers + passed : 0;
    if (d.lingers > longest && std::ranges::count(people.People(), &one, [](const auto& who) { return who.Get(); }))
        longest = d.lingers;
    if (InWall(one)) d.inWalls += passed, d.wallAt = at;
    for (const StreetPedestrian* other : people.Out())
        if (other != &one && GroundDistance(other->object.Position(), at) < TooNear) d.inOthers += passed;
}

bool WalkerDiaries::InWall(const StreetPedestrian& one) const
{
    const Vec3 chest = one.object.Position() + Up * Chest;
    const auto stands = [](const Physics::Collider& c) {
        return !c.Trigger() && !c.Body() && c.Form() != Physics::Shape::Walker;
    };
    return !Physics::Space::Of(world).Free(Physics::Volume::Capsule(chest - Up * 0.3f, chest + Up * 0.4f, Body),
                                           {Physics::AllLayers, false, stands});
}

bool WalkerDiaries::Tell() const
{
    float frozen = 0, walls = 0, others = 0, way = 0;
    int dodges = 0, spins = 0;
    for (const auto& [one, d] : diaries) {
        frozen += d.frozen, walls += d.inWalls, others += d.inOthers, way += d.way;
        dodges += one->Dodges(), spins += d.spins;
        if (d.frozen + d.inWalls + d.inOthers + float(d.spins) == 0) continue;
        std::printf("%-14s frozen %.0f s at %.1f %.1f, in walls %.1f s at %.1f %.1f, in others %.1f s, %d times on the "
                    "spot, at most %.0f degrees at %.1f %.1f\n",
                    one->object.name.c_str(), double(d.frozen), double(d.frozenAt.x), double(d.frozenAt.z),
                    double(d.inWalls), double(d.wallAt.x), double(d.wallAt.z), double(d.inOthers), d.spins,
                    double(d.widest), double(d.turnedAt.x), double(d.turnedAt.z));
    }
    for (const auto& [where, time] : stuck) std::printf("stuck at %s: %.0f s\n", where.c_str(), double(time));
    if (lateChildren) std::puts("children are out at night");
    std::printf("%.1f about, %.0f m each, %d dodges; frozen %.0f s, in walls %.1f s, in others %.1f s, %d turns on the "
                "spot; who came by stayed %.0f s at most\n",
                double(out) / std::max(looks, 1), double(way) / double(std::max<std::size_t>(diaries.size(), 1)),
                dodges, double(frozen), double(walls), double(others), spins, double(longest));
    const float minutes = float(out) / float(std::max(looks, 1)) * seconds / 60;    // of all of them
    return frozen + walls == 0 && longest < MostCompany && float(spins) * Rare <= minutes && lateChildren == 0;
}

void DriverDiaries::Look(float passed)
{
    seconds += passed;
    onRoad += double(traffic.ActiveCount()) * double(passed);
    for (const auto& agent : traffic.Agents()) {
        Diary& d = diaries[agent.Get()];
        if (!agent->object.InPlay() || agent->Wrecked()) {
            d = {};
            continue;
        }
        if (agent->LaneIndex() != d.lane) {
            if (d.lane >= 0 && traffic.Lane(d.lane).end == traffic.Lane(agent->LaneIndex()).start)
                waits[traffic.Lane(d.lane).end].push_back(d.stood);
            d = {agent->LaneIndex(), 0};
        }
        if (agent->Vehicle().SpeedKph() / 3.6f < Stands) d.stood += passed;
        longest = std::max(longest, d.stood);
    }
}

bool DriverDiaries::Tell() const
{
    bool fine = longest <= LongestWait;
    for (auto [junction, times] : waits) {
        std::ranges::sort(times);
        const float median = times[times.size() / 2];
        float all = 0;
        for (const float one : times) all += one;
        std::printf("junction %2d: %4.1f vehicles a minute; they stood %.0f s, half of them %.0f s, one in ten %.0f s, "
                    "at most %.0f s\n",
                    junction, double(times.size()) / double(seconds) * 60, double(all) / double(times.size()),
                    double(median), double(times[times.size() * 9 / 10]), double(times.back()));
        fine &= median <= UsualWait;
    }
    std::printf("%.1f vehicles; the longest wait was %.0f s\n", onRoad / double(seconds), double(longest));
    return fine;
}

}
