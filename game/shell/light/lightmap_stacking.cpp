/*
 * Adds the lightmaps of the house's parts to the world's shared list and points their models at
 * them. Each component hands Stack its textures and the range they belong in; Stack checks what
 * lies below, appends the block or recognises it as already there, and then binds the models. The
 * order is fixed because a model stores an index into the whole list. Apply runs from Configure,
 * Enabled and Started, and a repeated run adds nothing but binds again.
 */
#include "game/shell/light/lightmap_stacking.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Shell {

using Engine::Render::Lightmap, Engine::Render::Lightmaps;

COMPONENT(SupplementalGroundLightmaps)
COMPONENT(SupplementalBasementLightmaps)
COMPONENT(SupplementalUpperLightmaps)

namespace {

// Running totals, so that each is the end of one block and the start of the next: ground takes 3
// and 4, basement 5 to 7, upper floors 8 to 10.
constexpr std::size_t Exterior = 3, WithGround = 5, WithBasement = 8, All = 11;    // lightmaps

// The list must reach at least to first plus the number of colours; Stack sees to that before it
// calls. Only colours are compared, by identity.
bool AreAt(const std::vector<Lightmap>& maps, std::size_t first, const Textures& colours)
{
    for (std::size_t i = 0; i < colours.size(); i++)
        if (maps[first + i].colour.Get() != colours[i].Get()) return false;
    return true;
}

// Holds references to the component's own textures, so it must not outlive the call that it is
// made for.
struct Block {
    const Textures &below, &colours, &directions;
    std::size_t first, end;
};

bool Stack(std::vector<Lightmap>& maps, const Block& block, const std::vector<LightmapBinding>& bindings)
{
    const std::size_t own = block.end - block.first, there = maps.size();
    if (block.below.size() != block.first || block.colours.size() != own || block.directions.size() != own)
        return false;
    // Any other length, such as 4 or 6, means that the list holds something that these blocks did
    // not put there.
    const bool stacked = there == Exterior || there == WithGround || there == WithBasement || there == All;
    if (!stacked || there < block.first || !AreAt(maps, 0, block.below)) return false;
    if (there == block.first)
        for (std::size_t i = 0; i < own; i++) maps.push_back({block.colours[i], block.directions[i]});
    else if (!AreAt(maps, block.first, block.colours)) return false;
    for (const LightmapBinding& binding : bindings) {
        if (!binding.Fits(own)) return false;
        // The binding counts within its own block: map 1 of the basement becomes lightmap 6.
        binding.Bind(block.first);
    }
    return true;
}

}

void SupplementalGroundLightmaps::Configure(Textures exterior, Textures colors, Textures directions,
                                            std::vector<Binding> receivers)
{
    exteriorColors = std::move(exterior);
    interiorColors = std::move(colors), interiorDirections = std::move(directions);
    bindings = std::move(receivers);
    Apply();
}

bool SupplementalGroundLightmaps::Apply()
{
    // The count is tested first, so with any number of bindings but 201 the list is not touched.
    return bindings.size() == Bindings &&
           Stack(Lightmaps::Of(world).maps, {exteriorColors, interiorColors, interiorDirections, Exterior, WithGround},
                 bindings);
}

void SupplementalBasementLightmaps::Configure(Textures existing, Textures colors, Textures directions,
                                              std::vector<Binding> receivers)
{
    baseColors = std::move(existing);
    basementColors = std::move(colors), basementDirections = std::move(directions);
    bindings = std::move(receivers);
    Apply();
}

bool SupplementalBasementLightmaps::Apply()
{
    return !bindings.empty() &&
           Stack(Lightmaps::Of(world).maps, {baseColors, basementColors, basementDirections, WithGround, WithBasement},
                 bindings);
}

void SupplementalUpperLightmaps::Configure(Textures existing, Textures colors, Textures directions,
                                           std::vector<Binding> receivers)
{
    baseColors = std::move(existing);
    upperColors = std::move(colors), upperDirections = std::move(directions);
    bindings = std::move(receivers);
    Apply();
}

bool SupplementalUpperLightmaps::Apply()
{
    if (bindings.empty()) return false;
    auto& maps = Lightmaps::Of(world).maps;
    // Maps is a reference, so the next test sees what this one added: ground takes the list from 3
    // to 5, then basement from 5 to 8. If a step fails, the length stays short and Stack refuses
    // the upper block.
    if (auto* ground = world.First<SupplementalGroundLightmaps>(); ground && maps.size() == Exterior) ground->Apply();
    if (auto* basement = world.First<SupplementalBasementLightmaps>(); basement && maps.size() == WithGround)
        basement->Apply();
    return Stack(maps, {baseColors, upperColors, upperDirections, WithBasement, All}, bindings);
}

}
