#include "game/vehicles/damage/glass_cracks.h"

#include "game/vehicles/damage/dented_panel.h"

namespace KelboGame::Vehicles {

using Engine::Vec3;

Engine::Render::MeshRef CrackedGlass(const Engine::Render::Mesh& pane, Vec3 strike, float reach)
{
    constexpr float Above = 0.0015f;    // metres before the glass
    auto mesh = std::make_shared<Engine::Render::Mesh>();
    mesh->name = "Cracks";
    const Vec3 middle = NearestOn(pane, pane.parts.at(0), strike, INFINITY).value_or(strike);
    Vec3 facing;
    for (std::size_t i = 0; i < pane.normals.size(); i++)
        facing += pane.normals[i] / (0.01f + Dot(pane.positions[i] - middle, pane.positions[i] - middle));
    const Engine::Quat level = Inverse(Engine::Look(facing));
    const float which = std::floor(std::fabs(Dot(middle, {37, 53, 71})));
    for (std::size_t i = 0; i < pane.positions.size(); i++) {
        const Vec3 off = pane.positions[i] - middle, flat = level * off;
        const float across = std::hypot(flat.x, flat.y);    // bent glass is as long as it is wide when flattened
        const float stretch = across > 0.001f ? Length(off) / across : 1;
        mesh->positions.push_back(pane.positions[i] + (pane.normals.empty() ? Vec3{} : pane.normals[i] * Above));
        mesh->uv.push_back({flat.x * stretch, flat.y * stretch});
        mesh->uv2.push_back({reach, which});
    }
    mesh->parts = pane.parts;
    mesh->Update();
    return mesh;
}

}
