#include "game/street/traffic/city_traffic.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/reading.h"
#include "game/base/loading.h"
#include "game/base/mobile_device_quality.h"
#include "game/family/pet/family_pet.h"
#include "game/street/traffic/driver_voices.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_appearance.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/interior_audio.h"

/// Who is on the road, and how many.
namespace KelboGame::Street {

using namespace Engine;
using Town::TrafficLane;

COMPONENT(CityTraffic)

namespace {

constexpr int Limits[] = {25, 28, 30};    // vehicles on devices of each tier
constexpr int Least = 4;

// seconds
constexpr double BetweenSpawns = 0.14, BetweenChecks = 0.2, BetweenDensities = 2, BetweenLooks = 0.1;

// metres
constexpr float NearestSpawn = 26, ShortestLane = 22, FromLaneEnds = 6, BetweenAgents = 11;
constexpr float Kerb = 0.25f, Dropped = 0.09f;
constexpr float StrandedBeyond = 45, SurplusBeyond = 60;
constexpr float HeardIndoors = 15;    // farther off one hears that they drive, but not how
constexpr int Tries = 65;
constexpr int Jam = 2;                 // vehicles that wait for one junction
constexpr int Column = 4;              // vehicles on one lane: the next one would queue at its end
constexpr int JamBeforePlayer = 1;     // where he drives to: he would wait behind them all
constexpr int MadeWhileLoading = 7;    // vehicles a frame

float Density(const std::string& lane)
{
    static constexpr std::pair<const char*, float> words[] = {
        {"City inner", 1.f}, {"City middle", 1.f}, {"City approach", 1.f}, {"city entrance", 1.f}, {"arterial", 0.82f},
        {"bypass", 0.82f},   {"Society", 0.82f},   {"perimeter", 0.56f},   {"residential", 0.56f}};
    for (const auto& [word, density] : words)
        if (lane.find(word) != lane.npos) return density;
    return 0.72f;
}

}

void CityTraffic::Created()
{
    lanes = Load<Town::TrafficNetwork>(network);
    chance = SeededRandom(seed);
    if (!lanes || lanes->lanes.empty() || !player || carTemplates.empty()) return SetEnabled(false);
    for (const TrafficLane& lane : lanes->lanes) densities.push_back(Density(lane.name));
    leases.resize(std::size_t(lanes->junctionCount));
    const Platform::Facts& device = Platform::Device::Of(world);
    using Quality = MobileDeviceQuality;
    allocateOnSpawn = Quality::UseBasicHardwareProfile(Quality::MemoryMb(), device.gpu, device.android);
}

void CityTraffic::Started()
{
    budget = world.First<LifeBudget>(), voices = world.First<DriverVoices>();
    walls = world.First<Vehicles::InteriorAudio>(), pet = world.First<Family::FamilyPet>();
    target = BudgetPopulation();
    for (const auto* names : {&carTemplates, &bikeTemplates, &driverTemplates, &riderTemplates})
        for (const std::string& name : *names) Render::AreRead(world.scenes.Template(name));    // sets workers to it
}

void CityTraffic::Enabled() { nextRetire = nextSpawn = Clock().Now(); }

void CityTraffic::Disabled()
{
    zones.clear();
    for (const auto& agent : agents)
        if (agent && agent->object.InPlay()) agent->PrepareForPool(), agent->object.SetActive(false);
    for (Lease& lease : leases) lease.owner = {};
}

int CityTraffic::ActiveCount() const
{
    return int(std::ranges::count_if(agents, [](const auto& agent) { return agent->object.InPlay(); }));
}

int CityTraffic::BudgetPopulation() const
{
    const int tier = budget ? budget->Tier() : -1;
    return tier < 0 ? population : std::min(population, Limits[std::clamp(tier, 0, 2)]);
}

float CityTraffic::DensityAt(Vec3 place) const
{
    const int lane = NearestLane(place);
    return lane < 0 ? Density("") : densities[std::size_t(lane)];
}

int CityTraffic::NearestLane(Vec3 place) const
{
    float best = INFINITY;
    int nearest = -1;
    for (std::size_t i = 0; i < lanes->lanes.size(); i++) {
        const std::vector<Vec3>& points = lanes->lanes[i].points;
        for (std::size_t k = 1; k < points.size(); k++) {
            const Vec3 way = points[k] - points[k - 1];
            const float share = Hold01(Dot(place - points[k - 1], way) / std::max(Dot(way, way), 0.001f));
            const float distance = Distance(place, points[k - 1] + way * share);
            if (distance < best) best = distance, nearest = int(i);
        }
    }
    return nearest;
}

bool CityTraffic::Made() const
{
    const int wanted = BudgetPopulation();
    return int(slots.size()) >= wanted && (allocateOnSpawn || int(agents.size()) >= wanted);
}

/// The first vehicles have come, or there is no room for them.
bool CityTraffic::Ready() const
{
    if (!Live()) return true;
    if (!Made() || (spawnEnabled && attempts < BudgetPopulation() && ActiveCount() < target)) return false;
    return std::ranges::all_of(agents, [](const auto& agent) { return !agent->object.InPlay() || agent->Seated(); });
}

void CityTraffic::Frame()
{
    const Marker timing("Kelbo.Traffic.Population");
    if (Clock().scale <= 0) return;
    const double now = Clock().Now();
    if (now >= nextLook) nextLook = now + BetweenLooks, RestUnnoticed(), ShowFromAfar();
    if (!zones.empty()) return;
    if (now >= nextDensity) {
        nextDensity = now + BetweenDensities;
        const int most = BudgetPopulation(), wanted = Whole(DensityAt(player->Position()) * float(most));
        target = std::min(std::max(wanted, Least), most);
        const int lane = NearestLane(player->Position());
        playersJunction = lane < 0 ? -1 : Lane(PastCorner(lane)).end;
    }
    PrepareSlots();
    if (!allocateOnSpawn && agents.size() < slots.size()) {    // a few a frame, until all are there
        for (int i = Loading ? MadeWhileLoading : 1; i > 0 && agents.size() < slots.size(); i--)
            Materialize(slots[agents.size()]);
        return;
    }
    const bool retires = now >= nextRetire, spawns = spawnEnabled && now >= nextSpawn && ActiveCount() < target;
    if (retires || spawns) onlookers.Look(world);
    if (retires) nextRetire = now + BetweenChecks, Retire();
    if (spawns) nextSpawn = now + BetweenSpawns, Spawn();
}

void CityTraffic::PrepareSlots()
{
    while (int(slots.size()) < BudgetPopulation()) {
        const float count = float(slots.size());
        const int bikes = int(bikeFraction * count);
        const bool bike = !bikeTemplates.empty() && bikes < int(bikeFraction * (count + 1));
        const std::vector<std::string>& templates = bike ? bikeTemplates : carTemplates;
        const int variant = bike ? bikes : int(slots.size()) - bikes;
        slots.push_back({templates[std::size_t(variant) % templates.size()],
                         bike ? riderTemplates : driverTemplates,
                         variant,
                         chance.Next(),
                         {}});
    }
}

TrafficAgent& CityTraffic::Materialize(Slot& slot)
{
    if (slot.agent) return *slot.agent;
    Object& made = world.Copy(world.scenes.Template(slot.vehicle), &object);
    made.name += " " + std::to_string(agents.size());
    TrafficAgent& agent = *made.Get<TrafficAgent>();
    agent.Initialize(*this, int(&slot - slots.data()), slot.agentSeed);
    if (auto* appearance = made.Get<TrafficAppearance>()) appearance->Apply(slot.variant);
    agent.InstallOccupants(slot.people, slot.variant);
    agents.push_back(agent);
    slot.agent = agent;
    return agent;
}

void CityTraffic::Retire()
{
    int surplus = ActiveCount() - target;
    for (const auto& agent : agents) {
        if (!agent->object.InPlay()) continue;
        const Vec3 at = agent->object.Position();
        const float distance = Distance(at, player->Position());
        const bool due = distance > retireRadius || (distance > StrandedBeyond && agent->Stranded()) ||
                         (distance > SurplusBeyond && surplus > 0);
        const auto seen = [this, &agent](Vec3 place) { return Visible(place, agent->length); };
        if (!due || seen(at) || agent->AnyFallen(seen)) continue;
        Release(*agent);
        agent->PrepareForPool();
        agent->object.SetActive(false);
        if (auto* damage = agent->object.Get<Vehicles::VehicleDamage>()) damage->ReleasePooledMeshes();
        surplus--, recycled++;
    }
}

void CityTraffic::Spawn()
{
    for (std::size_t i = 0; i < slots.size(); i++) {
        nextSlot = (nextSlot + 1) % slots.size();
        Slot& slot = slots[nextSlot];
        if (slot.agent && slot.agent->object.InPlay()) continue;
        if (!Materialize(slot).IsRead()) return;    // it comes when workers have read its models
        attempts++;
        TrySpawn(*slot.agent);
        return;
    }
}

void CityTraffic::TrySpawn(TrafficAgent& agent)
{
    for (int i = 0; i < Tries; i++) {
        const int lane = chance.Below(int(lanes->lanes.size()));
        const float length = Lane(lane).Length();
        if (length < ShortestLane || chance.Share() > densities[std::size_t(lane)] || Jammed(lane)) continue;
        const float progress = (length - 2 * FromLaneEnds) * float(chance.Share()) + FromLaneEnds;
        const TrafficLane::Spot spot = Lane(lane).Sample(progress);
        const float distance = Distance(spot.point, player->Position());
        if (distance < NearestSpawn || distance > spawnRadius || InWorkZone(spot.point)) continue;
        const Place place{spot.point, Engine::Look(spot.forward)};
        if (Visible(spot.point, agent.length) || !ClearSpawn(place, agent)) continue;

        agent.object.SetPlace({place.position + Up * Dropped, place.rotation});
        agent.object.SetActive(true);
        spawned++;
        return agent.Begin(lane, progress);
    }
}

/// At a corner of the map nobody can turn elsewhere.
int CityTraffic::PastCorner(int lane) const { return Lane(lane).next.size() == 1 ? Lane(lane).next[0] : lane; }

/// Only one crosses a junction at a time: whoever came there, too, would make all of them wait longer.
bool CityTraffic::Jammed(int lane) const
{
    const int last = PastCorner(lane);
    int waiting = 0, coming = 0;
    for (const auto& agent : agents) {
        if (!agent->object.InPlay()) continue;
        const bool there = agent->LaneIndex() == lane || agent->LaneIndex() == last;
        if (there && ++coming >= Column) return true;
        if (!agent->Waits()) continue;
        if (there) return true;
        waiting += Lane(agent->LaneIndex()).end == Lane(last).end;
    }
    return waiting >= (Lane(last).end == playersJunction ? JamBeforePlayer : Jam);
}

bool CityTraffic::ClearSpawn(const Place& place, const TrafficAgent& size) const
{
    for (const auto& agent : agents)
        if (agent->object.InPlay() && Distance(agent->object.Position(), place.position) < BetweenAgents) return false;
    const auto stands = [&](const Physics::Collider& collider) {
        const Box bounds = collider.Bounds();
        return bounds.centre.y + bounds.half.y >= place.position.y + Kerb;
    };
    const Vec3 half{size.width * 0.55f, 0.6f, size.length * 0.55f + 3};
    return Physics::Space::Of(world).Free(Physics::Volume::Box({place.position + Up * 0.95f, place.rotation}, half),
                                          {Physics::AllLayers, false, stands});
}

/// Indoors hardly any of them is seen or heard.
void CityTraffic::RestUnnoticed()
{
    const bool indoors = zones.empty() && walls && walls->ExteriorGain() < Muffled;
    for (const auto& agent : agents) {
        if (!agent->object.InPlay()) continue;
        const auto far = [&] { return Distance(agent->object.Position(), player->Position()) > HeardIndoors; };
        agent->Coast(indoors && far() && !agent->Shows());
    }
}

/// Whoever is far from all cameras shows less of himself.
void CityTraffic::ShowFromAfar()
{
    const std::vector<Vec3> eyes = Render::Camera::Eyes(world);
    for (const auto& agent : agents) {
        if (!agent->object.InPlay()) continue;
        float nearest = eyes.empty() ? 0 : INFINITY;
        for (const Vec3 eye : eyes) nearest = std::min(nearest, Distance(eye, agent->object.Position()));
        agent->SeenFrom(nearest);
    }
}

}
