#include "game/family/members/at_his_side.h"

#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/vehicles/bystander.h"
#include "game/vehicles/tyre_surface.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double LooksAfter = 0.4, TriesAgain = 2;    // seconds
constexpr float ComesFrom = 2.45f, Reached = 0.1f;    // metres
constexpr float SetsOff = 0.35f, Pushed = 0.3f;       // metres: beyond its distance; that he was moved
constexpr float Apart[] = {1.25f, 1}, OffLens[] = {100, 85, 115, 70, 135};    // metres; degrees between it and the lens
constexpr float Beside = 55, StillBeside = 30;                // the same, at least: before it comes, and later
constexpr float BehindLens = 0.45f, PastLens = 10;            // metres; degrees
constexpr float HeadHeight = 1.5f, HeadRadius = 0.2f;         // metres
constexpr float FillsPicture = 1.1f, BeforeHim = 12;          // metres from the lens; degrees off the middle
constexpr float UsualLens = 1.75f, UsualWidth = 45;           // metres behind him; degrees
constexpr float EachStep = 25, CutsCorners = 0.25f;           // degrees round him; metres
constexpr float Knee = 0.45f, Drops = 0.1f, Climbs = 0.2f;    // metres
constexpr float LooksAhead = 0.25f, Slows = 0.45f;            // metres

Vec3 Towards(float bearing) { return Turn(bearing, Up) * Forward; }

}

/// So near that a head there would be large in the picture, or before him.
bool AtHisSide::View::FullOf(Vec3 place) const
{
    const Vec3 way = place + Up * HeadHeight - eye;
    const float far = Length(way), off = Angle(way, ahead);
    if (far < FillsPicture) return far < HeadRadius || off < wide + std::asin(HeadRadius / far) * DegreesPerRadian;
    return far < away && off < BeforeHim;
}

AtHisSide::View AtHisSide::HisView() const
{
    const Character::ThirdPersonMotor& player = *npc.life->player;
    const Character::OrbitCamera* orbit = player.orbit.Get();
    const auto* camera = orbit ? orbit->object.Get<Render::Camera>() : nullptr;
    const Vec3 his = player.object.Rotation() * Forward;
    if (!camera) return {player.object.Position() - his * UsualLens + Up * HeadHeight, his, UsualWidth, UsualLens};
    const Place at = orbit->PlaceFor({.yaw = orbit->Yaw(), .pitch = orbit->Pitch()});
    const float high = std::tan(camera->fieldOfView / 2 / DegreesPerRadian);
    return {at.position, at.rotation * Forward, std::atan(high * camera->Aspect()) * DegreesPerRadian,
            GroundDistance(at.position, player.object.Position())};
}

void AtHisSide::Forget()
{
    way.clear();
    stays = arrived = false;
    looks = 0;
}

bool AtHisSide::Come(float dt)
{
    if (GroundDistance(npc.life->player->object.Position(), round) > Pushed) Forget();
    if (npc.Clock().Now() >= looks) Decide();
    if (!way.empty()) WalkOn(dt);
    else if (stays) Wait(npc.life->player->object.Position(), dt);
    return stays || !way.empty();
}

void AtHisSide::Wait(Vec3 facing, float dt)
{
    const Vec3 off = Flat(facing - npc.object.Position());
    npc.legs.StandStill(dt);
    npc.legs.GotOn();
    if (npc.motor->GroundSpeed() < 0.08f && Length(off) > 0.1f) npc.Face(Look(off), dt);
}

/// While he films, or somebody else has the view, it stays where it is.
void AtHisSide::Decide()
{
    looks = npc.Clock().Now() + LooksAfter;
    const Vec3 here = npc.object.Position(), his = round = npc.life->player->object.Position();
    const auto& orbit = npc.life->player->orbit;
    const Character::Filming* phone = npc.life->Camera();
    if (GroundDistance(here, his) > ComesFrom || (orbit && !orbit->IsEnabled()) || (phone && phone->Lens())) {
        way.clear();
        stays = false;
        return;
    }
    const View view = HisView();
    if (!way.empty() && !view.FullOf(way.back())) return;
    const bool before = view.FullOf(here);
    const float off = Angle(Flat(here - his), Flat(view.eye - his));
    const bool near = GroundDistance(here, his) < npc.profile->followDistance + SetsOff;
    stays = near && !before && (OnRoad(his) || !OnRoad(here)) && off > (arrived ? StillBeside : Beside);
    way.clear();
    if (stays) return;
    way = ToHisSide(view);
    if (way.empty() && before) way = BehindView(view);
    stays = !before && GroundDistance(here, his) < view.away + BehindLens * 2;
}

