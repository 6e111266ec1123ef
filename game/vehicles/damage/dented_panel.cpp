#include "game/vehicles/damage/dented_panel.h"

#include <span>

namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;

namespace {

constexpr float Sliver = 1e-16f;                // of a triangle's squared area
constexpr float Plate = 0.4f, Flush = 0.08f;    // metres: how long one is at least, and how near the skin
constexpr float Crumples = 0.3f;                // strength above which the metal folds, and how much
const Vec3 Folds{31, 19, 23};                   // radians a metre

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
    FindBoards();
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
    for (const Rider& rider : riders) {
        Vec3 way;
        for (int i = 0; i < 3; i++) way += (mesh->positions[rider.below[i]] - rest[rider.below[i]]) * rider.shares[i];
        mesh->positions[rider.corner] = rest[rider.corner] + way;
    }
    TurnNormals();
    mesh->Update();
    return true;
}

/// Coarse drawings have number plates of two triangles: bent by themselves, they would sink into the metal.
void DentedPanel::FindBoards()
{
    std::vector<std::uint8_t> uses(rest.size());
    for (const auto& part : mesh->parts)
        for (const std::uint32_t corner : part) uses[corner] = std::uint8_t(std::min(uses[corner] + 1, 9));
    std::vector<bool> boards(rest.size());
    std::vector<std::uint32_t> found;
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 5 < part.size(); i += 3) {
            const std::span two = std::span(part).subspan(i, 6);
            int all = 0;    // two corners that both have, and nobody else, and two of their own
            for (const std::uint32_t corner : two) all += uses[corner] > 2 ? 99 : uses[corner];
            const auto isLong = [&](std::uint32_t corner) { return Distance(rest[corner], rest[two[0]]) > Plate; };
            if (all != 10 || !std::ranges::any_of(two, isLong)) continue;
            for (const std::uint32_t corner : two)
                if (!boards[corner]) boards[corner] = true, found.push_back(corner);
        }
    for (const std::uint32_t corner : found) Ride(corner, boards);
}

/// Finds the triangle below a corner of a board.
void DentedPanel::Ride(std::uint32_t corner, const std::vector<bool>& boards)
{
    const Vec3 from = rest[corner];
    float nearest = Flush;
    Rider rider{corner, {}, {}};
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            const Vec3 a = rest[part[i]], b = rest[part[i + 1]], c = rest[part[i + 2]], normal = Cross(b - a, c - a);
            const float area = Dot(normal, normal);
            if (boards[part[i]] || area < Sliver || std::fabs(Dot(from - a, normal)) > nearest * std::sqrt(area))
                continue;
            const Vec3 on = NearestOnTriangle(a, b, c, normal, from);
            if (Distance(on, from) >= nearest) continue;
            nearest = Distance(on, from);
            const float second = Dot(Cross(on - a, c - a), normal) / area,
                        third = Dot(Cross(b - a, on - a), normal) / area;
            rider = {corner, {part[i], part[i + 1], part[i + 2]}, {1 - second - third, second, third}};
        }
    if (nearest < Flush) riders.push_back(rider);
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
