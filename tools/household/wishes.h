#pragma once

#include "engine/core/log.h"
#include "engine/navigation/navigation.h"
#include "game/family/household/family_life.h"

#include <map>

/// Tavren among his family: he walks about and stands in the way, as players do, takes what he is offered, and asks for
/// something every now and then. Counts what goes wrong.
class Wishes {
public:
    Wishes(Engine::World& world, KelboGame::Family::FamilyLife& life, float anHour);
    ~Wishes() { Engine::Log::sink = nullptr; }

    void Live();    // in each frame
    bool Sum() const;    // true when all went well

private:
    void Walk();
    void Answer();
    void Ask();
    void WatchTasks();
    void WatchCrowd();
    void Tell(const std::string& who, const std::string& what, Engine::Vec3 at) const;
    std::string Time() const;

    Engine::World& world;
    KelboGame::Family::FamilyLife& life;
    const double pause;    // game minutes between two wishes
    double next;

    Engine::Navigation::Path path;
    std::size_t corner = 0;
    double stands = 0, gotOn = 0, answers = 0, replans = 0;    // seconds: until when, since when, when, when
    Engine::Vec3 was;

    struct Watched {
        Engine::Vec3 at;
        double since = 0;
        std::string step;
        bool told = false;
    };
    std::map<std::string, Watched> watched;    // by member
    std::map<std::string, float> together;     // seconds that two stand in each other
    std::map<std::string, int> reasons;        // of failed tasks
    int asked = 0, obeyed = 0, refused = 0, stuck = 0, blocked = 0, crowded = 0;
};
