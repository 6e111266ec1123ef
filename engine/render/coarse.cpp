#include "engine/render/coarse.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace Engine::Render {

namespace {

constexpr int Rounds = 5;        // of collapses, the cheapest first
constexpr float Short = 2.5f;    // edges, by the tolerance: their ends may meet anywhere and keep what they look like
constexpr float AlikeNormals = 0.8f;    // cosine
constexpr float AlikeColours = 6;       // of 255
constexpr float AlikeAfar = 150;        // of 255, more for each metre of tolerance
constexpr float Folded = -0.9f;         // cosine of two faces that lie on each other
constexpr float Turned = 0.3f;          // cosine by which a face may turn
constexpr float MostShifted = 4;        // pictures, by the tolerance
constexpr float RimStrictness = 3;      // open edges move so much less
constexpr float Still = 0.0005f;        // metres: large faces sink no deeper, or what lies on them would go under
constexpr float Narrow = 1.5f;          // faces, by the tolerance: they may sink as far as that
constexpr float MostLost = 0.6f;        // of surface, by tolerance and length: bars and stripes must not vanish

/// The sum of squared distances to planes.
struct Planes {
    double xx = 0, xy = 0, xz = 0, yy = 0, yz = 0, zz = 0, x = 0, y = 0, z = 0, rest = 0, weight = 0;

    void Add(Vec3 normal, Vec3 at, double by)
    {
        const double a = double(normal.x), b = double(normal.y), c = double(normal.z), d = -double(Dot(normal, at));
        xx += a * a * by, xy += a * b * by, xz += a * c * by, yy += b * b * by, yz += b * c * by, zz += c * c * by;
        x += a * d * by, y += b * d * by, z += c * d * by, rest += d * d * by, weight += by;
    }
    Planes operator+(const Planes& o) const
    {
        return {xx + o.xx, xy + o.xy, xz + o.xz, yy + o.yy,     yz + o.yz,        zz + o.zz,
                x + o.x,   y + o.y,   z + o.z,   rest + o.rest, weight + o.weight};
    }
    double Error(Vec3 p) const
    {
        const double a = double(p.x), b = double(p.y), c = double(p.z);
        const double sum = a * a * xx + b * b * yy + c * c * zz + 2 * (a * b * xy + a * c * xz + b * c * yz) +
                           2 * (a * x + b * y + c * z) + rest;
        return weight > 0 ? std::max(sum, 0.) / weight : 0;
    }
    /// Where they meet, if they do.
    bool Meet(Vec3& point) const
    {
        const double a = yy * zz - yz * yz, b = xz * yz - xy * zz, c = xy * yz - xz * yy;
        const double size = xx * a + xy * b + xz * c, whole = weight / 3;
        if (size < whole * whole * whole * 1e-4) return false;
        const double d = xx * zz - xz * xz, e = xy * xz - xx * yz, f = xx * yy - xy * xy;
        point = {float(-(a * x + b * y + c * z) / size), float(-(b * x + d * y + e * z) / size),
                 float(-(c * x + e * y + f * z) / size)};
        return true;
    }
};

/// Places where corners lie come together two by two. Corners keep to their own faces: those of one place differ in
/// normals and pictures.
class Coarser {
public:
    Coarser(std::vector<Corner>& corners, std::span<const std::uint32_t> triangles, float tolerance)
        : corners(corners),
          tolerance(tolerance),
          origin(corners[triangles[0]].position),
          slots(triangles.begin(), triangles.end()),
          next(slots.size()),
          dead(slots.size() / 3)
    {
        FindPlaces();
        std::iota(next.begin(), next.end(), 0u);
        for (std::uint32_t slot = 0; slot < slots.size(); slot++) {
            Place& p = places[of[slots[slot]]];
            if (p.slot == None) p.slot = slot;
            else std::swap(next[p.slot], next[slot]);
        }
        for (std::uint32_t t = 0; t < dead.size(); t++) {
            const std::array<std::uint32_t, 3> at = Triangle(t);
            const Vec3 across = Across(at);
            const double area = double(Length(across)) / 2;
            dead[t] = area <= 0;
            for (const std::uint32_t place : at)
                places[place].planes.Add(Normal(across), places[place].at, area * area);
        }
    }

