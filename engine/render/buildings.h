#pragma once

#include "engine/render/interior.h"
#include "engine/render/passages.h"

#include <algorithm>
#include <memory>

namespace Engine::Render {

inline bool Touch(const Box& a, const Box& b)
{
    const Vec3 off = a.centre - b.centre, reach = a.half + b.half;
    return std::fabs(off.x) < reach.x && std::fabs(off.y) < reach.y && std::fabs(off.z) < reach.z;
}

/// What pictures know of an interior.
struct Building {
    Building(const Interior& of, int first);

    const Asset<Rooms> rooms;
    const Asset<Probes> probes;
    const Passages passages;
    const ProbeField light;
    const Box size;     // of all its rooms
    const Box reach;    // of its light, too
    const int first;    // the number of its first room among those of all buildings

    int Number(int own) const { return own < 0 ? own : first + own; }
    int Own(int number) const { return number < 0 ? number : number - first; }
    bool Has(int number) const { return number >= first && number < first + int(rooms->rooms.size()); }
    bool Touches(const Box& box, int own) const;    // a room of its own
    bool Reaches(const Box& box) const { return Touch(reach, box); }
};
using BuildingRef = std::shared_ptr<const Building>;

/// All buildings that are there. Their rooms have numbers, which never come back: no two share one, or Outdoors.
class Buildings {
public:
    std::vector<BuildingRef> Follow(std::span<Interior* const> interiors);    // those that have come or gone
    bool PutOut(std::span<Interior* const> interiors);    // their lamps; true when one has gone on or out
    std::span<const BuildingRef> All() const { return all; }

    int At(Vec3 point) const;                                  // its room
    bool IsNear(Vec3 point, float distance) const;             // to any room
    void Reach(const Box& box, std::vector<int>& in) const;    // adds the rooms that it reaches into
    BuildingRef Around(const Box& box) const;                  // one with a room that it reaches into
    bool Hold(const Box& box) const;                           // one of them all of it

    bool Shines(Vec3 lamp, float reach, int from, int into) const;    // a lamp of one room into another, or outdoors
    bool GetsSun(int room, Vec3 toSun) const;                         // through windows
    Arriving LightAt(int room, Vec3 place) const;
    float Evenness(int room) const;    // of that light, beside the hour's
    bool IsDark(int room) const { return std::ranges::find(dark, room) != dark.end(); }    // its lamps are out

    /// False for a model that was built anew since: its lightmap would show the light of other places.
    bool Fit(const std::string& model, const ModelFile& file) const;

private:
    const Building* With(int room) const;    // none out of doors

    std::vector<BuildingRef> all;
    int rooms = 0;            // so far
    std::vector<int> dark;    // their numbers
};

}
