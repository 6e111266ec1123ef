/*
 * Adds up by model what the drawables of the last picture cost and lists the heaviest by
 * triangles.
 */
#include "tools/scene_view/contents.h"

#include "engine/render/drawable.h"

#include <algorithm>
#include <filesystem>
#include <map>

using namespace Engine::Render;

std::string Contents(Engine::World& world, std::size_t most)
{
    std::map<std::string, Drawable::Cost> parts;
    for (const Drawable* drawable : world.All<Drawable>()) {
        const Drawable::Cost cost = drawable->Costs();
        if (!cost.draws) continue;
        // Drawables without a model count under their object's name.
        Drawable::Cost& part = parts[drawable->model.empty() ? drawable->object.name : drawable->model];
        part.triangles += cost.triangles, part.draws += cost.draws;
    }
    std::vector<std::pair<unsigned, std::string>> sorted;
    for (const auto& [model, cost] : parts) sorted.emplace_back(cost.triangles, model);
    // Equal triangles are ordered by name.
    std::sort(sorted.rbegin(), sorted.rend());
    std::string all;
    // Whole paths stay the keys, so models with the same file name in different folders are listed
    // apart.
    for (std::size_t i = 0; i < std::min(sorted.size(), most); i++)
        all += " " + std::filesystem::path(sorted[i].second).filename().string() + " " +
               std::to_string(sorted[i].first) + "/" + std::to_string(parts[sorted[i].second].draws);
    return all;
}
