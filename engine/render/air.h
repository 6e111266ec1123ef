#pragma once

#include "engine/render/buildings.h"
#include "engine/render/gpu.h"
#include "engine/render/grading.h"
#include "engine/render/hours.h"
#include "engine/render/material.h"
#include "engine/render/render_profile.h"

namespace Engine::Render {

struct SunMaps;
class LampMap;

/// A lamp that burns, wherever it comes from.
struct Burning {
    Vec3 at;
    float reach;
    float3 colour;
    int room;
    float size = 1.6f;      // square metres: what is large never dazzles
    bool known = false;     // lightmaps and probes have its light already
    bool leads = false;     // it is taken before brighter ones
    bool street = false;    // the map of lamps has its light
    bool operator==(const Burning&) const = default;
};

/// Display values, which may exceed 1 for what shines, as light.
float3 Linear(Value shown);

/// What all surfaces around a place have in common. Whoever changes it stamps a new version on it.
struct Air {
    Hour hour;
    const SunMaps* maps = nullptr;
    const LampMap* streets = nullptr;
    const Buildings* buildings = nullptr;
    bool movers = false;    // somebody who moves casts a shadow
    std::vector<Burning> lamps;
    RenderProfile profile;
    std::uint32_t version = 0;
};

/// How a camera shows the light of that hour; for surfaces and skies.
void Grade(F::MaterialInstance& surface, const Hour& hour, const Finish& finish);
void Haze(F::MaterialInstance& surface, const Hour& hour, const Finish& finish);    // not for skies

/// Where a surface stands in that air: in the light of its room or of the open (who walks through a door has a share of
/// both), and of the lamps that reach it.
struct Spot {
    int room;
    float inside;
    const Arriving& arriving;
    const Box& box;
    bool baked;     // it has a lightmap
    bool person;    // whose face one wants to see
};
void Dress(F::MaterialInstance& surface, const Air& air, const Spot& spot);

/// What a small thing there gets from all sides on average, lamps of the scene left out.
float3 AllAround(const Air& air, const Arriving& arriving, int room);
float3 FromLamps(const Air& air, const Arriving& arriving, int room, const Box& box);    // and what those add
bool HasSun(const Air& air, int room);

}
