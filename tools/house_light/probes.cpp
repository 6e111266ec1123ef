#include "tools/house_light/probes.h"

#include <utility>

namespace HouseLight {

namespace {

constexpr float Heights[] = {0.68f, 1.78f};    // metres above the lower end of a room, 8 cm in its floor
constexpr float InRooms = 1.2f, InHalls = 3, InTheOpen = 2.5f,
                Beside = 0.35f;    // metres from one to the next, from walls
constexpr float Hall = 12;         // metres that it is wide
constexpr int Rays = 1500;
constexpr float Nearest = 0.15f;    // metres: closer to things no probe is of use
constexpr float Inside = 0.12f;     // of the rays end behind a surface: the point lies in a cupboard

/// What a surface gets depends on where it faces: the parts of that, as the game adds them up again.
struct Parts {
    std::array<Light, 9> parts;

    void Add(Vec3 way, Light light)
    {
        const auto [x, y, z] = way;
        const float bends[] = {1,
                               2 * y,
                               2 * z,
                               2 * x,
                               3.75f * x * y,
                               3.75f * y * z,
                               0.3125f * (3 * z * z - 1),
                               3.75f * x * z,
                               0.9375f * (x * x - y * y)};
        for (std::size_t i = 0; i < parts.size(); i++) parts[i] = parts[i] + light * bends[i];
    }
};

struct Probe {
    Vec3 position;
    Parts light;
    bool good = false;
};

std::vector<Probe> Spread(const House& house, const std::vector<Ground>& around)
{
    std::vector<Probe> probes;
    const auto fill = [&](Vec3 low, Vec3 high, float apart) {
        const int columns = std::max(int(std::round((high.x - low.x) / apart)), 1);
        const int rows = std::max(int(std::round((high.z - low.z) / apart)), 1);
        for (const float height : Heights)
            for (int i = 0; i < columns * rows; i++)
                probes.push_back(
                    {{low.x + (high.x - low.x) * (float(i % columns) + 0.5f) / float(columns), low.y + height,
                      low.z + (high.z - low.z) * (float(i / columns) + 0.5f) / float(rows)},
                     {}});
    };
    const Vec3 beside{Beside, 0, Beside};
    for (const Render::Rooms::Room& room : house.rooms->rooms)
        for (const auto& [low, high] : room.spaces)
            fill(low + beside, high - beside, std::min(high.x - low.x, high.z - low.z) < Hall ? InRooms : InHalls);
    const std::size_t inside = probes.size();
    for (const Ground& ground : around) fill(ground.low, ground.high, InTheOpen);
    for (std::size_t i = probes.size(); i-- > inside;)
        if (house.rooms->At(probes[i].position) != Render::Rooms::Outdoors)
            probes.erase(probes.begin() + std::ptrdiff_t(i));
    return probes;
}

std::string Numbers(const std::vector<float>& values)
{
    std::string text;
    for (const float value : values) {
        char word[24];
        std::snprintf(word, sizeof word, "%s%.3g", text.empty() ? "" : ", ",
                      double(std::fabs(value) < 0.0005f ? 0 : value));
        text += word;
    }
    return text;
}

}

std::string Probes(const House& house, const Baking& baking, const std::vector<std::string>& names,
                   const std::vector<Ground>& around)
{
    std::vector<Probe> probes = Spread(house, around);
    ForEach(int(probes.size()), [&](int i) {
        Probe& probe = probes[std::size_t(i)];
        Random dice(std::uint64_t(i) + 1);
        const bool indoors = house.rooms->At(probe.position) != Render::Rooms::Outdoors;
        int behind = 0;
        float nearest = INFINITY;
        for (int k = 0; k < Rays; k++) {
            const float y = 1 - 2 * (float(k) + 0.5f) / Rays, r = std::sqrt(1 - y * y), turn = float(k) * 2.3999632f;
            const Vec3 way{r * std::cos(turn), y, r * std::sin(turn)};
            bool back = false;
            float far = 0;
            probe.light.Add(way, baking.Along(probe.position, way, indoors, dice, &back, &far) * (1.f / Rays));
            behind += back, nearest = std::min(nearest, far);
        }
        baking.EachLamp(probe.position, {}, dice, [&](Vec3 way, Light light) { probe.light.Add(way, light * 0.25f); });
        probe.good = float(behind) < Inside * Rays && nearest > Nearest;
    });
    std::string text = "{\"maps\": [";
    for (std::size_t i = 0; i < names.size(); i++)
        text += (i ? ",\n  " : "\n  ") + ("{\"model\": \"" + names[i]) + "\", \"light\": \"" + house.marks[i] + "\"}";
    text += "],\n\"probes\": [";
    const char* between = "\n";
    for (Probe& probe : probes) {
        if (!probe.good) continue;
        std::vector<float> day, lamps;
        for (const Light& part : probe.light.parts) {
            day.insert(day.end(), {part.day.x, part.day.y, part.day.z});
            lamps.push_back(part.lamps);
        }
        char place[80];
        std::snprintf(place, sizeof place, "{\"x\": %.2f, \"y\": %.2f, \"z\": %.2f}", double(probe.position.x),
                      double(probe.position.y), double(probe.position.z));
        text += std::exchange(between, ",\n") + ("  {\"position\": " + std::string(place)) + ", \"day\": [" +
                Numbers(day) + "], \"lamps\": [" + Numbers(lamps) + "]}";
    }
    return text + "]}\n";
}

}
