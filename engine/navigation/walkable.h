#pragma once

#include "engine/data/asset.h"

#include <cstdint>

namespace Engine::Navigation {

/// What the bake writes: regions, and a mesh in the library's own format.
struct Walkable {
    struct Region {
        std::string name;    // the first one has none: it is always open
        std::uint32_t areas = 1;
        bool open = true;

        FIELDS(Region, name, areas, open)
    };
    std::vector<Region> regions;    // the mesh refers to them by their number
    std::string mesh;

    std::string Text() const;    // of the file
};

}

/// A line of JSON, then the mesh.
template<> struct Engine::AssetFile<Engine::Navigation::Walkable> {
    static constexpr const char* Ending = ".walkable";
    static Navigation::Walkable Read(const std::string& text, const std::string& file);
};
