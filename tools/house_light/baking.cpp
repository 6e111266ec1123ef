#include "tools/house_light/baking.h"

#include <numbers>

namespace HouseLight {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr float EyeOpens = 5;                    // indoors, daylight looks so much stronger than it is
constexpr float SunOpens = 1.6f;                 // the sun's patches are drawn as they are, so their bounce grows less
constexpr float DarkRoom = 0.15f;                // beside the open sky
constexpr float Open = 0.8f, Contact = 0.17f;    // deeper shade beside things: the game evens out light
constexpr float Closest = 0.12f;                 // metres: mouldings are too shallow for a shade of their own
constexpr float Brightest = 1.9f;                // on a map
constexpr float Buried = 0.35f;                  // of the rays end behind something
constexpr float Hours[] = {8, 9.5f, 11, 12, 13, 14.5f, 16};

struct Choice {
    const Window* window;
    float chance;
};

/// The ones that matter most to a point.
int Choose(const std::vector<Window>& all, Vec3 point, Vec3 normal, std::array<Choice, 8>& out)
{
    int count = 0;
    float sum = 0;
    for (const Window& w : all) {
        const Vec3 way = w.low + (w.along + w.up) * 0.5f - point;
        const float square = Dot(way, way), far = std::sqrt(square);
        const float leaving = std::max(Dot(way, w.out) / far, 0.f);
        const float facing = Hold01(Dot(way, normal) / far + Length(w.along + w.up) * 0.5f / far);
        const float weight = w.area * (leaving + 0.05f) * facing / (square + w.area);
        if (far > 14 || weight <= 0.0005f) continue;
        if (count == int(out.size())) {
            const auto least =
                std::min_element(out.begin(), out.end(), [](auto& a, auto& b) { return a.chance < b.chance; });
            if (least->chance >= weight) continue;
            sum += weight - least->chance;
            *least = {&w, weight};
        } else out[std::size_t(count++)] = {&w, weight}, sum += weight;
    }
    for (int i = 0; i < count; i++) out[std::size_t(i)].chance /= sum;
    return count;
}

/// How dense the rays through one window are in this direction.
float Density(const Choice& w, Vec3 point, Vec3 way)
{
    const Window& window = *w.window;
    const float slope = Dot(way, window.out);
    if (std::fabs(slope) < 1e-4f) return 0;
    const float far = Dot(window.low - point, window.out) / slope;
    if (far <= 0) return 0;
    const Vec3 off = point + way * far - window.low;
    const float u = Dot(off, window.along) / Dot(window.along, window.along);
    const float v = Dot(off, window.up) / Dot(window.up, window.up);
    return u < 0 || v < 0 || u > 1 || v > 1 ? 0 : w.chance * far * far / (window.area * std::fabs(slope));
}

}

Baking::Baking(House& house, std::vector<LightMap>& maps, const Effort& effort)
    : house(house), maps(maps), effort(effort)
{
    const auto hours = Load<Render::Hours>("settings/hours");
    if (!hours) throw BadData("settings/hours can't be read");
    const Render::Hour noon = hours->At(12.5f);
    const auto share = [&](Vec3 light) {
        return Vec3{light.x / noon.outdoorsAbove.x, light.y / noon.outdoorsAbove.y, light.z / noon.outdoorsAbove.z};
    };
    for (const float hour : Hours) {
        const Render::Hour then = hours->At(hour);
        suns.push_back({then.toSun, share(then.sunLight)});
    }
    // brighter towards the horizon, and 1 on level ground
    const Vec3 level = noon.zenith * 0.6f + noon.horizon * 0.4f;
    zenith = Vec3{noon.zenith.x / level.x, noon.zenith.y / level.y, noon.zenith.z / level.z} * 0.5f + One * 0.5f;
    horizon = Vec3{noon.horizon.x / level.x, noon.horizon.y / level.y, noon.horizon.z / level.z} * 0.5f + One * 0.5f;
}

Vec3 Baking::Sky(Vec3 way) const
{
    if (way.y < 0) return One * 0.6f;    // ground beyond the models
    const float high = std::sqrt(way.y);
    return horizon * (1 - high) + zenith * high;
}

Vec3 Baking::SunAt(Vec3 point, Vec3 normal, Random& dice) const
{
    Vec3 sum;
    for (const Sun& sun : suns) {
        const Vec3 way = Normal(sun.way + dice.InBall() * 0.05f);
        const float facing = Dot(way, normal);
        if (facing > 0) sum += house.Open(point + normal * Off, way, 200) * sun.light * facing;
    }
    return sum / float(suns.size());
}

Light Baking::Given(const Hit& hit) const
{
    const Surface& surface = house.surfaces[std::size_t(hit.surface)];
    if (surface.model < 0) return {plain[std::size_t(hit.surface)] * surface.colour, 0};
    const LightMap& map = maps[std::size_t(surface.model)];
    const std::size_t texel = std::size_t(map.At(surface.MapAt(hit.u, hit.v)));
    const Light light = map.gathered[texel] + map.direct[texel];
    const float brightness = Dot(surface.colour, {0.45f, 0.45f, 0.1f});    // of lamps, which are warm
    return {(light.day + map.sun[texel] * (surface.indoors ? SunOpens : 1)) * surface.colour, light.lamps * brightness};
}

