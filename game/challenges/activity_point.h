#pragma once

#include "engine/core/component.h"

#include <cstdint>
#include <string>
#include <vector>

namespace KelboGame::Challenges {

class BadmintonCourt;

enum class ActivityKind : std::int32_t { Circuit, Penalties, StuntRun, Badminton, Basketball };

/// A place in town that invites to a challenge.
class ActivityPoint final : public Engine::Component {
public:
    // set in the scene
    ActivityKind kind = ActivityKind::Circuit;
    std::string title;                     // also what the bank writes beside the coins
    float radius = 14;                     // metres
    Engine::Ref<Engine::Object> start;     // where he stands, looking at what he aims at
    Engine::Ref<Engine::Object> finish;    // the middle of the goal's line, looking into it; or of the hoop
    std::vector<Engine::Vec3> route;       // of a race, closed: the first is the line
    std::vector<Engine::Vec3> coins;       // that a stunt run picks up
    std::string opponentPrefab;            // the vehicle of his rival, by its id
    float opponentKph = 47;                // that one's, on the straights
    std::string ballPrefab, coinPrefab;    // templates, by their scenes
    std::vector<Engine::Ref<Engine::Object>> sportsPlayers;    // who stand about there
    Engine::Ref<BadmintonCourt> badminton;
    float gateWidth = 5;    // metres, to either side of the route
    int reward = 1500;      // coins, for a win, or for each goal, basket or pickup

    bool Driven() const { return kind == ActivityKind::Circuit || kind == ActivityKind::StuntRun; }

    FIELDS(ActivityPoint, kind, title, radius, start, finish, route, coins, opponentPrefab, opponentKph, ballPrefab,
           coinPrefab, sportsPlayers, badminton, gateWidth, reward)
};

}
