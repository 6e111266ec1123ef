#pragma once

#include "engine/core/world.h"
#include "engine/data/asset.h"

namespace Engine::Render {

/// A picture of light stays in its file until something is drawn with it.
struct LightPicture {
    std::string file;
};

/// Light that was worked out ahead, as the surfaces of a model receive it. Everything stands as a square root.
struct Lightmap {
    Asset<LightPicture> colour;       // daylight / 2; then lamplight / 4
    Asset<LightPicture> direction;    // from where most daylight comes, (d + 1) / 2; then how much of it
};

/// Those of all open scenes. Models say which one is theirs by its place in the list.
struct Lightmaps final : System {
    std::vector<Lightmap> maps;

    static Lightmaps& Of(World& world) { return world.Use<Lightmaps>(); }
};

}

template<> struct Engine::AssetFile<Engine::Render::LightPicture> {
    static constexpr const char* Ending = ".png";
    static Render::LightPicture Open(const std::string& file) { return {file}; }
};
