#include "game/vehicles/tyres/tyre_marks.h"

#include "engine/core/marker.h"

namespace KelboGame::Vehicles {

using namespace Engine;

void TyreMarks::Begin(Object& object, const Asset<Render::Film>& film, int capacity)
{
    const auto pieces = std::size_t(capacity), corners = pieces * 4;
    auto mesh = std::make_shared<Render::Mesh>();
    mesh->name = "Bounded fading tyre ribbons";
    mesh->positions.resize(corners), mesh->uv.resize(corners), mesh->uv2.resize(corners), mesh->colours.resize(corners);
    std::vector<std::uint32_t>& triangles = mesh->parts.emplace_back();
    for (std::uint32_t i = 0; i < corners; i += 4)
        triangles.insert(triangles.end(), {i, i + 2, i + 1, i + 2, i + 3, i + 1});
    mesh->Update();
    fades.assign(pieces, 0);
    model = object.Add<Render::MadeModel>();
    model->mesh = mesh, model->film = film, model->hidden = true, model->castsShadow = false;
}

void TyreMarks::Add(const Piece& piece)
{
    Render::Mesh& mesh = *model->mesh;
    const std::size_t first = oldest * 4;
    for (std::size_t i = 0; i < 4; i++) {
        mesh.positions[first + i] = piece.corners[i];
        mesh.uv[first + i] = {i % 2 ? piece.across.y : piece.across.x, i < 2 ? piece.along.x : piece.along.y};
        mesh.uv2[first + i] = {float(Now()), piece.lasts};
        mesh.colours[first + i] = piece.colour;
    }
    fades[oldest] = Now() + double(piece.lasts);
    visibleUntil = std::max(visibleUntil, fades[oldest]);
    oldest = (oldest + 1) % fades.size();
    written++;
    changed = true;
}

void TyreMarks::Show()
{
    model->hidden = Now() >= visibleUntil;
    if (!std::exchange(changed, false)) return;
    const Marker timing("Kelbo.TyreEffects.MeshUpload");
    model->mesh->Update(Bounds());
}

void TyreMarks::Hide()
{
    visibleUntil = 0;
    if (model) model->hidden = true;
}

int TyreMarks::Live() const
{
    return model ? int(std::ranges::count_if(fades, [now = Now()](double until) { return until > now; })) : 0;
}

Box TyreMarks::Bounds() const
{
    const std::vector<Vec3>& corners = model->mesh->positions;
    Vec3 low = One * INFINITY, high = -low;
    for (std::size_t i = 0; i < corners.size(); i++)
        if (fades[i / 4] > Now()) low = Least(low, corners[i]), high = Most(high, corners[i]);
    return Between(low, high);
}

}
