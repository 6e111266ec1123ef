/*
 * Puts a scene's baked lightmaps in place of the world's whole list and points the bound models at
 * them. All checks come before the first write, so a refused call leaves list and models as they
 * were. A successful one also removes whatever was stacked onto the old list.
 */
#include "game/shell/light/mobile_baked_lighting.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Shell {

using Engine::Render::Lightmap, Engine::Render::Lightmaps;

COMPONENT(MobileBakedLighting)

void LightmapBinding::Bind(std::size_t first) const
{
    // The model keeps an index into the whole list, so first shifts the component's own count to
    // where its block begins.
    renderer->lightmap = int(first) + map;
    renderer->lightmapScale = scale;
    renderer->lightmapOffset = offset;
}

bool MobileBakedLighting::Apply()
{
    if (colors.empty() || directions.size() != colors.size()) return false;
    const auto missing = [](const auto& texture) { return !texture; };
    const auto unfit = [&](const LightmapBinding& binding) { return !binding.Fits(colors.size()); };
    if (std::ranges::any_of(colors, missing) || std::ranges::any_of(bindings, unfit)) return false;
    std::vector<Lightmap> maps;
    for (std::size_t i = 0; i < colors.size(); i++) maps.push_back({colors[i], directions[i]});
    Lightmaps::Of(world).maps = std::move(maps);
    for (const LightmapBinding& binding : bindings) binding.Bind();
    return true;
}

}