Light Baking::Along(Vec3 from, Vec3 way, bool indoors, Random& dice, bool* behind, float* far) const
{
    const Hit hit = house.Follow(from, way, dice);
    if (far) *far = hit.surface < 0 ? INFINITY : hit.far;
    if (behind) *behind = hit.behind;
    if (hit.behind) return {};
    Light light = hit.surface < 0 ? Light{Sky(way), 0} : Given(hit);
    const bool there = hit.surface >= 0 && house.surfaces[std::size_t(hit.surface)].indoors;
    if (indoors != there) light.day = light.day * (indoors ? EyeOpens : 1 / EyeOpens);
    return {light.day * hit.through, light.lamps * hit.through.y};
}

void Baking::Shine(LightMap& map)
{
    const float share = 1 / float(effort.lamps);
    ForEach(map.size, [&](int row) {
        for (int i = row * map.size; i < (row + 1) * map.size; i++) {
            if (!map.Used(i)) continue;
            const std::size_t texel = std::size_t(i);
            Random dice(std::uint64_t(i) * 77 + 5);
            const LightMap::Spot& spot = map.spots[texel][std::size_t(dice.Below(map.Count(i)))];
            const Surface& surface = house.surfaces[std::size_t(spot.surface)];
            const Vec3 point = surface.At(spot.u, spot.v), normal = surface.NormalAt(spot.u, spot.v);
            map.sun[texel] = SunAt(point, normal, dice);
            for (int k = 0; k < effort.lamps; k++)
                EachLamp(point, normal, dice,
                         [&](Vec3, Light light) { map.direct[texel] = map.direct[texel] + light * share; });
        }
    });
}

/// Half of the rays spread over the half sphere, half go through windows; each counts by how likely both were to take it.
bool Baking::GatherAt(const LightMap::Spot& spot, int rays, Random& dice, Light& light, Vec3& from) const
{
    const Surface& surface = house.surfaces[std::size_t(spot.surface)];
    const Vec3 normal = surface.NormalAt(spot.u, spot.v);
    const Vec3 point = surface.At(spot.u, spot.v) + surface.facing * Off;
    const Vec3 side = Normal(Cross(normal, std::fabs(normal.y) < 0.9f ? Up : Right)), other = Cross(side, normal);
    std::array<Choice, 8> windows;
    const int ways = surface.indoors ? Choose(house.windows[std::size_t(surface.room)], point, normal, windows) : 0;
    const int through = ways ? rays / 2 : 0, around = rays - through;
    const float u0 = dice.Between(0, 1), v0 = dice.Between(0, 1);
    int behind = 0;
    for (int k = 0; k < rays; k++) {
        const float u = std::fmod(u0 + float(k) * 0.75487767f, 1.f), v = std::fmod(v0 + float(k) * 0.56984029f, 1.f);
        Vec3 way;
        if (k < around) {
            const float r = std::sqrt(u), turn = 2 * Pi * v;
            way = side * (r * std::cos(turn)) + other * (r * std::sin(turn)) + normal * std::sqrt(1 - u);
        } else {
            float chosen = dice.Between(0, 1);
            int w = 0;
            while (w < ways - 1 && (chosen -= windows[std::size_t(w)].chance) > 0) w++;
            const Window& window = *windows[std::size_t(w)].window;
            way = Normal(window.low + window.along * u + window.up * v - point);
        }
        const float facing = Dot(way, normal);
        if (facing <= 0.001f || Dot(way, surface.facing) <= 0) continue;
        float density = float(around) * facing / Pi;
        for (int w = 0; w < ways; w++) density += float(through) * Density(windows[std::size_t(w)], point, way);
        bool back = false;
        float far = 0;
        const Light seen = Along(point, way, surface.indoors, dice, &back, &far) * (facing / Pi / density);
        light = light + seen, from += way * (Dot(seen.day, One) / 3);
        if (k < around) behind += back, light.nearness += 1 / (std::max(far, Closest) * float(around));
    }
    return float(behind) <= Buried * float(around);
}

