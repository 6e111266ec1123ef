#pragma once

#include "engine/maths/random.h"
#include "engine/navigation/navigation.h"
#include "game/base/life_budget.h"
#include "game/base/preparing.h"
#include "game/street/people/passing_vehicles.h"
#include "game/street/people/street_pedestrian.h"
#include "game/street/traffic/city_traffic.h"

namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::Street {

/// Fills the pavements round the player with small groups, who stroll, stop to chat and walk on. They come and go where
/// no camera looks.
class CityPedestrians final : public Engine::Component, public Preparing {
public:
    struct Route {    // both ends; which way leads there is found when somebody goes
        Engine::Vec3 from, to;

        FIELDS(Route, from, to)
    };

    // set in the scene
    std::vector<Route> routes;
    std::vector<std::string> templates;    // scenes of people
    Engine::Ref<Engine::Object> player;
    std::int32_t groupLimit = 17;

    int BudgetGroups() const;
    bool StartupReady() const;
    bool Ready() const override { return StartupReady(); }
    bool VisibleReady() const override { return !Live() || Made(); }    // they come out of sight, so nobody waits
    int ActiveGroups() const;
    bool ChildrenOut() const;    // at this hour

    // For those who belong to the street.
    const std::vector<Engine::Ref<StreetPedestrian>>& People() const { return people; }    // those in the pool too
    const std::vector<StreetPedestrian*>& Out() const { return out; }    // all who are about, at the market too
    void Join(StreetPedestrian& one) { out.push_back(&one); }
    void Leave(StreetPedestrian& one) { std::erase(out, &one); }
    bool IsRead() const;    // workers have the files of everybody whom one may meet
    /// Somebody new, who isn't in play yet. Who comes again from the same template wears something else.
    StreetPedestrian& Make(std::size_t number, int index, Engine::Object& below);
    CityTraffic* Traffic() const { return traffic.Get(); }    // none: no vehicles
    WalkerVoices* Voices() const { return voices.Get(); }
    void WalkRoundPlayer();    // as long as somebody asks for it
    PassingVehicles& Vehicles() { return *vehicles; }

    static constexpr int Order = 20;    // before those whom it leads
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Started() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    struct Group {
        std::vector<Engine::Ref<StreetPedestrian>> all;
        std::vector<Engine::Ref<StreetPedestrian>> members;    // those who are out; the first one leads
        std::vector<Engine::Vec3> spawnPoints;
        int route = 0;
        bool active = false, spawnAttempted = false;
        bool reverse = false;                                      // it walks towards `from`
        double pauseUntil = 0, nextGoal = 0, reactionUntil = 0;    // nextGoal is 0 when a new way begins
        float side = 1;                                            // -1: the first of the others walks on the left
        double turnedAt = 0;                                       // because nobody got on

        bool Made() const { return bool(all.back()); }
    };
    bool Made() const { return groups.size() >= std::size_t(BudgetGroups()) && !building; }

    // city_pedestrians.cpp: who is out
    void ChooseFirst();
    Engine::Sequence BuildPool();
    void MindHour();
    void SendHome(Group& group);
    void Think();
    void ShowFromAfar();
    void MeetCompany();
    void Spawn();
    bool ShouldBeHome(const Group& group) const;    // a child is still out with them
    bool Retire(Group& group);
    bool VisibleGroup(const Group& group) const;
    bool Seen(Engine::Vec3 place) const;    // somebody who stood there
    bool TryStart(Group& group);
    bool ChoosePlaces(Group& group, int route, bool ahead);
    bool Reachable(Engine::Vec3 from, Engine::Vec3 to);

    // city_pedestrians_groups.cpp: what they do
    void Lead(Group& group);
    bool MindFallen(Group& group);
    bool Pause(Group& group, const StreetPedestrian& leader);
    void ChooseContinuation(Group& group, const StreetPedestrian& leader);
    void TurnBackWhenStuck(Group& group, const StreetPedestrian& leader);
    void TakeSides(Group& group, const StreetPedestrian& leader);
    void SendOn(Group& group, StreetPedestrian& leader);
    Engine::Vec3 End(const Group& group) const;
    Engine::Vec3 Way(const Group& group) const;    // that leads there
    bool LetsThemCome(const Group& group, const StreetPedestrian& leader, const StreetPedestrian& one) const;

    Engine::Ref<CityTraffic> traffic;
    Engine::Ref<LifeBudget> budget;
    Engine::Ref<WalkerVoices> voices;
    Engine::Ref<Vehicles::InteriorAudio> walls;
    Engine::Ref<Family::FamilyLife> household;
    std::optional<PassingVehicles> vehicles;
    Onlookers onlookers;
    Engine::SeededRandom random{135};
    Engine::Navigation::Path spawnPath;

    std::vector<Engine::Ref<StreetPedestrian>> people;
    std::vector<Group> groups;
    std::vector<StreetPedestrian*> out;
    std::vector<int> copies;    // of each template
    std::size_t firstAppearance = 0, nextSpawnGroup = 0;
    bool started = false, building = false;
    double roundPlayerUntil = 0;    // game time
    double nextThink = 0;
    float hour = 0;    // of the last frame

public:
    FIELDS(CityPedestrians, routes, templates, player, groupLimit, BudgetGroups, ActiveGroups, StartupReady)
};

}
