#pragma once

#include "game/challenges/activity_point.h"

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Challenges {

/// Vehicles that somebody has left where a sport is played stand behind the players until this ends.
class ClearedGround {
public:
    explicit ClearedGround(const ActivityPoint& spot);
    ~ClearedGround();
    ClearedGround(const ClearedGround&) = delete;

private:
    struct Moved {
        Engine::Ref<Vehicles::CityVehicle> vehicle;
        Engine::Place from;
    };
    std::vector<Moved> moved;
};

}
