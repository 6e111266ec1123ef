#pragma once

#include "engine/core/world.h"
#include "engine/data/asset.h"
#include "engine/render/texture.h"

namespace Engine::Render {

/// Light that was worked out ahead: its colours, and where it comes from.
struct Lightmap {
    Asset<Texture> colour, direction;
};

/// Those of all open scenes. Models say which one is theirs by its place in the list.
struct Lightmaps final : System {
    std::vector<Lightmap> maps;

    static Lightmaps& Of(World& world) { return world.Use<Lightmaps>(); }
};

}
