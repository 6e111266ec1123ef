#include "engine/render/probes.h"

#include "engine/maths/scalar.h"

namespace Engine::Render {

namespace {

constexpr std::size_t Terms = 9, Nearest = 4;
constexpr float InTheOpen = 4,
                FadesOver = 2;       // metres from probes out of doors: there is only the sky; begins before
constexpr float Closest = 0.01f;     // square metres: whoever stands in a probe
constexpr float Noticed = 0.004f;    // of what an open place gets

std::array<float, Terms> TermsOf(Vec3 n)
{
    return {1, n.y, n.z, n.x, n.x * n.y, n.y * n.z, 3 * n.z * n.z - 1, n.x * n.z, n.x * n.x - n.y * n.y};
}

Arriving::Side Facing(const Probes::Probe& probe, Vec3 way)
{
    const auto terms = TermsOf(way);
    Arriving::Side side;
    for (std::size_t i = 0; i < Terms; i++) {
        side.day += Vec3{probe.day[i * 3], probe.day[i * 3 + 1], probe.day[i * 3 + 2]} * terms[i];
        side.lamps += probe.lamps[i] * terms[i];
    }
    return {Most(side.day, {}), std::max(side.lamps, 0.f)};
}

}

void Probes::Check() const
{
    for (std::size_t i = 0; i < probes.size(); i++)
        if (probes[i].day.size() != Terms * 3 || probes[i].lamps.size() != Terms)
            throw BadData("probes[" + std::to_string(i) + "]: it takes 27 numbers of the day and 9 of lamps");
}

void Arriving::Add(const Arriving& other, float weight)
{
    for (std::size_t i = 0; i < sides.size(); i++) {
        sides[i].day += other.sides[i].day * weight;
        sides[i].lamps += other.sides[i].lamps * weight;
    }
    share += other.share * weight;
}

bool Arriving::IsNear(const Arriving& other) const
{
    for (std::size_t i = 0; i < sides.size(); i++)
        if (Distance(sides[i].day, other.sides[i].day) + std::fabs(sides[i].lamps - other.sides[i].lamps) > Noticed)
            return false;
    return std::fabs(share - other.share) < Noticed;
}

ProbeField::ProbeField(const Probes& probes, const Rooms& building)
    : rooms(building.rooms.size() + 1), maps(probes.maps)
{
    for (const Probes::Probe& probe : probes.probes) {
        Known known{probe.position, {{}, 1}};
        for (std::size_t i = 0; i < Sides.size(); i++) known.light.sides[i] = Facing(probe, Sides[i]);
        rooms[std::size_t(building.At(probe.position) + 1)].push_back(known);
        const Box lit{probe.position, One * InTheOpen};
        reach = reach.half == Vec3{} ? lit : Joined(reach, lit);
    }
}

bool ProbeField::Fit(const std::string& path, const ModelFile& file) const
{
    const auto isOf = [&](const Probes::Made& map) { return path.ends_with("/" + map.model); };
    const auto map = std::ranges::find_if(maps, isOf);
    if (map == maps.end() || file.nodes.empty()) return true;
    const auto word = file.nodes[0].words.find("light");
    return word != file.nodes[0].words.end() && word->second == map->light;
}

Arriving ProbeField::At(int room, Vec3 place) const
{
    struct Choice {
        float square;
        const Known* probe;
    };
    std::array<Choice, Nearest + 1> chosen;
    std::size_t count = 0;
    if (std::size_t(room + 1) >= rooms.size()) return {};
    for (const Known& probe : rooms[std::size_t(room + 1)]) {
        const Vec3 off = probe.at - place;
        const Choice choice{std::max(Dot(off, off), Closest), &probe};
        std::size_t at = count;
        for (; at > 0 && chosen[at - 1].square > choice.square; at--) chosen[at] = chosen[at - 1];
        chosen[at] = choice;
        count = std::min(count + 1, Nearest);
    }
    Arriving light;
    float sum = 0;
    for (std::size_t i = 0; i < count; i++) sum += 1 / chosen[i].square;
    for (std::size_t i = 0; i < count; i++) light.Add(chosen[i].probe->light, 1 / (chosen[i].square * sum));
    if (room == Rooms::Outdoors && count) light.share = Hold01((InTheOpen - std::sqrt(chosen[0].square)) / FadesOver);
    return light;
}

}
