#include "game/vehicles/lights/road_light.h"

#include "engine/core/log.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Render::MadeModel;

int RoadLight::Take(bool traffic)
{
    if (traffic && std::ranges::count(owners, Owner::Traffic) >= ForTraffic) return -1;
    const auto free = std::ranges::find(owners, Owner::None);
    if (free == owners.end()) return -1;
    *free = traffic ? Owner::Traffic : Owner::Other;
    return int(free - owners.begin());
}

void RoadLight::Give(int place)
{
    owners[std::size_t(place)] = Owner::None;
    if (sheet) Write(place, {});
}

bool RoadLight::TakeHalo()
{
    if (halos >= ForTraffic) return false;
    halos++;
    return true;
}

void RoadLight::Lay(int place, const Pool& pool)
{
    if (sheet || Make()) Write(place, pool);
}

void RoadLight::Write(int place, const Pool& pool)
{
    Render::Mesh& mesh = *sheet->mesh;
    const std::size_t first = std::size_t(place) * pool.size();
    for (std::size_t i = 0; i < pool.size(); i++) {
        mesh.positions[first + i] = pool[i].at;
        mesh.colours[first + i][3] = std::uint8_t(255 * Hold01(pool[i].strength));
    }
    changed = true;
}

bool RoadLight::Make()
{
    const auto film = Load<Render::Film>("Lighting/HeadlightPool");
    if (!film) return false;
    auto mesh = std::make_shared<Render::Mesh>();
    mesh->name = "Light of headlamps";
    mesh->parts.resize(1);
    for (std::uint32_t i = 0; i < Places * Rows * 2; i += 2) {
        const float along = float(i / 2 % Rows) / (Rows - 1);
        mesh->uv.push_back({0, along}), mesh->uv.push_back({1, along});
        if (i / 2 % Rows + 1 < Rows)
            mesh->parts[0].insert(mesh->parts[0].end(), {i, i + 2, i + 1, i + 2, i + 3, i + 1});
    }
    mesh->positions.resize(mesh->uv.size());
    mesh->colours.resize(mesh->uv.size(), {255, 255, 255, 0});
    mesh->Update();
    sheet = world.Create("Light on the road").Add<MadeModel>();
    sheet->mesh = mesh, sheet->film = film, sheet->castsShadow = false;
    return true;
}

/// After all vehicles have moved.
void RoadLight::Animate()
{
    if (!std::exchange(changed, false) || !sheet) return;
    Render::Mesh& mesh = *sheet->mesh;
    Vec3 low = One * INFINITY, high = -low;
    for (std::size_t i = 0; i < mesh.positions.size(); i++)
        if (mesh.colours[i][3]) low = Least(low, mesh.positions[i]), high = Most(high, mesh.positions[i]);
    sheet->hidden = low.x > high.x;
    if (!sheet->hidden) mesh.Update(Between(low, high));
}

}