    std::vector<std::uint32_t> Run()
    {
        for (int round = 0; round < Rounds; round++) {
            FindEdges(round == 0);
            std::sort(edges.begin(), edges.end(), [](const Edge& a, const Edge& b) { return a.error < b.error; });
            std::size_t done = 0;
            for (const Edge& edge : edges) done += Collapse(Leader(edge.a), Leader(edge.b));
            if (done * 50 < edges.size()) break;
        }
        return Result();
    }

private:
    static constexpr std::uint32_t None = ~0u;
    struct Place {
        Vec3 at;    // from the origin
        Planes planes;
        std::uint32_t leader, slot = None;
        bool stays = false;
    };
    struct Edge {
        std::uint32_t a, b;
        float error;
    };

    void FindPlaces()
    {
        std::vector<std::uint32_t> order(corners.size());
        std::iota(order.begin(), order.end(), 0u);
        const auto at = [&](std::uint32_t i) {
            const Vec3 p = corners[i].position;
            return std::tuple(p.x, p.y, p.z);
        };
        std::sort(order.begin(), order.end(), [&](std::uint32_t a, std::uint32_t b) { return at(a) < at(b); });
        of.resize(corners.size());
        for (std::size_t i = 0; i < order.size(); i++) {
            if (i == 0 || at(order[i]) != at(order[i - 1]))
                places.push_back({corners[order[i]].position - origin, {}, std::uint32_t(places.size())});
            of[order[i]] = std::uint32_t(places.size() - 1);
            places.back().stays |= corners[order[i]].colour[3] != 255;    // of a thin bar
        }
    }

    std::uint32_t Leader(std::uint32_t place)
    {
        while (places[place].leader != place) place = places[place].leader = places[places[place].leader].leader;
        return place;
    }
    std::uint32_t At(std::uint32_t slot) { return Leader(of[slots[slot]]); }
    std::array<std::uint32_t, 3> Triangle(std::uint32_t t) { return {At(t * 3), At(t * 3 + 1), At(t * 3 + 2)}; }
    Vec3 Across(const std::array<std::uint32_t, 3>& t) const
    {
        return Cross(places[t[1]].at - places[t[0]].at, places[t[2]].at - places[t[0]].at);
    }

    void FindEdges(bool rims)
    {
        struct Side {
            std::uint64_t key;
            std::uint32_t triangle;
        };
        std::vector<Side> sides;
        sides.reserve(slots.size());
        for (std::uint32_t t = 0; t < dead.size(); t++) {
            if (dead[t]) continue;
            const auto at = Triangle(t);
            for (std::size_t k = 0; k < 3; k++) {
                const auto [low, high] = std::minmax(at[k], at[(k + 1) % 3]);
                sides.push_back({std::uint64_t(low) << 32 | high, t});
            }
        }
        std::sort(sides.begin(), sides.end(), [](const Side& a, const Side& b) { return a.key < b.key; });
        edges.clear();
        for (std::size_t i = 0, end; i < sides.size(); i = end) {
            for (end = i + 1; end < sides.size() && sides[end].key == sides[i].key;) end++;
            const std::uint32_t a = std::uint32_t(sides[i].key >> 32), b = std::uint32_t(sides[i].key);
            edges.push_back({a, b, 0});
            if (!rims || (end == i + 2 && GoesOn(sides[i].triangle, sides[i + 1].triangle, a, b))) continue;
            for (std::size_t side = i; side < end; side++) {
                const Vec3 along = places[b].at - places[a].at,
                           out = Cross(along, Across(Triangle(sides[side].triangle)));
                const double length = double(Dot(along, along));
                for (const std::uint32_t place : {a, b})
                    places[place].planes.Add(Normal(out) * RimStrictness, places[place].at, length * length);
            }
        }
        std::erase_if(edges, [&](Edge& e) {
            Vec3 to;
            e.error = float(Best(e.a, e.b, to));
            return e.error > tolerance * tolerance;
        });
    }

    /// One surface across that edge: not the front and back of a leaf, nor a stripe on a curtain.
    bool GoesOn(std::uint32_t one, std::uint32_t other, std::uint32_t a, std::uint32_t b)
    {
        const Vec3 first = Across(Triangle(one)), second = Across(Triangle(other));
        if (Dot(first, second) < Folded * Length(first) * Length(second)) return false;
        return Alike(CornerAt(one, a), CornerAt(other, a)) && Alike(CornerAt(one, b), CornerAt(other, b));
    }
    const Corner& CornerAt(std::uint32_t triangle, std::uint32_t place)
    {
        std::uint32_t slot = triangle * 3;
        while (At(slot) != place) slot++;
        return corners[slots[slot]];
    }

