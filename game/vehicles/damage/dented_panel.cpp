#include "game/vehicles/damage/dented_panel.h"

#include <numeric>

namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;

namespace {

constexpr float Sliver = 1e-16f;    // of a triangle's squared area
constexpr float Longest = 0.6f;     // metres of a triangle's edges
constexpr float Flush = 0.08f;      // metres that a number plate may be off the skin
constexpr float Follows = 0.93f;    // share of the skin's way that it goes along, or it would sink in
constexpr float Crumples = 0.3f;    // strength above which the metal folds, and how much
const Vec3 Folds{31, 19, 23};       // radians a metre
constexpr float Inwards = 0.2f, Wider = 1.25f, Deeper = 1.4f;    // what looks that way; how much more it gives way
constexpr int Calms = 3;    // rounds in which normals follow their neighbours: else folds mirror the ground in stripes

enum { Skin, Frame, Sheet, Print };    // that lie on each other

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

/// That is so on one axis already.
bool IsFarther(Vec3 point, float than, Vec3 a, Vec3 b, Vec3 c)
{
    const Vec3 under = Least(Least(a, b), c) - point, over = point - Most(Most(a, b), c);
    return std::max({under.x, under.y, under.z, over.x, over.y, over.z}) > than;
}

bool IsPlate(Vec3 size)
{
    const float wide = size.x, high = std::hypot(size.y, size.z);    // it leans
    return wide > 0.47f && wide < 0.52f && high > 0.09f && high < 0.13f;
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
    FindPlates();
    if (normals.size() == rest.size()) return;
    normals = facing;
    for (Vec3& normal : normals) normal = Normal(normal);
}

bool DentedPanel::Dent(const VehicleDent& dent, float deepest)
{
    bool moved = false;
    std::vector<bool> metal(rest.size());    // or glass: it comes first
    for (const std::uint32_t corner : mesh->parts[0]) metal[corner] = true;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const bool behind = !metal[i] && Dot(toVehicle.Vector(normals[i]), dent.direction) > Inwards;
        const float radius = dent.radius * (behind ? Wider : 1), most = deepest * (behind ? Deeper : 1);
        const Vec3 at = toVehicle.Point(rest[i]);
        const float distance = Distance(at, dent.point);
        if (distance >= radius) continue;
        moved = true;
        const float share = 1 - distance / radius;
        const float folds = Crumples * std::max(dent.strength - Crumples, 0.f) * std::sin(Dot(Folds, at));
        const float depth = share * share * dent.strength * most * (1 + folds);
        Vec3 way = toVehicle.Vector(mesh->positions[i] - rest[i]) + dent.direction * depth;
        if (const float length = Length(way); length > most) way = way * (most / length);
        mesh->positions[i] = rest[i] + back.Vector(way);
    }
    if (!moved) return false;
    for (const Rider& rider : riders) {
        Vec3 way;
        for (int i = 0; i < 3; i++) way += (mesh->positions[rider.below[i]] - rest[rider.below[i]]) * rider.shares[i];
        mesh->positions[rider.corner] = rest[rider.corner] + way * rider.follows;
    }
    TurnNormals();
    mesh->Update();
    return true;
}

