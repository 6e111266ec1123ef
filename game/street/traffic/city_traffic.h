#pragma once

#include "engine/audio/clip.h"
#include "engine/maths/bounds.h"
#include "engine/maths/random.h"
#include "game/base/life_budget.h"
#include "game/base/preparing.h"
#include "game/street/traffic/onlookers.h"
#include "game/town/work_zones.h"
#include "game/town/world/traffic_network.h"

namespace KelboGame::Family {
class FamilyPet;
}
namespace KelboGame::Vehicles {
class InteriorAudio;
}

namespace KelboGame::Street {

class DriverVoices;
class TrafficAgent;

/// Keeps vehicles on the roads round the player: they come and go where no camera looks. What several of them must agree
/// on is here too: junctions, horns, and places where the street stands still.
class CityTraffic final : public Engine::Component, public Preparing, public Town::WorkZones {
public:
    // set in the scene
    std::string network = "town/traffic";
    std::vector<std::string> carTemplates, bikeTemplates;        // scenes of vehicles
    std::vector<std::string> driverTemplates, riderTemplates;    // and of people in and on them
    Engine::Ref<Engine::Object> player;
    std::int32_t population = 44;                   // vehicles at most
    float bikeFraction = 0.2f;                      // of them are two-wheelers
    float spawnRadius = 165, retireRadius = 240;    // metres from the player
    std::int32_t seed = 130;
    bool spawnEnabled = true;
    Engine::Asset<Engine::Audio::Clip> hornClip;

    const Town::TrafficLane& Lane(int lane) const { return lanes->lanes[std::size_t(lane)]; }
    const std::vector<Engine::Ref<TrafficAgent>>& Agents() const { return agents; }    // those in the pool too
    int ActiveCount() const;
    int TargetPopulation() const { return target; }
    int Spawned() const { return spawned; }    // so far
    int Recycled() const { return recycled; }
    int BudgetPopulation() const;
    float DensityAt(Engine::Vec3 place) const;    // of the nearest lane, 0 to 1
    bool Ready() const override;
    bool VisibleReady() const override
    {
        return !Live() || Made();
    }    // they come out of sight, so nobody waits for them

    // For the agents. A junction belongs to one of them at a time.
    bool Reserve(int junction, TrafficAgent& agent);
    void Release(const TrafficAgent& agent);
    int ChooseExit(int lane, Engine::SeededRandom& chance) const;    // -1: the lane leads nowhere
    bool Jammed(int lane) const;                                     // others queue there
    bool CanSoundHorn(Engine::Vec3 at);                              // and then nobody else for a moment
    DriverVoices* Voices() const { return voices.Get(); }
    Family::FamilyPet* Pet() const { return pet.Get(); }

    void HoldCinematic(const Zone& zone) override;
    void ReleaseCinematic(const Zone& zone) override;
    std::size_t WorkZoneCount() const { return zones.size(); }
    bool InWorkZone(Engine::Vec3 at) const;
    float WorkZoneClearance(Engine::Vec3 at, Engine::Vec3 forward) const;    // metres ahead; infinite: none

    static constexpr float Muffled = 0.2f;    // the gain of the street's sounds below which one hears only what is near
    static constexpr int Order = -220;        // before the agents
    void Created() override;
    void Started() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    struct Slot {
        const std::string& vehicle;
        const std::vector<std::string>& people;
        int variant;    // counts vehicles of its kind
        std::int32_t agentSeed;
        Engine::Ref<TrafficAgent> agent;    // once it was made
    };
    struct Lease {
        Engine::Ref<TrafficAgent> owner;
        double expires = 0;
    };

    int NearestLane(Engine::Vec3 place) const;    // -1: there is none
    int PastCorner(int lane) const;
    bool Made() const;    // all that the device may have
    void PrepareSlots();
    TrafficAgent& Materialize(Slot& slot);
    void Retire();
    void Spawn();
    void TrySpawn(TrafficAgent& agent);
    bool ClearSpawn(const Engine::Place& place, const TrafficAgent& size) const;
    void ShowFromAfar();
    void RestUnnoticed();

    bool Visible(Engine::Vec3 point, float size) const { return onlookers.See(point + Engine::Up, size / 2); }
    bool FirstOnLane(const TrafficAgent& agent) const;
    bool ExitAvailable(const TrafficAgent& agent) const;
    bool GoesFirst(int junction, const TrafficAgent& other, const TrafficAgent& asking) const;

    Engine::Asset<Town::TrafficNetwork> lanes;
    std::vector<float> densities;    // of the lanes
    Engine::Ref<LifeBudget> budget;
    Engine::Ref<DriverVoices> voices;
    Engine::Ref<Vehicles::InteriorAudio> walls;
    Engine::Ref<Family::FamilyPet> pet;
    bool allocateOnSpawn = false;    // weak devices make each vehicle when it first drives

    std::vector<Slot> slots;
    std::vector<Engine::Ref<TrafficAgent>> agents;
    std::vector<Lease> leases;    // of the junctions
    std::vector<const Zone*> zones;
    Onlookers onlookers;
    Engine::SeededRandom chance{0};
    int target = 0;
    int playersJunction = -1;    // that the player's lane leads to
    std::size_t nextSlot = 0;
    int attempts = 0, spawned = 0, recycled = 0;
    double nextSpawn = 0, nextDensity = 0, nextHorn = 0, nextRetire = 0, nextLook = 0;

public:
    FIELDS(CityTraffic, network, carTemplates, bikeTemplates, driverTemplates, riderTemplates, player, population,
           bikeFraction, spawnRadius, retireRadius, seed, spawnEnabled, hornClip, ActiveCount, TargetPopulation)
};

}
