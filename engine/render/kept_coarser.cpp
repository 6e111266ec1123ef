#include "engine/render/kept_coarser.h"

#include <algorithm>

namespace Engine::Render {

KeptCoarser::KeptCoarser(const PieceMesh& mesh, bool apart)
    : layers(LayersOf(mesh)), corners(mesh.corners.size()), file("coarser", NameOf(mesh, apart))
{}

std::vector<std::uint8_t> KeptCoarser::LayersOf(const PieceMesh& mesh)
{
    std::vector<std::uint8_t> layers;
    for (const Corner& corner : mesh.corners)
        if (std::ranges::find(layers, corner.surface[0]) == layers.end()) layers.push_back(corner.surface[0]);
    return layers;
}

std::uint8_t KeptCoarser::Rank(std::uint8_t layer) const
{
    return std::uint8_t(std::ranges::find(layers, layer) - layers.begin());
}

std::uint64_t KeptCoarser::NameOf(const PieceMesh& mesh, bool apart) const
{
    std::vector<Corner> alike = mesh.corners;
    for (Corner& corner : alike) corner.surface[0] = Rank(corner.surface[0]);
    constexpr std::string_view rules = RULES;    // what the sources say that find them
    return Sum(Sum(Sum(apart, rules), alike), mesh.indices);
}

bool KeptCoarser::Take(PieceMesh& mesh) const
{
    const std::optional<std::string> text = file.Read();
    if (!text) return false;
    Numbers numbers{*text};
    mesh.corners.resize(corners + numbers.Count());
    numbers.Take(mesh.corners.data() + corners, mesh.corners.size() - corners);
    for (std::size_t i = corners; i < mesh.corners.size(); i++)
        mesh.corners[i].surface[0] = layers[mesh.corners[i].surface[0]];
    mesh.coarser.resize(numbers.Count());
    for (PieceMesh::Coarser& coarser : mesh.coarser) {
        numbers.Take(&coarser.from, 1);
        coarser.indices.resize(numbers.Count());
        numbers.Take(coarser.indices.data(), coarser.indices.size());
    }
    return true;
}

void KeptCoarser::Keep(const PieceMesh& mesh) const
{
    std::vector<Corner> added(mesh.corners.begin() + std::ptrdiff_t(corners), mesh.corners.end());
    for (Corner& corner : added) corner.surface[0] = Rank(corner.surface[0]);
    std::string text;
    const auto count = [&](std::size_t of) {
        const auto number = std::uint32_t(of);
        Put(text, &number, 1);
    };
    count(added.size()), Put(text, added.data(), added.size());
    count(mesh.coarser.size());
    for (const PieceMesh::Coarser& coarser : mesh.coarser) {
        Put(text, &coarser.from, 1);
        count(coarser.indices.size()), Put(text, coarser.indices.data(), coarser.indices.size());
    }
    file.Write(text);
}

}
