#pragma once

#include "game/town/world/city_map_data.h"

namespace KelboGame::Town {

/// Ways along the streets, read from the map's tables.
class CityRoadRouter {
public:
    static constexpr float FarthestRoad = 180;    // metres from either end of a way

    explicit CityRoadRouter(Engine::Asset<CityMapData> map) : map(std::move(map)) {}

    static Engine::Vec2 Project(Engine::Vec2 point, Engine::Vec2 a, Engine::Vec2 b);    // onto the line from a to b

    struct Nearest {
        std::int32_t edge = -1;
        Engine::Vec2 point;
        float distance = INFINITY;
    };
    Nearest NearestEdge(Engine::Vec2 point) const;

    struct Gaps {
        float start = 0, end = 0;    // metres off the road
    };
    /// False, and no points, when no road leads there. The list is the caller's, so that it can be used again.
    bool Route(Engine::Vec2 start, Engine::Vec2 end, std::vector<Engine::Vec2>& points, Gaps& gaps) const;

private:
    bool Follow(std::int32_t from, std::int32_t to, Engine::Vec2 end, std::vector<Engine::Vec2>& points) const;

    Engine::Asset<CityMapData> map;
};

}