    /// The least error with which both places become one. What is far apart must meet at one of them.
    double Best(std::uint32_t a, std::uint32_t b, Vec3& to) const
    {
        const Place &one = places[a], &other = places[b];
        if (one.stays || other.stays) return 1e9;
        const Planes both = one.planes + other.planes;
        const double first = both.Error(one.at), second = both.Error(other.at);
        double best = std::min(first, second);
        to = first <= second ? one.at : other.at;
        const float limit = tolerance * Short;
        if (Vec3 meeting; Distance(one.at, other.at) < limit && both.Meet(meeting) &&
                          Distance(meeting, one.at) < limit && Distance(meeting, other.at) < limit)
            if (const double error = both.Error(meeting); error < best) best = error, to = meeting;
        return best;
    }

    template<class Do> void Around(std::uint32_t place, const Do& act)
    {
        const std::uint32_t first = places[place].slot;
        std::uint32_t slot = first;
        do {
            if (!dead[slot / 3]) act(slot);
            slot = next[slot];
        } while (slot != first);
    }

    bool Collapse(std::uint32_t a, std::uint32_t b)
    {
        Vec3 to;
        if (a == b || Best(a, b, to) > double(tolerance * tolerance)) return false;
        if (Distance(to, places[b].at) < Distance(to, places[a].at)) std::swap(a, b);    // b moves
        // whoever goes takes over from a corner of his own face
        heirs.clear();
        Around(b, [&](std::uint32_t slot) {
            for (const std::uint32_t other : {slot / 3 * 3, slot / 3 * 3 + 1, slot / 3 * 3 + 2})
                if (At(other) == a) heirs.emplace_back(slots[slot], slots[other]);
        });
        const bool far = Distance(to, places[b].at) > tolerance * Short;
        bool fits = true;
        changes.clear();
        lost = length = 0;
        Around(b, [&](std::uint32_t slot) {
            if (Holds(slot / 3, a)) return void(lost += Length(Across(Triangle(slot / 3))));
            fits &= Keeps(slot / 3, b, to);
            const auto heir = std::find_if(heirs.begin(), heirs.end(), [&](const auto& h) {
                return h.first == slots[slot] && FaceAlike(corners[h.first], corners[h.second]) &&
                       Alike(corners[h.first], corners[h.second]);
            });
            if (heir != heirs.end()) changes.emplace_back(slot, heir->second);
            fits &= !far || (heir != heirs.end() && IsEven(slot / 3) && KeepsPictures(slot, corners[heir->second]));
        });
        if (!fits) return false;
        if (to != places[a].at)
            Around(a, [&](std::uint32_t slot) { fits &= Holds(slot / 3, b) || Keeps(slot / 3, a, to); });
        if (!fits || std::fabs(lost) > MostLost * 2 * tolerance * length) return false;

        Around(b, [&](std::uint32_t slot) { dead[slot / 3] = Holds(slot / 3, a); });
        for (const auto& [slot, heir] : changes) slots[slot] = heir;
        places[a].at = to;
        places[a].planes = places[a].planes + places[b].planes;
        places[b].leader = a;
        std::swap(next[places[a].slot], next[places[b].slot]);
        return true;
    }

    bool Holds(std::uint32_t triangle, std::uint32_t place)
    {
        const auto at = Triangle(triangle);
        return at[0] == place || at[1] == place || at[2] == place;
    }

    /// When one of its places moves it must go on facing the same way, unless it is a speck, and stay above what it covers.
    bool Keeps(std::uint32_t triangle, std::uint32_t place, Vec3 to)
    {
        const auto at = Triangle(triangle);
        const Vec3 before = Across(at), old = std::exchange(places[place].at, to), after = Across(at);
        places[place].at = old;
        const float size = Length(before), left = Length(after), longest = Longest(at);
        lost += size - left, length = std::max(length, longest);
        const float narrow = Narrow * tolerance * longest / size, sinks = tolerance * std::min(narrow * narrow, 1.f);
        if (std::fabs(Dot(before, to - old)) > std::max(Still, sinks) * size) return false;
        return size < tolerance * tolerance || Dot(before, after) > Turned * size * left;
    }
    float Longest(const std::array<std::uint32_t, 3>& t) const
    {
        const auto side = [&](std::size_t a, std::size_t b) { return Distance(places[t[a]].at, places[t[b]].at); };
        return std::max({side(0, 1), side(1, 2), side(2, 0)});
    }

