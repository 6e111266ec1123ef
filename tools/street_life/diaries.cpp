#include "tools/street_life/diaries.h"

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/vehicles/city_vehicle.h"

#include <cstdio>
#include <numeric>

namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double Freezes = 25;                                                 // seconds
constexpr float Steps = 0.3f, Chest = 0.95f, Body = 0.16f, TooNear = 0.38f;    // metres
constexpr float MindsCars = 100;                                               // metres from the player
constexpr float Feet = 0.22f;                                                  // metres that they find the ground in
constexpr float OverAStep = 0.25f;                                             // seconds: one look
constexpr float Squeezes = 1;                                                  // seconds in a minute of a walk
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
    const bool anew = std::exchange(d.look, looks) + 1 < looks || Distance(at, d.place) > 30;
    if (anew) d.place = at, d.since = time, d.turning = 0, d.turns.fill(0);
    if (Distance(at, d.place) > Steps || one.Rest) d.way += Distance(at, d.place), d.place = at, d.since = time;
    if (std::exchange(d.fallen, one.Fallen()) != one.Fallen() && one.Fallen()) {
        runOver++;
        std::printf("%s was run over at %.1f %.1f\n", one.object.name.c_str(), double(at.x), double(at.z));
    }
    if (one.Fallen()) return;    // he lies there
    for (const Fault fault : {Frozen, InWall, InCar, InOther, Floats})
        if (fault == Frozen ? time - d.since > Freezes : Has(fault, one, people))
            d.faults[fault].seconds += passed, d.faults[fault].at = at;
    d.spins += Turns(d, at, one.Dodging());
    lateChildren += one.child && !people.ChildrenOut();
    const bool beside = people.player && GroundDistance(people.player->Position(), at) < Company;
    d.lingers = beside ? d.lingers + passed : 0;
    if (d.lingers > longest && std::ranges::count(people.People(), &one, [](const auto& who) { return who.Get(); }))
        longest = d.lingers;
}

bool WalkerDiaries::Turns(Diary& d, Vec3 at, bool dodges)
{
    const std::size_t now = std::size_t(looks) % Window;
    const bool stays = !dodges && Distance(d.places[(now + 1) % Window], at) < OnTheSpot;
    d.turns[now] = std::exchange(d.turning, 0.f), d.places[now] = at;
    const float turned = std::accumulate(d.turns.begin(), d.turns.end(), 0.f);
    if (!stays) return false;
    if (turned > d.widest) d.widest = turned, d.turnedAt = at;
    if (turned <= Spins) return false;
    d.turns.fill(0);
    return true;
}

bool WalkerDiaries::Has(Fault fault, const StreetPedestrian& one, const CityPedestrians& people) const
{
    const Physics::Space& space = Physics::Space::Of(world);
    const Vec3 chest = one.object.Position() + Up * Chest;
    const auto in = [&](const auto& what) {
        const auto solid = [&](const Physics::Collider& c) { return !c.Trigger() && what(c); };
        const Physics::Volume body = Physics::Volume::Capsule(chest - Up * 0.3f, chest + Up * 0.4f, Body);
        return !space.Free(body, {Physics::AllLayers, false, solid});
    };
    const auto stands = [](const Physics::Collider& c) { return !c.Body() && c.Form() != Physics::Shape::Walker; };
    if (fault == InWall) return in(stands);
    const bool far = people.player && Distance(people.player->Position(), one.object.Position()) > MindsCars;
    if (fault == InCar)
        return !far && in([](const auto& c) { return c.object.template Above<Vehicles::CityVehicle>(); });
    if (fault == Floats) {
        const Physics::Hit floor = space.Ray(chest, -Up, 2 * Chest, {Physics::AllLayers, false, stands});
        return !floor || std::fabs(floor.distance - Chest) > Feet;
    }
    return std::ranges::any_of(people.Out(), [&](const StreetPedestrian* other) {
        return other != &one && GroundDistance(other->WorldPosition(), one.object.Position()) < TooNear;
    });
}

bool WalkerDiaries::Tell() const
{
    constexpr const char* names[Faults] = {"frozen", "in walls", "in cars", "in others", "above or below the ground"};
    std::array<float, Faults> all{};
    float way = 0;
    int dodges = 0, spins = 0;
    for (const auto& [one, d] : diaries) {
        way += d.way, dodges += one->Dodges(), spins += d.spins;
        for (std::size_t i = 0; i < Faults; i++) {
            if (d.faults[i].seconds <= (i == Floats ? OverAStep : 0)) continue;
            all[i] += d.faults[i].seconds;
            std::printf("%s: %s %.1f s, last at %.1f %.1f\n", one->object.name.c_str(), names[i],
                        double(d.faults[i].seconds), double(d.faults[i].at.x), double(d.faults[i].at.z));
        }
        if (d.spins)
            std::printf("%s: %d turns on the spot, the widest %.0f degrees at %.1f %.1f\n", one->object.name.c_str(),
                        d.spins, double(d.widest), double(d.turnedAt.x), double(d.turnedAt.z));
    }
    if (lateChildren) std::puts("children are out at night");
    const float minutes = float(out) / float(std::max(looks, 1)) * seconds / 60;    // of all of them
    std::printf("%.1f about, %.0f m each, %d dodges, %d turns on the spot; who came by stayed %.0f s at most\n",
                double(out) / std::max(looks, 1), double(way) / double(std::max<std::size_t>(diaries.size(), 1)),
                dodges, spins, double(longest));
    for (std::size_t i = 0; i < Faults; i++)
        std::printf("%s %.0f s%s", names[i], double(all[i]), i + 1 < Faults ? ", " : "\n");
    return all[Frozen] + all[InWall] + all[InCar] + all[Floats] == 0 && all[InOther] <= minutes * Squeezes &&
           longest < MostCompany && float(spins) * Rare <= minutes && lateChildren + runOver == 0;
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
            d = {agent->LaneIndex(), 0, {}};
        }
        if (agent->Vehicle().SpeedKph() / 3.6f < Stands) d.stood += passed, d.at = agent->object.Position();
        if (d.stood > longest.stood) longest = d;
    }
}

bool DriverDiaries::Tell() const
{
    bool fine = longest.stood <= LongestWait;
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
    std::printf("%.1f vehicles; the longest wait was %.0f s at %.0f %.0f\n", onRoad / double(seconds),
                double(longest.stood), double(longest.at.x), double(longest.at.z));
    return fine;
}

}
