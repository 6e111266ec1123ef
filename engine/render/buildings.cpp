#include "engine/render/buildings.h"

#include <algorithm>

namespace Engine::Render {

Building::Building(const Interior& of, int first)
    : rooms(of.rooms),
      probes(of.probes),
      passages(rooms),
      light(probes ? ProbeField(*probes, *rooms) : ProbeField()),
      size(rooms->Size()),
      reach(light.Reach().half == Vec3{} ? size : Joined(size, light.Reach())),
      first(first)
{}

bool Building::Touches(const Box& box, int own) const
{
    return std::ranges::any_of(rooms->rooms[std::size_t(own)].spaces,
                               [&](const Rooms::Space& space) { return Touch(box, Between(space.low, space.high)); });
}

static bool IsOf(const Building& building, const Interior* interior)
{
    return interior->Live() && building.rooms.Get() == interior->rooms.Get() &&
           building.probes.Get() == interior->probes.Get();
}

std::vector<BuildingRef> Buildings::Follow(std::span<Interior* const> interiors)
{
    std::vector<BuildingRef> changed;
    std::erase_if(all, [&](const BuildingRef& building) {
        const bool stays = std::ranges::any_of(interiors, [&](const Interior* i) { return IsOf(*building, i); });
        if (!stays) changed.push_back(building);
        return !stays;
    });
    for (const Interior* interior : interiors) {
        const auto isKnown = [&](const BuildingRef& building) { return IsOf(*building, interior); };
        if (!interior->Live() || !interior->rooms || std::ranges::any_of(all, isKnown)) continue;
        changed.push_back(all.emplace_back(std::make_shared<Building>(*interior, rooms)));
        rooms += int(interior->rooms->rooms.size());
    }
    return changed;
}

bool Buildings::PutOut(std::span<Interior* const> interiors)
{
    std::vector<int> now;
    for (const Interior* interior : interiors)
        for (const BuildingRef& building : all)
            if (!interior->dark.empty() && IsOf(*building, interior))
                for (const int room : interior->dark) now.push_back(building->Number(room));
    return std::exchange(dark, now) != now;
}

const Building* Buildings::With(int room) const
{
    const auto found = std::ranges::find_if(all, [&](const BuildingRef& building) { return building->Has(room); });
    return found == all.end() ? nullptr : found->get();
}

int Buildings::At(Vec3 point) const
{
    for (const BuildingRef& building : all) {
        if (!building->size.Contains(point)) continue;
        if (const int room = building->rooms->At(point); room != Rooms::Outdoors) return building->Number(room);
    }
    return Rooms::Outdoors;
}

bool Buildings::IsNear(Vec3 point, float distance) const
{
    return std::ranges::any_of(all, [&](const BuildingRef& building) {
        return Distance(building->size, point) < distance && building->rooms->IsNear(point, distance);
    });
}

void Buildings::Reach(const Box& box, std::vector<int>& in) const
{
    for (const BuildingRef& building : all)
        for (int room = 0; Touch(building->size, box) && room < std::ssize(building->rooms->rooms); room++)
            if (building->Touches(box, room)) in.push_back(building->Number(room));
}

BuildingRef Buildings::Around(const Box& box) const
{
    for (const BuildingRef& building : all)
        for (int room = 0; Touch(building->size, box) && room < std::ssize(building->rooms->rooms); room++)
            if (building->Touches(box, room)) return building;
    return nullptr;
}

bool Buildings::Hold(const Box& box) const
{
    return std::ranges::any_of(all, [&](const BuildingRef& building) {
        return building->size.Contains(box.centre - box.half) && building->size.Contains(box.centre + box.half);
    });
}

bool Buildings::Shines(Vec3 lamp, float reach, int from, int into) const
{
    if (from == into) return true;
    const Building* of = With(std::max(from, into));    // one of the two may be out of doors
    const int least = std::min(from, into);
    return of && (least < 0 || of->Has(least)) && of->passages.Shines(lamp, reach, of->Own(from), of->Own(into));
}

bool Buildings::GetsSun(int room, Vec3 toSun) const
{
    const Building* of = With(room);
    return of && of->passages.GetsSun(of->Own(room), toSun);
}

Arriving Buildings::LightAt(int room, Vec3 place) const
{
    if (const Building* of = With(room)) return of->light.At(of->Own(room), place);
    Arriving light;
    if (room != Rooms::Outdoors) return light;
    for (const BuildingRef& building : all)
        if (building->reach.Contains(place))
            if (const Arriving other = building->light.At(room, place); other.share > light.share) light = other;
    return light;
}

float Buildings::Evenness(int room) const
{
    const Building* of = With(room);
    return of ? of->rooms->evenness : 0;
}

bool Buildings::Fit(const std::string& model, const ModelFile& file) const
{
    return std::ranges::all_of(all, [&](const BuildingRef& building) { return building->light.Fit(model, file); });
}

}
