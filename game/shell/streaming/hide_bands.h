#pragma once

#include "engine/render/model.h"

#include <array>

/// From how far away small things outdoors are only specks, and need not be drawn.
namespace KelboGame::Streaming {

inline constexpr float LeastRadius = 0.01f, MostRadius = 35;    // metres; what is larger always shows

inline const std::array<float, 5>& HideDistances(int tier)    // metres, where the bands begin
{
    static constexpr std::array Low{35.f, 65.f, 75.f, 220.f, 550.f}, Usual{55.f, 95.f, 115.f, 260.f, 550.f};
    return tier == 0 ? Low : Usual;
}

/// What grass wears. It ends where it has faded out, however large a patch is.
inline constexpr std::string_view GrassSurface = "Kelbo/Environment/Imported Grass 34";

inline bool IsGrass(const Engine::Render::Model& model)
{
    const Engine::Render::ModelFile* file = model.File();
    return file && std::ranges::count(file->materials, GrassSurface, &Engine::Render::ModelFile::Material::name) > 0;
}

/// The first band in which a thing of that size is hidden.
inline int HideBand(const Engine::Render::Model& model, float radius)
{
    return radius < 0.7f ? 1 : IsGrass(model) ? 2 : radius < 3 ? 3 : radius < 12 ? 4 : 5;
}

}
