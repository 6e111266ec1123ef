#pragma once

#include "engine/data/asset.h"
#include "engine/maths/vector.h"

namespace KelboGame::Town {

/// A street between two nodes.
struct CityMapEdge {
    std::int32_t a = 0, b = 0;
    std::string name;

    FIELDS(CityMapEdge, a, b, name)
};

struct CityMapLocation {
    std::string id, title;
    std::string
        category;    // "Home", "Fuel", "Services", "Showrooms", "Activities", "Properties", "Shopping", "Waypoint"
    std::string icon;
    Engine::Vec2 position;

    FIELDS(CityMapLocation, id, title, category, icon, position)
};

/// The map of the town. All its points lie on the ground: x, and the world's z as y.
class CityMapData {
public:
    Engine::Vec2 worldMin;    // of the square that the picture covers
    float worldSize = 1400;
    std::vector<Engine::Vec2> nodes;
    std::vector<CityMapEdge> edges;
    std::vector<std::int32_t> nextHop;    // [from * nodes + to]: the node to go to first; below 0: there is no way
    std::vector<float> costs;             // the same for the length of the way in metres
    std::vector<CityMapLocation> locations;
    std::string atlas;    // the picture, which only the map's screen loads

    Engine::Vec2 WorldToUV(Engine::Vec2 world) const { return (world - worldMin) * (1 / worldSize); }
    Engine::Vec2 UVToWorld(Engine::Vec2 uv) const { return worldMin + uv * worldSize; }

    void Check();    // a file without both tables gets them here, for streets that lead both ways

    FIELDS(CityMapData, worldMin, worldSize, nodes, edges, nextHop, costs, locations, atlas)

private:
    void FindWays();
};

}
