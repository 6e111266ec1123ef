#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float SameHeight = 0.85f;    // metres between a person's feet and his
constexpr float LooksAhead = 0.45f;    // metres
constexpr float OnTheSameStair = 1.1f;
constexpr float BesideFace = 0.2f;    // metres from its middle

bool NearPerson(Vec3 person, Vec3 point, float radius)
{
    return HeightBetween(person, point) <= SameHeight && GroundDistance(person, point) < radius;
}

}

bool FamilyPet::PlayerWithin(float distance) const
{
    return family->player && Distance(family->player->object.Position(), object.Position()) <= distance;
}

bool FamilyPet::ClearOfPeople(Vec3 point) const
{
    if (family->player && NearPerson(family->player->object.Position(), point, 0.9f)) return false;
    return std::ranges::none_of(family->actors, [&](const auto& member) {
        return member && member->Live() && NearPerson(member->OccupancyPosition(), point, 0.85f);
    });
}

/// Only who comes nearer with the next step: he may always walk away from somebody.
bool FamilyPet::PersonInPath() const
{
    const Vec3 here = object.Position(), way = Flat(agent->NextCorner() - here);
    if (Length(way) < 0.1f) return false;
    const Vec3 ahead = here + Normal(way) * LooksAhead;
    const auto blocks = [&](Vec3 person, float radius) {
        return NearPerson(person, ahead, radius) && GroundDistance(ahead, person) < GroundDistance(here, person);
    };
    if (family->player && blocks(family->player->object.Position(), 0.68f)) return true;
    return std::ranges::any_of(family->actors, [&](const auto& member) {
        return member && member->Live() && blocks(member->OccupancyPosition(), 0.63f);
    });
}

const Character::ThirdPersonMotor* FamilyPet::WhoComesTowardsHim() const
{
    const Vec3 here = object.Position();
    const auto comes = [&](const Character::ThirdPersonMotor* person) {
        if (!person || !person->Live() || person->GroundSpeed() < 0.3f) return false;
        const Vec3 there = person->object.Position(), way = Flat(here - there);
        const Vec3 ahead = person->object.Rotation() * Forward;
        return HeightBetween(there, here) < OnTheSameStair && GroundDistance(there, here) < 1.4f &&
               Dot(way, ahead) > 0 && Length(OnPlane(way, ahead)) < 0.5f;
    };
    if (comes(family->player.Get())) return family->player.Get();
    const auto member =
        std::ranges::find_if(family->actors, [&](const auto& m) { return m && m->Live() && comes(m->motor.Get()); });
    return member == family->actors.end() ? nullptr : (*member)->motor.Get();
}

bool FamilyPet::SolidInPath() const
{
    const Vec3 here = object.Position();
    Vec3 way = Flat(agent->NextCorner() - here);
    if (!agent->HasPath() || Length(way) < 0.2f) return false;
    const Vec3 ahead = here + Normal(way) * LooksAhead + Up * 0.25f;
    const auto floor = Navigation::Map::Of(world).Nearest(ahead, 0.7f, agent->areas);
    if (floor && HeightBetween(*floor, here) < 0.7f) way = *floor - here;    // up a stair, not into it
    return SolidInDirection(way, LooksAhead);
}

bool FamilyPet::SolidInDirection(Vec3 direction, float distance) const
{
    const auto other = [&](const Physics::Collider& c) { return !c.object.IsUnder(object); };
    std::array<Physics::Hit, 12> hits;
    const auto ball = Physics::Volume::Ball(object.Position() + Up * 0.4f, 0.12f);
    const Vec3 way = Normal(direction);
    const std::size_t count =
        Physics::Space::Of(world).Sweeps(ball, way, distance, {Physics::WorldLayers, false, other}, hits);
    // Neither a slope, nor what is above him, nor what he touches and leaves: he gets out from under a car.
    return std::any_of(hits.begin(), hits.begin() + std::ptrdiff_t(count), [way](const Physics::Hit& hit) {
        return std::fabs(hit.normal.y) <= 0.6f && (hit.distance > 0 || Dot(hit.normal, way) <= 0);
    });
}

bool FamilyPet::ClearSight(const Object& target, Vec3 aside) const
{
    const Vec3 eyes = object.Position() + Up * 0.42f + aside, way = target.Position() + Up * 0.6f + aside - eyes;
    const auto other = [&](const Physics::Collider& c) { return !c.object.IsUnder(object); };
    const auto hit = Physics::Space::Of(world).Ray(eyes, Normal(way), Length(way), {Physics::AllLayers, false, other});
    return !hit || hit.collider->object.IsUnder(target);
}

/// Not past a door post that hides half of his face.
bool FamilyPet::SeenWhole(const Object& by) const
{
    const Vec3 aside = Normal(Cross(Up, by.Position() - object.Position())) * BesideFace;
    return ClearSight(by, aside) && ClearSight(by, -aside);
}

}
