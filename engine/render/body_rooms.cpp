#include "engine/render/body.h"
#include "engine/render/model.h"

// Where bodies stand among the rooms of buildings.
namespace Engine::Render {

namespace {

constexpr float LargeModel = 4;       // metres from which a model is cut by the rooms it stands in
constexpr float LargestInRoom = 6;    // metres: what is larger and stands still stands out of doors
constexpr float InWalls = 0.35f;      // metres around rooms that still count as the last one
constexpr float Soles = 0.25f;        // by which the boxes around people reach below their feet

}

/// What is small stands in its rooms as a whole, and a landscape around them.
BuildingRef Body::FindBuilding() const
{
    if (!model || !still || model->insteadOf) return nullptr;
    const Box size = model->Bounds();
    return Longest(size) > LargeModel && Longest(size) < Landscape ? shop.buildings.Around(size) : nullptr;
}

/// To a room of the building.
void Body::Assign(Draw& draw) const
{
    const Piece& piece = draw.mesh->piece;
    const int room = piece.room;
    if (!model->inOpenings && piece.ruler.empty() && room < 0)
        draw.outer = piece.shell                                                ? Outer::Shell
                     : room >= Rooms::Between || building->rooms->IsOuter(room) ? Outer::Part
                                                                                : Outer::No;
    draw.room = building->Number(room), draw.inside = room >= 0;
    if (room >= Rooms::Between) return;
    const auto [one, other] = building->passages.Sides(room);    // a frame has the light of its rooms
    draw.room = building->Number(std::max(one, other));
    draw.inside = (float(one >= 0) + float(other >= 0)) / 2;
}

/// It moves, and neither it nor its shadow was in the last picture.
bool Body::MayRide() const
{
    const bool settles = finished && settled && !bending && fileLamps.empty();
    return settles && (made || !still) && !shows && !IsWatched() && !castBefore;
}

void Body::CatchUp()
{
    late = false;
    Stand(), Settle(), Adapt(1);
    Wake();
}

void Body::Settle()
{
    settled = true;
    judged = 0;
    box = drawable->Bounds();
    if (building) {
        for (Draw& draw : draws) draw.arriving = shop.buildings.LightAt(draw.room, draw.box.centre);
        return;
    }
    rooms.clear();
    int room = Rooms::Outdoors;
    const bool large = Longest(box) > LargestInRoom, around = large && (still || !model);
    if (!around) {
        Box above = box;    // whoever stands on a floor isn't in the room below it
        if (skin) above.centre.y += Soles / 2, above.half.y -= Soles / 2;
        shop.buildings.Reach(above, rooms);
        room = shop.buildings.At(box.centre);
        if (room == Rooms::Outdoors && !draws.empty() && shop.buildings.IsNear(box.centre, InWalls))
            room = std::max(draws[0].room, room);    // before the first picture it was in none
    }
    if (room == Rooms::Outdoors || rooms.empty()) rooms.push_back(room);
    else if (large && !shop.buildings.Hold(box)) rooms.push_back(Rooms::Outdoors);    // a bus too long for its garage
    arriving = around ? Arriving{} : shop.buildings.LightAt(room, box.centre);
    for (Draw& draw : draws) {
        if (skin) draw.box = box;
        if (draw.room != room) draw.dressed = 0;
        draw.room = room;
    }
    if (still) Adapt(1);
}

void Body::Resettle(const Building& changed)
{
    if (!drawable || !madeOf) return;
    Wake();
    if (building.get() == &changed) Unite();
    else if (!building && FindBuilding()) madeOf = {};    // made anew in the next picture
    for (Draw& draw : draws)
        if (changed.Has(draw.room)) draw.room = Rooms::Outdoors;
    if (changed.Reaches(box)) settled = false;
}

/// Its pieces go together until workers have made it whole.
void Body::Unite()
{
    building = nullptr, walls = false;
    if (!finished) return void(madeOf = {});
    std::erase_if(draws, [&](const Draw& draw) { return draw.mesh->piece.shell && (Drop(draw), true); });
    for (Draw& draw : draws) draw.outer = Outer::No;
    recuts = true;
}

}
