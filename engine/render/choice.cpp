#include "engine/core/marker.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/skeleton.h"
#include "engine/render/skin.h"
#include "engine/render/stage.h"

namespace Engine::Render {

namespace {

// metres
constexpr float BelowEye = 0.25f;      // ceilings and lamps hang above that, and would darken the whole room
constexpr float Grounded = 14;         // metres up to which people darken the ground below them
constexpr float ThroughGlass = 3;      // plain twins serve so much sooner for who looks out of a window
constexpr float Eaves = 0.3f;          // from the rim of a terrace, over which one looks down
constexpr float WeakSun = 0.15f;       // of which nobody casts a shadow
constexpr float SunStep = 0.007f;      // of its direction, about 0.4 degrees
constexpr float Nearest = 1.2f;        // to walls and furniture around the eye, mostly
constexpr float UsualHeight = 720;     // pixels
constexpr float UsualView = 0.577f;    // the tangent of half its angle
constexpr float Speck = 0.0035f;       // size by distance below which a model is left out

constexpr std::uint64_t Forgotten = 900;    // pictures since something was last in sight

float Strength(Vec3 light) { return std::max({light.x, light.y, light.z}); }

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

void Picture::Stage::Aim(const Camera& camera)
{
    const Marker timing("Picture.Aim");
    const Place eye = camera.object.WorldPlace();
    lens.setProjection(camera.fieldOfView, double(camera.Aspect()), camera.closest, camera.farthest,
                       F::Camera::Fov::VERTICAL);
    lens.setModelMatrix(CameraToLibrary(eye));

    const Vec3 ahead = Normal(OnPlane(eye.rotation * Forward, Up)), sun = air.hour.toSun;
    const bool turned = Distance(sun, sunAimed) > SunStep, anew = turned || shop.newShadows;
    if (turned) sunAimed = sun;
    shop.newShadows = false;
    const auto follow = [&](SunMap& map, Vec3 from, Vec3 towards) {
        if (!map.IsUsed()) return false;
        const Vec3 wanted = map.Before(from, ahead);
        const bool far = Distance(wanted, map.Wanted()) > map.Slack();
        if ((anew || far) && map.Aim(wanted, towards)) air.version++;
        return anew || far;
    };
    if (follow(maps.near, eye.position, sunAimed)) Cast(maps.near, true);
    if (follow(maps.far, eye.position, sunAimed)) Cast(maps.far, false);
    if (follow(maps.above, eye.position - Up * BelowEye, Up)) Cast(maps.above, true);
    follow(maps.moving, eye.position, sunAimed);
}

void Picture::Stage::Cast(SunMap& map, bool fine)
{
    for (const auto& [drawable, body] : bodies) {
        if (!body->still || !body->IsFinished()) continue;
        const bool standsIn = body->model->insteadOf && body->model->insteadOf->File();
        const bool casts = drawable->Live() && drawable->castsShadow && !drawable->hidden && !body->model->curtains &&
                           (fine ? !standsIn : !replaceable.contains(drawable));
        for (const Body::Draw& draw : body->draws) {
            if (!draw.caster) continue;
            const Piece& piece = draw.mesh->piece;
            const bool suits = fine ? piece.from == 0 : piece.to == 0 || !HasTwin(piece);
            if (&map == &maps.above && body->IsBaked(draw)) {    // its shade is in the lightmaps
                map.scene.remove(draw.caster);
                continue;
            }
            const bool reaches = Distance(draw.box, map.Centre()) < map.Width() * 0.75f;
            if (casts && suits && reaches) map.scene.addEntity(draw.caster);
            else map.scene.remove(draw.caster);
        }
    }
    map.stale = true;
}

bool Picture::Stage::HasTwin(const Piece& piece) const
{
    const auto found = shop.rulers.find(piece.ruler);
    return found != shop.rulers.end() && found->second.twin;
}

/// Coarse models that stand for finer ones, and nodes with plain twins, give way at one distance: never both, never none.
bool Picture::Stage::IsDue(const Body::Draw& draw, Vec3 eye) const
{
    const Piece& piece = draw.mesh->piece;
    if (piece.from == 0 && (piece.to == 0 || (!piece.vanishes && !HasTwin(piece)))) return true;
    const auto ruler = shop.rulers.find(piece.ruler);
    const float distance = Distance(ruler == shop.rulers.end() ? draw.box : ruler->second.box, eye) *
                           (glance->outdoors ? 1 : ThroughGlass);
    const float reach = air.profile.detail;
    return piece.from > 0 ? distance > piece.from * reach : distance <= piece.to * reach;
}

int Picture::Stage::LevelOf(const Body& body, const Camera& camera) const
{
    if (!body.skin) return 0;
    const float distance = std::max(Distance(camera.object.Position(), body.box.centre), 0.1f);
    const float share = body.box.half.y / (distance * std::tan(camera.fieldOfView / DegreesPerRadian / 2));
    const std::vector<float>& levels = body.skin->levels;
    int wanted = std::max(body.skin->finest, air.profile.finestBody), best = -1, first = 99;
    while (wanted < std::ssize(levels) && share * air.profile.detail < levels[std::size_t(wanted)]) wanted++;
    for (const Body::Draw& draw : body.draws) {
        if (draw.level <= wanted) best = std::max(best, draw.level);
        first = std::min(first, draw.level);
    }
    return best < 0 ? first : best;
}

/// Who moves casts anew in every picture, as coarse as he is drawn.
void Picture::Stage::CastMoving(Body& body, int level, bool seen)
{
    if (body.still) return;
    const bool casts = maps.moving.IsUsed() && body.drawable->Live() && body.drawable->castsShadow &&
                       !body.drawable->hidden && Strength(air.hour.sunLight) > WeakSun &&
                       Distance(body.box, maps.moving.Centre()) < maps.moving.Width() / 2;
    for (Body::Draw& draw : body.draws) {
        const bool on = casts && draw.caster && draw.level == level;
        if (on != draw.casts) on ? maps.moving.scene.addEntity(draw.caster) : maps.moving.scene.remove(draw.caster);
        draw.casts = on;
    }
    movers |= casts;
    if (!body.skin) return;
    if (seen || casts) body.Pose(level);
    if (Skeleton* skeleton = body.drawable->object.Get<Skeleton>()) skeleton->Seen(seen || casts);
}

/// Finds out who stands in for whom. True when a plain twin stands for the house: then nobody looks into it.
bool Picture::Stage::Replace(Vec3 eye)
{
    bool closed = false;
    replaced.clear(), replaceable.clear();
    for (const auto& [drawable, body] : bodies) {
        const Model* coarse = body->model;
        if (!coarse || !coarse->Live() || !coarse->insteadOf || !coarse->File()) continue;
        const Model* fine = coarse->insteadOf.Get();
        replaceable.insert(fine);
        if (Distance(fine->Bounds(), eye) <= coarse->beyond) continue;
        replaced.insert(fine);
        const auto of = bodies.find(fine);
        closed |= of != bodies.end() && of->second->walls;
    }
    return closed;
}

bool Picture::Stage::Sees(int room, const Box& box, bool walls) const
{
    if (!shop.rooms) return glance->whole.MayShow(box);
    if (room == Rooms::Between) room = Rooms::Outdoors;    // indoors such things lie in the thickness of walls
    const auto through = [&](int side) {
        const RoomSight& sight = sights[std::size_t(side + 1)];
        return std::any_of(views.begin() + std::ptrdiff_t(sight.first),
                           views.begin() + std::ptrdiff_t(walls ? sight.end : sight.walls),
                           [&](const View& view) { return view.MayShow(box); });
    };
    if (room >= Rooms::Outdoors) return through(room);
    const auto [one, other] = air.sight.Sides(room);
    return through(one) || through(other);
}

bool Picture::Stage::SeesAny(std::span<const int> of, const Box& box) const
{
    return std::any_of(of.begin(), of.end(), [&](int room) { return Sees(room, box); });
}

/// Nobody sees through its storeys from around them, nor through the floor of its terrace from above.
bool Picture::Stage::IsBehindHouse(const Box& box) const
{
    if (glance->around) return Hides(core, box, glance->eye);
    if (!shop.rooms || glance->eye.y < core.centre.y + core.half.y) return false;
    const Vec3 half{house.half.x - Eaves, core.half.y, house.half.z - Eaves};
    const Vec3 centre{house.centre.x, core.centre.y, house.centre.z};
    return Hides({centre, half}, box, glance->eye);
}

/// One piece of a model that the rooms of the house have cut.
bool Picture::Stage::SeesPart(const Body& body, const Body::Draw& draw) const
{
    const Piece& piece = draw.mesh->piece;
    const Vec3 eye = glance->eye;
    if (body.model->curtains)
        return glance->outdoors && !glance->closed && !air.sight.LooksInto(piece.room) &&
               glance->whole.MayShow(draw.box);
    if (draw.outer != Body::Outer::No && (draw.outer == Body::Outer::Shell) != glance->around) return false;
    if (draw.outer == Body::Outer::Shell) {    // from below nobody sees what stands on the roof
        if (!body.walls && draw.box.centre.y - draw.box.half.y > eye.y) return false;
        if (!Shows(house, OuterWall(piece.block & 0xff), eye)) return false;
    }
    return Sees(piece.room, draw.box, body.walls);
}

/// Feet and what stands on them darken the ground a little, sun or not.
void Picture::Stage::Ground(const Body& body)
{
    const float share = Hold01((Grounded - Distance(body.box.centre, glance->eye)) / 4);
    if (share <= 0) return;
    const std::vector<Vec3> soles = body.skin->Soles();
    Vec3 middle;
    for (const Vec3 sole : soles) {
        contacts.Add(sole + Up * 0.012f, 0.17f, 0.6f * share);
        middle += sole / float(soles.size());
    }
    if (!soles.empty()) contacts.Add(middle + Up * 0.01f, 0.42f, 0.4f * share);
}

void Picture::Stage::Choose(const Camera& camera, Figures& figures)
{
    const Marker timing("Picture.Choose");
    figures.triangles = figures.draws = 0;
    const Vec3 eye = camera.object.Position();
    const bool closed = Replace(eye);
    air.sight.Look(camera.object.WorldPlace(), camera.fieldOfView, camera.Aspect(), !closed);
    const bool outdoors = air.sight.Here() == Rooms::Outdoors;
    glance.emplace(Glance{eye, camera.Sees(), outdoors, closed, outdoors && Distance(house, eye) > 0});
    sights.clear(), views.clear();
    for (int room = Rooms::Outdoors; shop.rooms && room < int(shop.rooms->rooms.size()); room++) {
        RoomSight& sight = sights.emplace_back();
        sight.first = views.size();
        for (const Area& area : air.sight.Of(room)) views.push_back(Through(camera, area));
        sight.walls = views.size();
        for (const Area& area : air.sight.Behind(room)) views.push_back(Through(camera, area));
        sight.end = views.size();
    }

    // coarser shapes are made for pictures of a phone's size
    const float fineness = air.profile.detail * std::max(size.y / UsualHeight, 1.f) *
                           (UsualView / std::tan(camera.fieldOfView / DegreesPerRadian / 2));
    movers = false;
    for (const auto& [drawable, body] : bodies) {
        if (!body->IsFinished()) continue;
        const bool shows = IsDue(*body, camera);
        const int level = LevelOf(*body, camera);
        Drawable::Cost cost;
        for (Body::Draw& draw : body->draws) {
            bool on = shows && IsDue(draw, eye) &&
                      (body->cut    ? SeesPart(*body, draw)
                       : body->skin ? draw.level == level
                                    : SeesAny(body->rooms, draw.box));
            const bool outside =
                draw.room == Rooms::Outdoors || draw.outer != Body::Outer::No || (body->model && body->model->curtains);
            if (on && outside && IsBehindHouse(draw.box)) on = false;
            body->Show(draw, on);
            if (!on && draw.surface && figures.drawn > draw.seen + Forgotten) body->Undress(draw);
            if (!on) continue;
            body->Wear(draw);
            draw.seen = figures.drawn;
            body->Refine(draw, std::max(Distance(draw.box, eye), Nearest) / fineness);
            cost.draws++, cost.triangles += draw.mesh->ranges[draw.range].triangles;
        }
        CastMoving(*body, level, cost.draws > 0);
        if (!cost.draws) continue;
        if (body->skin) Ground(*body);
        body->Mark(figures.drawn + 1, cost);
        figures.draws += cost.draws, figures.triangles += cost.triangles;
    }
    contacts.Show();
    if (movers || air.movers) maps.moving.stale = true;    // once more when the last one has gone
    if (movers != air.movers) air.movers = movers, air.version++;
}

/// Whether anything of it may show at all.
bool Picture::Stage::IsDue(const Body& body, const Camera& camera) const
{
    const Drawable& drawable = *body.drawable;
    if (!drawable.Live() || drawable.hidden || !(camera.layers >> drawable.object.layer & 1)) return false;
    if (replaced.contains(&drawable)) return false;
    if (body.model && body.model->insteadOf && !replaced.contains(body.model->insteadOf.Get())) return false;
    if (body.cut) return true;
    return Length(body.box.half) > Speck * Distance(body.box.centre, glance->eye) && SeesAny(body.rooms, body.box);
}

}
