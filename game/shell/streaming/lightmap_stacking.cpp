#include "game/shell/streaming/lightmap_stacking.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Streaming {

using Engine::Render::Lightmap, Engine::Render::Lightmaps;

COMPONENT(SupplementalGroundLightmaps)
COMPONENT(SupplementalBasementLightmaps)
COMPONENT(SupplementalUpperLightmaps)
COMPONENT(MobileBakedLighting)

namespace {

constexpr std::size_t Exterior = 3, WithGround = 5, WithBasement = 8, All = 11;    // lightmaps

bool AreAt(const std::vector<Lightmap>& maps, std::size_t first, const Textures& colours)
{
    for (std::size_t i = 0; i < colours.size(); i++)
        if (maps[first + i].colour.Get() != colours[i].Get()) return false;
    return true;
}

void Bind(const LightmapBinding& binding, std::size_t first)
{
    binding.renderer->lightmap = int(first) + binding.map;
    binding.renderer->lightmapScale = binding.scale;
    binding.renderer->lightmapOffset = binding.offset;
}

bool Fits(const LightmapBinding& binding, std::size_t maps)
{
    return binding.renderer && binding.map >= 0 && std::size_t(binding.map) < maps;
}

struct Block {
    const Textures &below, &colours, &directions;
    std::size_t first, end;
};

bool Stack(std::vector<Lightmap>& maps, const Block& block, const std::vector<LightmapBinding>& bindings)
{
    const std::size_t own = block.end - block.first, there = maps.size();
    if (block.below.size() != block.first || block.colours.size() != own || block.directions.size() != own)
        return false;
    const bool stacked = there == Exterior || there == WithGround || there == WithBasement || there == All;
    if (!stacked || there < block.first || !AreAt(maps, 0, block.below)) return false;
    if (there == block.first)
        for (std::size_t i = 0; i < own; i++) maps.push_back({block.colours[i], block.directions[i]});
    else if (!AreAt(maps, block.first, block.colours)) return false;
    for (const LightmapBinding& binding : bindings) {
        if (!Fits(binding, own)) return false;
        Bind(binding, block.first);
    }
    return true;
}

}

bool SupplementalGroundLightmaps::Apply()
{
    return bindings.size() == Bindings &&
           Stack(Lightmaps::Of(world).maps, {exteriorColors, interiorColors, interiorDirections, Exterior, WithGround},
                 bindings);
}

bool SupplementalBasementLightmaps::Apply()
{
    return !bindings.empty() &&
           Stack(Lightmaps::Of(world).maps, {baseColors, basementColors, basementDirections, WithGround, WithBasement},
                 bindings);
}

bool SupplementalUpperLightmaps::Apply()
{
    if (bindings.empty()) return false;
    auto& maps = Lightmaps::Of(world).maps;
    if (auto* ground = world.First<SupplementalGroundLightmaps>(); ground && maps.size() == Exterior) ground->Apply();
    if (auto* basement = world.First<SupplementalBasementLightmaps>(); basement && maps.size() == WithGround)
        basement->Apply();
    return Stack(maps, {baseColors, upperColors, upperDirections, WithBasement, All}, bindings);
}

bool MobileBakedLighting::Apply()
{
    if (colors.empty() || directions.size() != colors.size()) return false;
    const auto missing = [](const auto& texture) { return !texture; };
    const auto unfit = [&](const Binding& binding) { return !Fits(binding, colors.size()); };
    if (std::ranges::any_of(colors, missing) || std::ranges::any_of(bindings, unfit)) return false;
    std::vector<Lightmap> maps;
    for (std::size_t i = 0; i < colors.size(); i++) maps.push_back({colors[i], directions[i]});
    Lightmaps::Of(world).maps = std::move(maps);
    if (probes) Lightmaps::Of(world).probes = probes;
    for (const Binding& binding : bindings) Bind(binding, 0);
    return true;
}

}