AtHisSide::Way AtHisSide::ToHisSide(const View& view) const
{
    const Vec3 his = npc.life->player->object.Position();
    const float lens = Heading(view.eye - his), own = Wrap(Heading(npc.object.Position() - his) - lens);
    const float nearer = own < 0 ? -1 : 1;
    for (const float apart : Apart)
        for (const float side : {nearer, -nearer})
            for (const float off : OffLens) {
                const Vec3 place = his + Towards(lens + side * off) * apart;
                const float turn = Wrap(side * off - own);
                if (!npc.life->SpaceFree(npc, place, npc.OnDrive())) continue;
                for (const float round : {turn, turn - std::copysign(360.f, turn)})
                    if (Way steps = Round(place, round); Free(steps, view)) return steps;
            }
    return {};
}

AtHisSide::Way AtHisSide::BehindView(const View& view) const
{
    const Vec3 his = npc.life->player->object.Position();
    const float lens = Heading(view.eye - his), own = Wrap(Heading(npc.object.Position() - his) - lens);
    for (const float off : {PastLens, -PastLens})
        if (Way steps = Round(his + Towards(lens + off) * (view.away + BehindLens), Wrap(off - own)); Free(steps, view))
            return steps;
    return {};
}

/// By so many degrees, and towards him only then: nearer lies the view.
AtHisSide::Way AtHisSide::Round(Vec3 to, float turn) const
{
    const Vec3 here = npc.object.Position(), his = npc.life->player->object.Position();
    const float from = Heading(here - his), near = GroundDistance(here, his), far = GroundDistance(to, his);
    const int count = 1 + int(std::fabs(turn) / EachStep);
    Way steps;
    for (int i = 1; i <= count; i++) {
        const float share = float(i) / float(count);
        steps.push_back(his + Towards(from + turn * share) * Lerp(near, far, share * share));
    }
    return steps;
}

bool AtHisSide::OnRoad(Vec3 place) const
{
    return Vehicles::Bystander::Of(*npc.object.Get<Physics::Walker>()).OnRoad(place);
}

/// It may come out from before the lens, but not get there. The same holds for a road, unless he stands there himself.
bool AtHisSide::Free(const Way& steps, const View& view) const
{
    const auto& space = Physics::Space::Of(npc.world);
    const Object& player = npc.life->player->object;
    const auto solid = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
    const auto counts = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(npc.object) && !c.object.IsUnder(player);
    };
    const float radius = std::max(0.12f, npc.Clearance() - 0.035f);
    Vec3 from = npc.object.Position();
    const bool anywhere = OnRoad(player.Position());
    bool shows = view.FullOf(from), onRoad = !anywhere && OnRoad(from);
    for (const Vec3 flat : steps) {
        const bool before = std::exchange(shows, view.FullOf(flat) || view.FullOf((from + flat) / 2));
        if (shows && !before) return false;
        const Physics::Hit floor =
            space.Ray({flat.x, from.y + Knee, flat.z}, -Up, Knee + Climbs, {Physics::WorldLayers, false, solid});
        if (!floor || floor.point.y < player.Position().y - Drops || floor.point.y > from.y + Climbs) return false;
        const bool was = std::exchange(onRoad, !anywhere && Vehicles::TyreSurface::IsRoad(*floor.collider));
        if (onRoad && !was) return false;
        const Vec3 step = floor.point - from;
        const auto body =
            Physics::Volume::Capsule(from + Up * (Knee + radius), from + Up * (HeadHeight - radius), radius);
        if (space.Sweep(body, Normal(step), Length(step), {Physics::WorldLayers, false, counts})) return false;
        from = floor.point;
    }
    return !shows && !onRoad;
}

void AtHisSide::WalkOn(float dt)
{
    const Vec3 here = npc.object.Position();
    while (way.size() > 1 && GroundDistance(way.front(), here) < CutsCorners) way.erase(way.begin());
    const Vec3 step = Normal(Flat(way.front() - here));
    const float left = GroundDistance(way.back(), here);
    if (left < Reached || npc.legs.Blocked(step, LooksAhead) || !npc.life->MayAdvance(npc, step)) {
        arrived = left < Reached;
        if (!arrived) looks = npc.Clock().Now() + TriesAgain;
        stays = true;
        way.clear();
        return Wait(npc.life->player->object.Position(), dt);
    }
    const float pace = npc.legs.TurnInto(step, dt) * Hold(left / Slows, 0.3f, 1);
    npc.motor->Step({step.x * pace, step.z * pace}, false, false, dt);
    npc.legs.GotOn();
}

}