void Baking::Gather(LightMap& map, int rays, int step, std::vector<Light>& into)
{
    ForEach(map.size, [&](int row) {
        for (int i = row * map.size; i < (row + 1) * map.size; i++) {
            if (!map.Good(i) || !map.Known(i, step)) continue;
            const std::size_t texel = std::size_t(i);
            Random dice(std::uint64_t(i) * 131 + std::uint64_t(rays));
            auto& spots = map.spots[texel];
            const int count = map.Count(i);
            const float busy = Hold(map.gathered[texel].nearness * 0.5f, 0.7f, 3);    // corners are hardly smoothed
            Light sum;
            Vec3 from;
            int kept = 0;
            for (int s = 0; s < count; s++) {
                Light light;
                Vec3 pull;
                const LightMap::Spot spot = spots[std::size_t(s)];
                if (!GatherAt(spot, std::max(int(float(rays) * busy) / count, 2), dice, light, pull)) continue;
                sum = sum + light, from += pull;
                spots[std::size_t(kept++)] = spot;
            }
            for (int s = std::max(kept, 1); s < LightMap::Spots; s++) spots[std::size_t(s)].surface = -1;
            if (!kept) map.kinds[texel] = LightMap::Kind::Buried;
            else into[texel] = sum * (1 / float(kept)), map.from[texel] = from / float(kept);
        }
    });
}

/// How bright it is by day, before anything is baked: rays run on until they are out of doors.
float Baking::DaylightAt(Vec3 point, Random& dice) const
{
    constexpr int Rays = 2000, Bounces = 5;
    float sum = 0;
    for (int k = 0; k < Rays; k++) {
        Vec3 from = point, way = Normal(dice.InBall());
        float share = EyeOpens / Rays;
        for (int bounce = 0; bounce < Bounces; bounce++) {
            const Hit hit = house.Follow(from, way, dice);
            if (hit.surface < 0 || !house.surfaces[std::size_t(hit.surface)].indoors) {
                sum += share;
                break;
            }
            const Surface& surface = house.surfaces[std::size_t(hit.surface)];
            const Vec3 normal = Dot(surface.facing, way) > 0 ? -surface.facing : surface.facing;
            share *= Dot(surface.colour, One) / 3;
            from = surface.At(hit.u, hit.v) + normal * Off;
            way = Normal(normal + Normal(dice.InBall()));
        }
    }
    return sum;
}

/// Where hardly any daylight comes, lamps burn at noon too.
void Baking::LightDarkRooms()
{
    const auto& rooms = house.rooms->rooms;
    std::vector<float> dark(rooms.size());
    ForEach(int(rooms.size()), [&](int i) {
        Random dice(std::uint64_t(i) + 1);
        constexpr int Places = 12;
        float daylight = 0;
        for (int k = 0; k < Places; k++) {
            const auto& spaces = rooms[std::size_t(i)].spaces;
            const auto& [low, high] = spaces[std::size_t(k) % spaces.size()];
            const float x = dice.Between(0.15f, 0.85f), z = dice.Between(0.15f, 0.85f);
            daylight += DaylightAt({Lerp(low.x, high.x, x), low.y + 1.6f, Lerp(low.z, high.z, z)}, dice) / Places;
        }
        dark[std::size_t(i)] = Smooth((DarkRoom - daylight) / DarkRoom * 2);
    });
    for (Lamp& lamp : house.lamps)
        if (const int room = house.rooms->At(lamp.at); room != Render::Rooms::Outdoors)
            lamp.byDay = dark[std::size_t(room)];
}

/// Corners get the depth that they lose on the screen, and what is too bright for the map ends softly.
void Baking::Finish(LightMap& map) const
{
    ForEach(map.size, [&](int row) {
        for (int i = row * map.size; i < (row + 1) * map.size; i++) {
            if (!map.Used(i)) continue;
            const std::size_t texel = std::size_t(i);
            Light& light = map.gathered[texel];
            const float shade = 1 / (1 + std::max(light.nearness - Open, 0.f) * Contact);
            light = (light + map.direct[texel]) * shade;
            const float most = std::max({light.day.x, light.day.y, light.day.z}) / Brightest;
            light.day = light.day / std::pow(1 + most * most * most, 1 / 3.f);
        }
    });
}

void Baking::Run()
{
    plain.resize(house.surfaces.size());
    ForEach(int(plain.size() / 256 + 1), [&](int block) {
        for (std::size_t i = std::size_t(block) * 256; i < std::min(plain.size(), std::size_t(block + 1) * 256); i++) {
            const Surface& s = house.surfaces[i];
            Random dice(i);
            if (s.model < 0) plain[i] = One * (0.45f + 0.4f * s.facing.y) + SunAt(s.At(0.33f, 0.33f), s.facing, dice);
        }
    });
    LightDarkRooms();
    for (LightMap& map : maps) Shine(map);
    for (int bounce = 0; bounce <= effort.bounces; bounce++) {
        const bool last = bounce == effort.bounces;
        const int step = last ? effort.step : 2;
        std::vector<std::vector<Light>> next;
        for (LightMap& map : maps) {
            Gather(map, last ? effort.last : effort.rays, step, next.emplace_back(map.gathered.size()));
            if (last) map.SmoothWell(next.back(), step);
            else map.Smooth(next.back(), step);
            if (bounce == 0) map.Fill(map.direct);
            map.Fill(next.back());
        }
        for (std::size_t i = 0; i < maps.size(); i++) maps[i].gathered = std::move(next[i]);
    }
}

}