/// Number plates lie on the metal and have corners elsewhere: bent by themselves, they would sink into it, the white
/// sheet into its dark frame and the print into the sheet.
void DentedPanel::FindPlates()
{
    std::vector<std::uint32_t> next(rest.size());    // towards the corner that stands for all that hang together
    std::iota(next.begin(), next.end(), 0u);
    const auto find = [&](std::uint32_t corner) {
        while (next[corner] != corner) corner = next[corner] = next[next[corner]];
        return corner;
    };
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3)
            for (const std::uint32_t other : {part[i + 1], part[i + 2]}) next[find(other)] = find(part[i]);

    std::vector<Vec3> low(rest.size(), Engine::One * 1e9f), high(rest.size(), -Engine::One * 1e9f);
    for (std::uint32_t i = 0; i < rest.size(); i++) {
        const std::uint32_t all = find(i);
        low[all] = Least(low[all], rest[i]), high[all] = Most(high[all], rest[i]);
    }
    std::vector<std::uint32_t> plates;
    for (std::uint32_t i = 0; i < rest.size(); i++)
        if (find(i) == i && IsPlate(high[i] - low[i])) plates.push_back(i);
    const auto lies = [&](std::uint32_t one, std::uint32_t on) {
        constexpr float Slack = 0.01f;    // metres; the sheet leans
        const Vec3 under = low[one] - low[on], over = high[on] - high[one];
        return std::min({under.x, under.y, under.z, over.x, over.y, over.z}) > -Slack;
    };
    std::vector<int> layers(rest.size(), Skin);
    for (std::uint32_t i = 0; i < rest.size() && !plates.empty(); i++) {
        const std::uint32_t all = find(i);
        if (std::ranges::find(plates, all) == plates.end()) {
            if (std::ranges::any_of(plates, [&](std::uint32_t plate) { return lies(all, plate); })) layers[i] = Print;
            continue;
        }
        layers[i] = std::ranges::any_of(plates,
                                        [&](std::uint32_t other) {
                                            return high[other].x - low[other].x > high[all].x - low[all].x &&
                                                   Distance(low[other] + high[other], low[all] + high[all]) < 2 * Flush;
                                        })
                        ? Sheet
                        : Frame;
    }
    for (const int layer : {Frame, Sheet, Print})
        for (std::uint32_t i = 0; i < rest.size(); i++)
            if (layers[i] == layer) Ride(i, layers);
}

/// Finds the triangle below a corner of a plate.
void DentedPanel::Ride(std::uint32_t corner, const std::vector<int>& layers)
{
    const Vec3 from = rest[corner];
    const int below = layers[corner] - 1;
    float nearest = Flush;
    Rider rider{corner, {}, {}, 0};
    for (const auto& part : mesh->parts)
        for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
            if (layers[part[i]] != below) continue;
            const Vec3 a = rest[part[i]], b = rest[part[i + 1]], c = rest[part[i + 2]];
            if (IsFarther(from, nearest, a, b, c)) continue;
            const Vec3 normal = Cross(b - a, c - a);
            const float area = Dot(normal, normal);
            if (area < Sliver || std::fabs(Dot(from - a, normal)) > nearest * std::sqrt(area)) continue;
            const Vec3 on = NearestOnTriangle(a, b, c, normal, from);
            if (Distance(on, from) >= nearest) continue;
            nearest = Distance(on, from);
            const float second = Dot(Cross(on - a, c - a), normal) / area,
                        third = Dot(Cross(b - a, on - a), normal) / area;
            rider = {corner,
                     {part[i], part[i + 1], part[i + 2]},
                     {1 - second - third, second, third},
                     below == Skin ? Follows : 1};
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
    for (int pass = 0; pass < Calms; pass++) {
        const std::vector<Vec3> sharp = std::exchange(sum, std::vector<Vec3>(p.size()));
        for (const auto& part : mesh->parts)
            for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
                const Vec3 all = sharp[part[i]] + sharp[part[i + 1]] + sharp[part[i + 2]];
                for (std::size_t k = i; k < i + 3; k++) sum[part[k]] += all;
            }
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

std::optional<Vec3> NearestOn(const Engine::Render::Mesh& mesh, std::span<const std::uint32_t> triangles, Vec3 point,
                              float within)
{
    std::optional<Vec3> best;
    float nearest = within * within;
    const float around = (within + Longest) * (within + Longest);
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        if (const Vec3 off = mesh.positions[triangles[i]] - point; Dot(off, off) > around) continue;
        const Vec3 a = mesh.positions[triangles[i]], b = mesh.positions[triangles[i + 1]],
                   c = mesh.positions[triangles[i + 2]];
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
