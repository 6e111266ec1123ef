#pragma once

#include "game/town/world/city_map_data.h"

#include <optional>

namespace KelboGame::Town {

/// Which places the radar shows, and where: near ones at their place, far ones at the rim, none on top of another.
/// Its unit is a metre times the scale; y points north.
class CityRadarLayout {
public:
    static constexpr float Rim = 80, Spacing = 23;

    struct Marker {
        bool visible = false;
        bool edge = false;                // the place lies beyond the rim
        Engine::Vec2 position, anchor;    // of the pin, and of the place or its bearing
        float alpha = 0;

        bool operator==(const Marker&) const = default;
    };
    std::vector<Marker> markers;    // one for each location of the map

    explicit CityRadarLayout(Engine::Asset<CityMapData> map);
    void Update(Engine::Vec2 centre, float scale, const CityMapLocation* destination);    // which has a mark of its own

private:
    struct Inputs {
        Engine::Vec2 centre;
        float scale = 0;
        std::string destination;
        std::optional<Engine::Vec2> selected;
    };

    float Rank(std::size_t location, float scale) const;
    bool NearestOfItsIcon(std::size_t location) const;
    bool Free(Engine::Vec2 place, const Engine::Vec2* selected) const;
    void Place(std::size_t location, const Engine::Vec2* selected, float fadeEnd);

    Engine::Asset<CityMapData> map;
    std::vector<std::size_t> order;
    std::vector<float> distances, ranks;    // metres from the centre
    Inputs previous;
    bool valid = false;
};

}
