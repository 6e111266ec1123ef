#include "engine/core/marker.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/skin.h"
#include "engine/render/stage.h"

namespace Engine::Render {

namespace {

// metres
constexpr float BelowEye = 0.25f;    // ceilings and lamps hang above that, and would darken the whole room
constexpr float Grounded = 14;       // metres up to which people darken the ground below them
constexpr float Shaded = 60;         // and vehicles
constexpr float WeakSun = 0.15f;     // of which nobody casts a shadow
constexpr float SunStep = 0.007f;    // of its direction, about 0.4 degrees

// Pictures since something was last in sight; the second when so many have surfaces that there is little room for more.
constexpr std::uint64_t Forgotten = 900, SoonForgotten = 5;
constexpr std::size_t Crowded = 1200;
constexpr std::uint64_t PutAway = 16;    // pictures in which all that is dressed but out of sight is asked once

float Strength(Vec3 light) { return std::max({light.x, light.y, light.z}); }

}

/// Moves the maps of shadows along with a camera.
void Picture::Stage::Aim(Surroundings& around, const Place& eye)
{
    const Marker timing("Picture.Aim");
    SunMaps& maps = around.maps;
    const Vec3 ahead = Normal(OnPlane(eye.rotation * Forward, Up)), sun = around.air.hour.toSun;
    const bool turned = Distance(sun, around.sunAimed) > SunStep, anew = turned || around.newShadows;
    if (turned) around.sunAimed = sun;
    around.newShadows = false;
    const auto follow = [&](SunMap& map, Vec3 from, Vec3 towards) {
        if (!map.IsUsed()) return false;
        const Vec3 wanted = map.Before(from, ahead);
        const bool far = Distance(wanted, map.Wanted()) > map.Slack();
        if ((anew || far) && map.Aim(wanted, towards)) around.air.version = gpu->Stamp();
        return anew || far;
    };
    if (follow(maps.near, eye.position, around.sunAimed)) Cast(maps.near, true, false);
    if (follow(maps.far, eye.position, around.sunAimed)) Cast(maps.far, false, false);
    if (follow(maps.above, eye.position - Up * BelowEye, Up)) Cast(maps.above, true, true);
    follow(maps.moving, eye.position, around.sunAimed);
}

/// What stands still.
void Picture::Stage::Cast(SunMap& map, bool fine, bool above)
{
    const auto isNear = [&](const Box& box) { return Distance(box, map.Centre()) < map.Width() * 0.75f; };
    for (Body* body : bodies.Live()) {
        if (!body->casters && !isNear(body->extent)) continue;
        if (!body->model || !body->IsFinished()) continue;
        const bool standsIn = body->model->insteadOf && body->model->insteadOf->File();
        const bool casts =
            body->CastsOnce() && body->Casts() && !body->model->inOpenings && (fine ? !standsIn : !body->replaceable);
        for (Body::Draw& draw : body->draws) {
            if (!draw.MayCast()) continue;
            const Piece& piece = draw.mesh->piece;
            const bool suits = fine ? piece.from == 0 : piece.to == 0 || !draw.ruler->twin;
            const bool baked = above && body->IsBaked(draw);    // its shade is in the lightmaps
            body->Cast(draw, map, casts && suits && !baked && isNear(draw.box));
        }
    }
    map.stale = true;
}

/// The map of shadows of those who move.
bool Picture::Stage::Reaches(const Box& box, std::span<const int> rooms, const Surroundings& around)
{
    const SunMap& map = around.maps.moving;
    const auto hasSun = [&](int room) { return HasSun(around.air, room); };    // else there is none to hold back
    return map.IsUsed() && Strength(around.air.hour.sunLight) > WeakSun &&
           Distance(box, map.Centre()) < map.Width() / 2 && (rooms.empty() || std::ranges::any_of(rooms, hasSun));
}

/// Who moves casts anew in every picture, as coarse as he is drawn.
void Picture::Stage::CastMoving(Body& body, int level, bool casts, Surroundings& around)
{
    SunMap& map = around.maps.moving;
    body.castBefore = casts || surroundings.size() > 1;
    for (Body::Draw& draw : body.draws) {
        const bool on = casts && draw.level == level && draw.MayCast();
        if (on == (draw.caster && map.scene.hasEntity(draw.caster))) continue;
        body.Cast(draw, map, on);
        map.stale = true;
    }
}

/// Surfaces look for shadows of those who move only while there are any.
void Picture::Stage::TakeMovers(Surroundings& around)
{
    const bool movers = std::exchange(around.movers, false);
    around.maps.moving.stale |= movers || around.air.movers;    // once more when the last one has gone
    if (movers != around.air.movers) around.air.movers = movers, around.air.version = gpu->Stamp();
}

/// Feet and what stands on them darken the ground a little, sun or not.
void Picture::Stage::Ground(const Body& body, Vec3 eye)
{
    const float share = Hold01((Grounded - Distance(body.box.centre, eye)) / 4);
    if (share <= 0) return;
    const std::vector<Vec3> soles = body.skin->Soles();
    Vec3 middle;
    for (const Vec3 sole : soles) {
        contacts.Add(sole + Up * 0.012f, 0.17f, 0.6f * share);
        middle += sole / float(soles.size());
    }
    if (!soles.empty()) contacts.Add(middle + Up * 0.01f, 0.42f, 0.4f * share);
}

/// So does a vehicle, most of all where its wheels stand.
void Picture::Stage::Shade(const Model& model, Vec3 eye)
{
    constexpr struct {
        float x, z, width, length, strength;    // all but the last of half its size
    } spots[] = {{0, 0, 1.45f, 1.25f, 1},
                 {0, 0.62f, 1.3f, 0.6f, 0.6f},
                 {0, -0.62f, 1.3f, 0.6f, 0.6f},
                 {0.82f, 0.62f, 0.42f, 0.26f, 0.9f},
                 {-0.82f, 0.62f, 0.42f, 0.26f, 0.9f},
                 {0.82f, -0.62f, 0.42f, 0.26f, 0.9f},
                 {-0.82f, -0.62f, 0.42f, 0.26f, 0.9f}};
    const Place place = model.ground ? *model.ground : model.object.WorldPlace();
    const float share = model.shades * Hold01((Shaded - Distance(place.position, eye)) / 15);
    if (share <= 0) return;
    const Vec3 right = place.rotation * Right * model.Size().half.x,
               ahead = place.rotation * Forward * model.Size().half.z;
    const Vec3 ground = place.position + place.rotation * Up * 0.025f;
    for (const auto& spot : spots)
        contacts.Add(ground + right * spot.x + ahead * spot.z, right * spot.width, ahead * spot.length,
                     spot.strength * share);
}

/// Where there is more to see than the library has room for, what shows smallest is left out.
void Picture::Stage::Thin(Glance& glance, std::span<Body* const> among) const
{
    glance.least = 0;
    const std::size_t others = gpu->Taken() - std::min(shop.dressed, gpu->Taken()) + Gpu::Spare;
    const std::size_t most = (Gpu::Places - std::min(others, Gpu::Places)) * 9 / 10;
    if (wanted < most) return;
    std::vector<float> shares;
    for (const Body* body : among) {
        if (!body->shows) continue;
        const int level = glance.LevelOf(*body);
        for (const Body::Draw& draw : body->draws)
            if (glance.Shows(*body, draw, level)) shares.push_back(Glance::Share(draw.box, glance.Eye()));
    }
    if (shares.size() <= most) return;
    std::ranges::nth_element(shares, shares.begin() + std::ptrdiff_t(most), std::greater());
    glance.least = shares[most];
}

/// What shows of it, and what may still be dressed.
void Picture::Stage::Count(Body& body, const Camera& camera, std::uint64_t picture, Drawable::Cost& all)
{
    const Drawable::Cost cost = body.costs;
    if (!body.idle || body.castBefore) bodies.Keep(body);
    if (!cost.draws) return;
    if (body.skin || (body.model && body.model->shades > 0)) grounded.push_back(&body);
    body.Mark(picture + 1, camera.target ? Drawable::Cost{} : cost);
    all.draws += cost.draws, all.triangles += cost.triangles;
}

/// Puts into the scene what a camera sees, dressed for its light. Returns what that costs.
Drawable::Cost Picture::Stage::Choose(CameraView& view, const Camera& camera, std::uint64_t picture)
{
    const Marker timing("Picture.Choose");
    Surroundings& around = *view.around;
    Glance& glance = view.glance;
    view.Aim(camera);
    const bool elsewhere = glance.Look(camera, bodies.StandIns(), view.Height());
    const Look now{&view, around.air.version, view.finish, shop.arranged};
    if (std::exchange(look, now) != now || elsewhere || glance.least > 0 || !gpu->HasRoom()) looks++;
    const auto reaches = [&](const Box& box, std::span<const int> rooms) { return Reaches(box, rooms, around); };
    const std::span<Body* const> chosen = bodies.Choose(glance, looks, reaches);
    for (Body* body : chosen) {
        body->shows = !body->late && body->IsFinished() && glance.Shows(*body);
        if (body->shows && body->IsOverlooked()) body->Compare();
    }
    glance.Crowd(bodies.People());
    if (skyFinish != view.finish) Grade(*skySurface, around.air.hour, skyFinish = view.finish);

    Thin(glance, chosen);
    if (glance.least > 0) looks++;
    const std::uint64_t kept = !gpu->HasRoom() ? 0 : surfaces > Crowded ? SoonForgotten : Forgotten;
    surfaces = wanted = 0;
    Drawable::Cost all;
    grounded.clear();
    for (Body* body : chosen) {
        if (!body->IsFinished()) continue;
        const bool shows = body->shows;
        if (shows && body->judged == looks) {
            wanted += body->costs.draws, surfaces += body->dressed;
            Count(*body, camera, picture, all);
            continue;
        }
        const bool casts = !body->late && !body->CastsOnce() && body->Casts() && reaches(body->box, body->rooms);
        if (!shows && !casts && !body->castBefore && !body->IsWatched()) {
            if (body->skin) body->Pose(0, INFINITY);
            if (body->idle) continue;
            if ((picture + body->number) % PutAway != 0) {    // all it may do is lend its surfaces
                surfaces += body->dressed;
                bodies.Keep(*body);
                continue;
            }
        }
        const int level = glance.LevelOf(*body);
        Drawable::Cost& cost = body->costs = {};
        bool stays = shows && !body->awake && body->CastsOnce() && !body->castBefore;
        body->idle = true;
        for (Body::Draw& draw : body->draws) {
            if (draw.shown) draw.seen = picture;    // nobody has asked since
            const bool due = shows && draw.entity && glance.Shows(*body, draw, level),
                       on = due && (draw.surface || gpu->HasRoom());
            wanted += due, stays &= on || !due;
            body->Show(draw, on);
            if (!on && draw.surface && picture > draw.seen + kept) body->Undress(draw);
            surfaces += on || draw.surface;
            body->idle &= !on && !draw.surface;
            if (!on) continue;
            body->Wear(draw, around.air, view.finish);
            draw.seen = picture;
            body->Refine(draw, glance.Fineness(draw.box));
            cost.draws++, cost.triangles += draw.mesh->ranges[draw.range].triangles;
        }
        if (casts || body->castBefore) CastMoving(*body, level, casts, around);
        around.movers |= casts;
        if (body->skin) body->Pose(level, cost.draws || casts ? glance.Fineness(body->box) : INFINITY);
        body->judged = stays ? looks : 0;
        Count(*body, camera, picture, all);
    }
    std::ranges::sort(grounded, {}, &Body::number);    // there is room for some: always the same ones
    for (const Body* body : grounded) body->skin ? Ground(*body, glance.Eye()) : Shade(*body->model, glance.Eye());
    contacts.Show();
    boards.Show(camera, picture + 1);
    const Drawable::Cost thin = films.Show(camera, {around.air, view.finish}, picture + 1);
    all.draws += thin.draws, all.triangles += thin.triangles;
    return all;
}

}