    static bool FaceAlike(const Corner& a, const Corner& b)
    {
        int cosine = 0;
        for (std::size_t i = 0; i < 3; i++) cosine += a.normal[i] * b.normal[i];
        return float(cosine) > AlikeNormals * 127 * 127;
    }
    bool Alike(const Corner& a, const Corner& b) const
    {
        int colours = 0;
        for (std::size_t i = 0; i < 3; i++) colours = std::max(colours, std::abs(a.colour[i] - b.colour[i]));
        return float(colours) <= AlikeColours + AlikeAfar * tolerance && a.surface == b.surface;
    }
    /// What its pictures show stays where it was, as on a plain wall but not across the middle of a mirrored rug.
    bool KeepsPictures(std::uint32_t slot, const Corner& heir) const
    {
        const std::uint32_t first = slot / 3 * 3, k = slot - first;
        const Corner &gone = corners[slots[slot]], &one = corners[slots[first + (k + 1) % 3]],
                     &other = corners[slots[first + (k + 2) % 3]];
        const Vec3 u = one.position - gone.position, v = other.position - gone.position,
                   to = heir.position - gone.position;
        const float uu = Dot(u, u), uv = Dot(u, v), vv = Dot(v, v), size = uu * vv - uv * uv;
        if (size <= 0) return true;
        const float s = (Dot(to, u) * vv - Dot(to, v) * uv) / size, t = (Dot(to, v) * uu - Dot(to, u) * uv) / size;
        const auto keeps = [&](const auto& at) {
            const Vec2 across = at(one) - at(gone), along = at(other) - at(gone);
            const Vec2 off = at(gone) + across * s + along * t - at(heir);
            const float scale = std::max(Length(across) / std::sqrt(uu), Length(along) / std::sqrt(vv));
            return Length(off) <= MostShifted * tolerance * scale;
        };
        return keeps([](const Corner& c) { return c.uv; }) && keeps([](const Corner& c) {
                   return Vec2{float(c.light[0]), float(c.light[1])};
               });
    }
    /// Shade that fades across it would spread if one of its corners went far.
    bool IsEven(std::uint32_t triangle) const
    {
        const Corner& first = corners[slots[triangle * 3]];
        return Alike(first, corners[slots[triangle * 3 + 1]]) && Alike(first, corners[slots[triangle * 3 + 2]]);
    }

    std::vector<std::uint32_t> Result()
    {
        std::vector<std::uint32_t> order, moved(corners.size(), None);
        for (std::uint32_t t = 0; t < dead.size(); t++) {
            if (dead[t]) continue;
            const auto at = Triangle(t);
            if (at[0] == at[1] || at[1] == at[2] || at[0] == at[2]) continue;
            for (std::uint32_t k = 0; k < 3; k++) {
                const std::uint32_t corner = slots[t * 3 + k];
                const Vec3 place = places[at[k]].at + origin;
                if (moved[corner] == None) {
                    moved[corner] = corner;
                    if (Distance(corners[corner].position, place) > 1e-4f) {
                        moved[corner] = std::uint32_t(corners.size());
                        corners.push_back(corners[corner]);
                        corners.back().position = place;
                    }
                }
                order.push_back(moved[corner]);
            }
        }
        return order;
    }

    std::vector<Corner>& corners;
    const float tolerance;
    const Vec3 origin;
    std::vector<std::uint32_t> slots, next;    // the corners of all triangles; a ring for each place
    std::vector<char> dead;                    // triangles
    std::vector<std::uint32_t> of;             // the first place of each corner
    std::vector<Place> places;
    std::vector<Edge> edges;
    std::vector<std::pair<std::uint32_t, std::uint32_t>> heirs, changes;
    float lost = 0, length = 0;    // of a collapse: twice the surface, and the longest side
};

}

std::vector<std::uint32_t> Coarsen(std::vector<Corner>& corners, std::span<const std::uint32_t> triangles,
                                   float tolerance)
{
    if (triangles.empty()) return {};
    return Coarser(corners, triangles, tolerance).Run();
}

}
