#pragma once

#include "game/street/people/street_market_life.h"
#include "game/street/traffic/traffic_agent.h"

#include <array>
#include <map>

namespace KelboGame::Street {

/// What one sees who watches the people on foot.
class WalkerDiaries {
public:
    explicit WalkerDiaries(Engine::World& world) : world(world) {}

    void Turn();    // after each frame
    void Look(const CityPedestrians& people, double time, float passed);
    bool Tell() const;    // whether nothing was wrong

private:
    static constexpr std::size_t Window = 16;    // looks
    enum Fault { Frozen, InWall, InCar, InOther, Floats, Faults };
    struct Time {
        float seconds = 0;
        Engine::Vec3 at;    // the last place
    };
    struct Diary {
        Engine::Vec3 last, place, turnedAt;
        std::array<Time, Faults> faults;
        float heading = 0, turning = 0;             // degrees; the latter since the last look
        std::array<float, Window> turns{};          // in each of the last looks
        std::array<Engine::Vec3, Window> places;    // and where
        double since = 0;                           // he stands there
        int look = 0;                               // the last one at him
        bool fallen = false;
        float lingers = 0;    // seconds
        float way = 0;        // metres
        int spins = 0;
        float widest = 0;    // degrees
    };
    void Watch(const StreetPedestrian& one, const CityPedestrians& people, double time, float passed);
    bool Turns(Diary& diary, Engine::Vec3 at, bool dodges);    // on the spot
    bool Has(Fault fault, const StreetPedestrian& one, const CityPedestrians& people) const;

    Engine::World& world;
    std::map<const StreetPedestrian*, Diary> diaries;
    int looks = 0, out = 0, lateChildren = 0, runOver = 0;
    float seconds = 0, longest = 0;    // the latter beside the player
};

/// How long vehicles stand before the crossings.
class DriverDiaries {
public:
    explicit DriverDiaries(const CityTraffic& traffic) : traffic(traffic) {}

    void Look(float passed);
    bool Tell() const;

private:
    struct Diary {
        int lane = -1;
        float stood = 0;    // seconds on it
        Engine::Vec3 at;    // where he last stood
    };
    const CityTraffic& traffic;
    std::map<const TrafficAgent*, Diary> diaries;
    std::map<int, std::vector<float>> waits;    // at each junction, of those who crossed it
    Diary longest;
    float seconds = 0;
    double onRoad = 0;
};

}
