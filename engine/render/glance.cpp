#include "engine/render/glance.h"

#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/skin.h"

#include <limits>

namespace Engine::Render {

namespace {

// metres
constexpr float Rim = 0.3f;            // of a roof, from where one looks down past it
constexpr float Nearest = 1.05f;       // to walls and furniture around the eye, mostly
constexpr float Endless = 10000;       // farther than any camera sees
constexpr float UsualHeight = 720;     // pixels
constexpr float Smallest = 0.5f;       // of that: what small pictures save
constexpr float UsualView = 0.577f;    // the tangent of half its angle
constexpr float Speck = 0.0035f;       // size by distance below which a model is left out
constexpr std::size_t MostFine = 3;    // people: ten of them would cost more than the street where they stand
constexpr float Stays = 1.15f;         // so much larger must another one be to take the place of one of them

float TerraceOf(const Rooms& rooms)
{
    const auto floor = std::ranges::find(rooms.solids, true, &Rooms::Solid::fromAbove);
    return floor == rooms.solids.end() ? std::numeric_limits<float>::infinity() : floor->high.y;
}

Box Around(const Camera& camera)
{
    Box seen{camera.object.Position(), {}};
    for (const float x : {0.f, 1.f})
        for (const float y : {0.f, 1.f}) seen = Joined(seen, {camera.FromView({x, y, Endless}), {}});
    return seen;
}

/// The space that a camera sees through a part of its picture.
View Through(const Camera& camera, const Area& part)
{
    View view = camera.Sees();
    const Place eye = camera.object.WorldPlace();
    const float up = std::tan(camera.fieldOfView / DegreesPerRadian / 2), side = up * camera.Aspect();
    const Vec3 inward[] = {
        {1, 0, -part.low.x * side}, {-1, 0, part.high.x * side}, {0, 1, -part.low.y * up}, {0, -1, part.high.y * up}};
    for (std::size_t i = 0; i < 4; i++) {
        const Vec3 normal = eye.rotation * Normal(inward[i]);
        view.planes[i + 2] = {normal, -Dot(normal, eye.position)};
    }
    return view;
}

}

bool Glance::Look(const Camera& from, std::span<const StandIn> standIns, float pixels)
{
    eye = from.object.Position(), whole = from.Sees(), around = Around(from), layers = from.layers;
    slope = std::tan(from.fieldOfView / DegreesPerRadian / 2);
    // coarser shapes are made for pictures of a phone's size
    fineness = shop.profile.detail * std::max(pixels / UsualHeight, from.target ? Smallest : 1) * (UsualView / slope);

    bool anew = TakeBuildings();
    Outlook now{from.object.WorldPlace(),
                from.fieldOfView,
                from.Aspect(),
                from.closest,
                from.farthest,
                fineness,
                shop.profile.detail,
                layers,
                {}};
    for (const StandIn& coarse : standIns) coarse.fine->replaced = false;
    const auto isNear = [this](const Body& fine, float beyond) {
        if (!fine.IsFinished() && !fine.drawable->IsRead()) return false;    // how large it is stands in its file
        return Distance(fine.IsFinished() ? fine.box : fine.drawable->Bounds(), eye) <= beyond;
    };
    for (const StandIn& coarse : standIns) {
        if (isNear(*coarse.fine, coarse.beyond)) continue;
        coarse.fine->replaced = true;
        if (coarse.of) now.closed.push_back(coarse.of);
    }
    anew |= std::exchange(outlook, now) != now;
    if (!anew) return false;
    for (Inside& inside : insides)
        inside.closed = std::ranges::find(now.closed, inside.building.get()) != now.closed.end();
    LookInto(from);
    FindSolids();
    return true;
}

bool Glance::TakeBuildings()
{
    const std::span<const BuildingRef> all = shop.buildings.All();
    const auto isKnown = [](const Inside& inside, const BuildingRef& building) { return inside.building == building; };
    if (std::ranges::equal(insides, all, isKnown)) return false;
    insides.clear();
    for (const BuildingRef& building : all)
        insides.push_back(
            {.building = building, .sight = Sight(building->passages), .terrace = TerraceOf(*building->rooms)});
    return true;
}

/// From a room one sees others, and the open through its doors and windows; through those, other buildings.
void Glance::LookInto(const Camera& from)
{
    const Sight::Eye look{from.object.WorldPlace(), from.fieldOfView, from.Aspect()};
    const std::span<const Area> everything(&Sight::Everything, 1);
    std::span<const Area> open = everything, glimpses;
    here = nullptr;
    for (Inside& inside : insides) {
        const int room = here || inside.closed ? Rooms::Outdoors : inside.building->passages.Around(eye);
        inside.around = room == Rooms::Outdoors && Distance(inside.building->size, eye) > 0;
        if (room == Rooms::Outdoors) continue;
        here = &inside;
        inside.sight.Look(look, room, everything);
        open = inside.sight.Of(Rooms::Outdoors), glimpses = inside.sight.WallsOf(Rooms::Outdoors);
    }
    views.clear();
    outdoors = Open(from, open, glimpses);
    for (Inside& inside : insides) {
        if (&inside != here) inside.sight.Look(look, Rooms::Outdoors, inside.closed ? std::span<const Area>{} : open);
        inside.rooms.clear();
        for (int room = 0; room < std::ssize(inside.building->rooms->rooms); room++)
            inside.rooms.push_back(Open(from, inside.sight.Of(room), inside.sight.WallsOf(room)));
    }
}

Glance::Range Glance::Open(const Camera& from, std::span<const Area> seen, std::span<const Area> walls)
{
    Range range{views.size(), views.size() + seen.size(), views.size() + seen.size() + walls.size()};
    for (const Area& area : seen) views.push_back(Through(from, area));
    for (const Area& area : walls) views.push_back(Through(from, area));
    return range;
}

void Glance::FindSolids()
{
    solids.clear();
    for (const Inside& inside : insides)
        for (const Rooms::Solid& solid : inside.building->rooms->solids) {
            const Box box = Between(solid.low, solid.high);
            const Vec3 below{eye.x, box.centre.y, eye.z};
            const bool over = eye.y >= solid.high.y && Distance(box, below) < Rim;
            if ((solid.fromAbove ? over : inside.around) && whole.MayShow(box)) solids.push_back(box);
        }
}

bool Glance::MayShow(const Group& group) const
{
    if (group.members.empty()) return false;
    return group.place.rooms.empty() ||
           (group.largest > Speck * Distance(group.box, eye) && SeesAny(group.place.rooms, group.box));
}

bool Glance::MayShow(const Party& party) const
{
    return party.reach > Speck * Distance(party.box, eye) && SeesAny(party.rooms, party.box);
}

bool Glance::Shows(const Body& body) const
{
    if (body.replaced || (body.insteadOf && !body.insteadOf->replaced)) return false;
    const auto isInView = [&] {
        return Length(body.box.half) > Speck * Distance(body.box.centre, eye) && SeesAny(body.rooms, body.box);
    };
    if (!body.building && !isInView()) return false;
    const Drawable* drawable = body.drawable.Get();
    return drawable && drawable->Live() && !drawable->hidden && (layers >> drawable->object.layer & 1);
}

bool Glance::Shows(const Body& body, const Body::Draw& draw, int level) const
{
    if (!IsDue(draw) || (least > 0 && Share(draw.box, eye) < least)) return false;
    if (!(body.building ? SeesPart(body, draw) : body.skin ? draw.level == level : SeesAny(body.rooms, draw.box)))
        return false;
    const bool outside =
        draw.room == Rooms::Outdoors || draw.outer != Body::Outer::No || (body.model && body.model->inOpenings);
    return !outside || !IsHidden(draw.box);
}

/// Coarse models that stand for finer ones, and nodes with plain twins, give way at one distance: never both, never none.
bool Glance::IsDue(const Body::Draw& draw) const
{
    const Piece& piece = draw.mesh->piece;
    if (!draw.ruler || (piece.from == 0 && !piece.vanishes && !draw.ruler->twin)) return true;
    const Box& whole = piece.vanishes ? draw.box : draw.ruler->box;    // others show the same node elsewhere
    const float distance = Distance(whole, eye);
    const float reach = shop.profile.detail;
    const bool waits = !piece.vanishes && draw.ruler->away > 0;    // for all of the finer one
    return piece.from > 0 ? distance > piece.from * reach || waits : distance <= piece.to * reach && !waits;
}

float Glance::ShareOf(const Body& body) const
{
    return body.box.half.y / (std::max(Distance(eye, body.box.centre), 0.1f) * slope);
}

void Glance::Crowd(std::span<const Body* const> people)
{
    finest.clear();
    for (const Body* body : people)
        if (!body->IsRough() && body->shows && SuitingLevel(*body) == body->FinestLevel()) finest.push_back(body);
    const auto weight = [this](const Body* body) {
        return ShareOf(*body) * (std::ranges::find(fine, body) == fine.end() ? 1 : Stays);
    };
    std::ranges::sort(finest, std::greater(), weight);
    finest.resize(std::min(finest.size(), MostFine));
    fine.swap(finest);
}

int Glance::LevelOf(const Body& body) const
{
    if (!body.skin) return 0;
    const int level = SuitingLevel(body);
    if (body.IsRough() || level > body.FinestLevel() || std::ranges::find(fine, &body) != fine.end()) return level;
    int next = 99;
    for (const Body::Draw& draw : body.draws)
        if (draw.level > level) next = std::min(next, draw.level);
    return next == 99 ? level : next;
}

int Glance::SuitingLevel(const Body& body) const
{
    const float share = ShareOf(body);
    const std::vector<float>& levels = body.skin->levels;
    int wanted = std::max(body.skin->finest, shop.profile.finestBody), best = -1;
    while (wanted < std::ssize(levels) && share * shop.profile.detail < levels[std::size_t(wanted)]) wanted++;
    for (const Body::Draw& draw : body.draws)
        if (draw.level <= wanted) best = std::max(best, draw.level);
    return best < 0 ? body.FinestLevel() : best;
}

float Glance::Fineness(const Box& box) const { return std::max(Distance(box, eye), Nearest) / fineness; }

bool Glance::Sees(const Range& range, const Box& box, bool walls) const
{
    if (!Touch(around, box)) return false;
    const auto first = views.begin() + std::ptrdiff_t(range.first);
    const auto end = views.begin() + std::ptrdiff_t(walls ? range.end : range.walls);
    return std::any_of(first, end, [&](const View& view) { return view.MayShow(box); });
}

bool Glance::SeesAny(std::span<const int> of, const Box& box) const
{
    return std::ranges::any_of(of, [&](int room) {
        if (room < 0) return Sees(outdoors, box);
        const auto inside = std::ranges::find_if(insides, [&](const Inside& i) { return i.building->Has(room); });
        return inside != insides.end() && Sees(inside->rooms[std::size_t(inside->building->Own(room))], box);
    });
}

bool Glance::IsHidden(const Box& box) const
{
    return std::ranges::any_of(solids, [&](const Box& solid) { return Hides(solid, box, eye); });
}

/// One piece of a model that the rooms of a building have cut.
bool Glance::SeesPart(const Body& body, const Body::Draw& draw) const
{
    const Inside& inside = *std::ranges::find(insides, body.building, &Inside::building);
    const Piece& piece = draw.mesh->piece;
    const auto sees = [&](int room, bool walls) {
        return Sees(room < 0 ? outdoors : inside.rooms[std::size_t(room)], draw.box, walls);
    };
    if (body.model->inOpenings) {    // some show their backs, through other windows of their room
        const bool hung = &inside != here && !inside.closed && !inside.sight.LooksInto(piece.room);
        return hung && sees(inside.building->passages.Before(piece.room, eye), true);
    }
    if (draw.outer != Body::Outer::No && (draw.outer == Body::Outer::Shell) != inside.around) return false;
    if (draw.outer == Body::Outer::Shell) {    // from below nobody sees what stands on the roof
        if (!body.walls && draw.box.centre.y - draw.box.half.y > eye.y) return false;
        // from above one sees what stands there from all sides, also past the parapet
        const bool onTop = std::min(eye.y, draw.box.centre.y + draw.box.half.y) >= inside.terrace;
        if (!onTop && !Render::Shows(inside.building->size, OuterWall(piece.block & 0xff), eye)) return false;
    }
    if (piece.room >= Rooms::Between)
        return sees(piece.room, body.walls);    // indoors things between rooms lie in their walls
    const auto [one, other] = inside.building->passages.Sides(piece.room);
    return sees(one, body.walls) || sees(other, body.walls);
}

}
