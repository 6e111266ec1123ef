#include "engine/render/glance.h"

#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/skin.h"

namespace Engine::Render {

namespace {

// metres
constexpr float ThroughGlass = 3;      // plain twins serve so much sooner for who looks out of a window
constexpr float Eaves = 0.3f;          // from the rim of a terrace, over which one looks down
constexpr float Nearest = 1.2f;        // to walls and furniture around the eye, mostly
constexpr float UsualHeight = 720;     // pixels
constexpr float Smallest = 0.5f;       // of that: what small pictures save
constexpr float UsualView = 0.577f;    // the tangent of half its angle
constexpr float Speck = 0.0035f;       // size by distance below which a model is left out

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

void Glance::Look(const Camera& from, std::span<const StandIn> standIns, float pixels)
{
    eye = from.object.Position(), whole = from.Sees(), layers = from.layers;
    slope = std::tan(from.fieldOfView / DegreesPerRadian / 2);
    // coarser shapes are made for pictures of a phone's size
    fineness = shop.profile.detail * std::max(pixels / UsualHeight, from.target ? Smallest : 1) * (UsualView / slope);

    closed = false;
    replaced.clear();
    for (const StandIn& coarse : standIns) {
        if (Distance(coarse.fine->Bounds(), eye) <= coarse.beyond) continue;
        replaced.insert(coarse.fine);
        closed |= coarse.house;
    }

    if (std::exchange(sightOf, shop.built) != shop.built) sight = shop.sight;
    sight.Look(from.object.WorldPlace(), from.fieldOfView, from.Aspect(), !closed);
    outdoors = sight.Here() == Rooms::Outdoors;
    around = outdoors && Distance(shop.house, eye) > 0;
    sights.clear(), views.clear();
    for (int room = Rooms::Outdoors; shop.rooms && room < int(shop.rooms->rooms.size()); room++) {
        RoomSight& into = sights.emplace_back();
        into.first = views.size();
        for (const Area& area : sight.Of(room)) views.push_back(Through(from, area));
        into.walls = views.size();
        for (const Area& area : sight.Behind(room)) views.push_back(Through(from, area));
        into.end = views.size();
    }
}

bool Glance::Shows(const Body& body) const
{
    if (!body.drawable) return false;
    const Drawable& drawable = *body.drawable;
    if (!drawable.Live() || drawable.hidden || !(layers >> drawable.object.layer & 1)) return false;
    if (replaced.contains(&drawable)) return false;
    if (body.model && body.model->insteadOf && !replaced.contains(body.model->insteadOf.Get())) return false;
    if (body.cut) return true;
    return Length(body.box.half) > Speck * Distance(body.box.centre, eye) && SeesAny(body.rooms, body.box);
}

bool Glance::Shows(const Body& body, const Body::Draw& draw, int level) const
{
    if (!IsDue(draw)) return false;
    if (!(body.cut ? SeesPart(body, draw) : body.skin ? draw.level == level : SeesAny(body.rooms, draw.box)))
        return false;
    const bool outside =
        draw.room == Rooms::Outdoors || draw.outer != Body::Outer::No || (body.model && body.model->curtains);
    return !outside || !IsBehindHouse(draw.box);
}

/// Coarse models that stand for finer ones, and nodes with plain twins, give way at one distance: never both, never none.
bool Glance::IsDue(const Body::Draw& draw) const
{
    const Piece& piece = draw.mesh->piece;
    if (piece.from == 0 && (piece.to == 0 || (!piece.vanishes && !shop.HasTwin(piece)))) return true;
    const auto ruler = shop.rulers.find(piece.ruler);
    const float distance =
        Distance(ruler == shop.rulers.end() ? draw.box : ruler->second.box, eye) * (outdoors ? 1 : ThroughGlass);
    const float reach = shop.profile.detail;
    return piece.from > 0 ? distance > piece.from * reach : distance <= piece.to * reach;
}

int Glance::LevelOf(const Body& body) const
{
    if (!body.skin) return 0;
    const float distance = std::max(Distance(eye, body.box.centre), 0.1f);
    const float share = body.box.half.y / (distance * slope);
    const std::vector<float>& levels = body.skin->levels;
    int wanted = std::max(body.skin->finest, shop.profile.finestBody), best = -1, first = 99;
    while (wanted < std::ssize(levels) && share * shop.profile.detail < levels[std::size_t(wanted)]) wanted++;
    for (const Body::Draw& draw : body.draws) {
        if (draw.level <= wanted) best = std::max(best, draw.level);
        first = std::min(first, draw.level);
    }
    return best < 0 ? first : best;
}

float Glance::Fineness(const Body::Draw& draw) const { return std::max(Distance(draw.box, eye), Nearest) / fineness; }

bool Glance::Sees(int room, const Box& box, bool walls) const
{
    if (!shop.rooms) return whole.MayShow(box);
    if (room == Rooms::Between) room = Rooms::Outdoors;    // indoors such things lie in the thickness of walls
    const auto through = [&](int side) {
        const RoomSight& into = sights[std::size_t(side + 1)];
        return std::any_of(views.begin() + std::ptrdiff_t(into.first),
                           views.begin() + std::ptrdiff_t(walls ? into.end : into.walls),
                           [&](const View& view) { return view.MayShow(box); });
    };
    if (room >= Rooms::Outdoors) return through(room);
    const auto [one, other] = sight.Sides(room);
    return through(one) || through(other);
}

bool Glance::SeesAny(std::span<const int> of, const Box& box) const
{
    return std::any_of(of.begin(), of.end(), [&](int room) { return Sees(room, box); });
}

/// Nobody sees through its storeys from around them, nor through the floor of its terrace from above.
bool Glance::IsBehindHouse(const Box& box) const
{
    const Box &house = shop.house, &core = shop.core;
    if (around) return Hides(core, box, eye);
    if (!shop.rooms || eye.y < core.centre.y + core.half.y) return false;
    const Vec3 half{house.half.x - Eaves, core.half.y, house.half.z - Eaves};
    const Vec3 centre{house.centre.x, core.centre.y, house.centre.z};
    return Hides({centre, half}, box, eye);
}

/// One piece of a model that the rooms of the house have cut.
bool Glance::SeesPart(const Body& body, const Body::Draw& draw) const
{
    const Piece& piece = draw.mesh->piece;
    if (body.model->curtains) return outdoors && !closed && !sight.LooksInto(piece.room) && whole.MayShow(draw.box);
    if (draw.outer != Body::Outer::No && (draw.outer == Body::Outer::Shell) != around) return false;
    if (draw.outer == Body::Outer::Shell) {    // from below nobody sees what stands on the roof
        if (!body.walls && draw.box.centre.y - draw.box.half.y > eye.y) return false;
        if (!Render::Shows(shop.house, OuterWall(piece.block & 0xff), eye)) return false;
    }
    return Sees(piece.room, draw.box, body.walls);
}

}
