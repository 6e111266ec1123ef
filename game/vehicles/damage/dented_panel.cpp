#include "game/vehicles/damage/dented_panel.h"

namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;

namespace {

constexpr float Crumples = 0.3f;    // strength above which the metal folds, and how much
const Vec3 Folds{31, 19, 23};       // radians a metre

Vec3 NearestOnEdge(Vec3 a, Vec3 b, Vec3 point)
{
    const Vec3 edge = b - a;
    const float length = Dot(edge, edge);
    return length > 0 ? a + edge * Hold01(Dot(point - a, edge) / length) : a;
}

Vec3 NearestOnTriangle(Vec3 a, Vec3 b, Vec3 c, Vec3 normal, Vec3 point)
{
    const Vec3 below = point - normal * (Dot(point - a, normal) / Dot(normal, normal));
    const auto inside = [&](Vec3 from, Vec3 to) { return Dot(normal, Cross(to - from, below - from)) >= 0; };
    if (inside(a, b) && inside(b, c) && inside(c, a)) return below;
    Vec3 best = NearestOnEdge(a, b, point);
    for (const Vec3 other : {NearestOnEdge(b, c, point), NearestOnEdge(c, a, point)})
        if (Distance(other, point) < Distance(best, point)) best = other;
    return best;
}

}

DentedPanel::DentedPanel(const Engine::Render::Mesh& whole, const Engine::Affine& toVehicle)
    : mesh(std::make_shared<Engine::Render::Mesh>(whole)),
      toVehicle(toVehicle),
      back(Inverse(toVehicle)),
      rest(whole.positions),
      normals(whole.normals),
      facing(Facing())
{
    if (normals.size() == rest.size()) return;
    normals = facing;
    for (Vec3& normal : normals) normal = Normal(normal);
}

bool DentedPanel::Dent(const VehicleDent& dent, float deepest)
{
    const float reach = dent.radius * dent.radius;
    bool moved = false;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Vec3 at = toVehicle.Point(rest[i]), off = at - dent.point;
        const float distance = Dot(off, off);
        if (distance >= reach) continue;
        moved = true;
        const float share = 1 - std::sqrt(distance) / dent.radius;
        const float folds = Crumples * std::max(dent.strength - Crumples, 0.f) * std::sin(Dot(Folds, at));
        const float depth = share * share * dent.strength * deepest * (1 + folds);
        Vec3 way = toVehicle.Vector(mesh->positions[i] - rest[i]) + dent.direction * depth;
        if (const float length = Length(way); length > deepest) way = way * (deepest / length);
        mesh->positions[i] = rest[i] + back.Vector(way);
    }
    if (!moved) return false;
    TurnNormals();
    mesh->Update();
    return true;
}

std::vector<Vec3> DentedPanel::Facing() const
{
    const std::vector<Vec3>& p = mesh->positions;
    std::vector<Vec3> sum(p.size());
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const std::uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
            const Vec3 normal = Cross(p[b] - p[a], p[c] - p[a]);
            sum[a] += normal, sum[b] += normal, sum[c] += normal;
        }
    return sum;
}

void DentedPanel::TurnNormals()
{
    constexpr float Least = 1e-18f;    // of squares; smaller ones say nothing
    const std::vector<Vec3> now = Facing();
    mesh->normals.resize(rest.size());
    for (std::size_t i = 0; i < now.size(); i++) {
        const Vec3 &a = facing[i], &b = now[i], turn = b - a;
        const bool turns = Dot(turn, turn) > Least && Dot(a, a) > Least && Dot(b, b) > Least;
        mesh->normals[i] = turns ? Engine::FromTo(a, b) * normals[i] : normals[i];
    }
}

Vec3 NearestOn(const Engine::Render::Mesh& mesh, Vec3 point, float within)
{
    constexpr float Sliver = 1e-16f;
    Vec3 best = point;
    float nearest = within * within;
    for (const auto& part : mesh.parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const Vec3 a = mesh.positions[part[i]], b = mesh.positions[part[i + 1]], c = mesh.positions[part[i + 2]];
            const Vec3 normal = Cross(b - a, c - a);
            if (Dot(normal, normal) < Sliver) continue;
            const float above = Dot(point - a, normal);    // no point of it is nearer than its plane
            if (above * above > nearest * Dot(normal, normal)) continue;
            const Vec3 on = NearestOnTriangle(a, b, c, normal, point), off = on - point;
            if (Dot(off, off) < nearest) nearest = Dot(off, off), best = on;
        }
    return best;
}

}
