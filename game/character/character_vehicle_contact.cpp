#include "game/character/character_vehicle_contact.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/road_vehicle.h"
#include "game/character/third_person_motor.h"

#include <array>

namespace KelboGame::Character {

using namespace Engine;
using Physics::Collider;
using Physics::Hit;
using Physics::Space;
using Physics::Volume;

COMPONENT(CharacterVehicleContact)

namespace {

constexpr float SlowestStrike = 0.85f;                        // m/s towards him
constexpr double Pause = 1.1;                                 // seconds between two strikes
constexpr float Feels = 0.06f, Beside = 0.09f;                // metres around him
constexpr float KeepsOff = 0.02f, KeepsOffAtLeast = 0.04f;    // metres; the first besides his skin
constexpr float Carries = 0.7f;                               // a surface this level may be stood on

Volume Around(const Physics::Walker& capsule, float more = 0)
{
    const Vec3 scale = capsule.object.Scale(), centre = capsule.object.ToWorld().Point(capsule.Centre());
    const float radius = capsule.Radius() * std::max(scale.x, scale.z);
    const Vec3 half = Up * std::max(scale.y * capsule.Height() / 2 - radius, 0.f);
    return Volume::Capsule(centre - half, centre + half, radius + more);
}

std::vector<Collider*> Parts(const RoadVehicle& vehicle) { return vehicle.object.AllBelow<Collider>(true); }

}

void CharacterVehicleContact::Register(RoadVehicle& vehicle)
{
    for (auto* person : vehicle.world.All<CharacterVehicleContact>(true))
        person->Meet(vehicle, !person->family && !person->Passes(vehicle));
}

void CharacterVehicleContact::Unregister(RoadVehicle& vehicle)
{
    for (auto* person : vehicle.world.All<CharacterVehicleContact>(true)) {
        person->Meet(vehicle, true);
        std::erase(person->passing, Ref(vehicle));
    }
}

void CharacterVehicleContact::Created() { capsule = object.Get<Physics::Walker>(); }

void CharacterVehicleContact::Refresh()
{
    motor = object.Get<ThirdPersonMotor>();
    for (RoadVehicle* vehicle : world.All<RoadVehicle>(true)) Meet(*vehicle, !family && !Passes(*vehicle));
}

void CharacterVehicleContact::Meet(RoadVehicle& vehicle, bool solid)
{
    for (Collider* part : Parts(vehicle))
        if (!part->Trigger()) Space::Of(world).Ignore(*capsule, *part, !solid);
}

bool CharacterVehicleContact::Passes(const RoadVehicle& vehicle) const
{
    return std::ranges::any_of(passing, [&](const auto& one) { return one.Get() == &vehicle; });
}

RoadVehicle* CharacterVehicleContact::Blocking(const Hit& hit) const
{
    auto* vehicle = hit.body ? hit.body->object.Get<RoadVehicle>() : nullptr;
    return vehicle && !Passes(*vehicle) ? vehicle : nullptr;
}

void CharacterVehicleContact::PhysicsStep()
{
    if (family || !motor || !capsule->Live()) return;
    LetGo();
    if (motor->Live() && !motor->automated && Clock().Now() >= nextImpact) FeelAround();
}

/// Those that struck him pass until they are clear of him.
void CharacterVehicleContact::LetGo()
{
    std::erase_if(passing, [](const auto& vehicle) { return !vehicle; });
    for (std::size_t i = passing.size(); i-- > 0;) {
        RoadVehicle& vehicle = *passing[i];
        if (Clock().Now() >= nextImpact && !Overlaps(vehicle)) {
            Meet(vehicle, true);
            passing.erase(passing.begin() + std::ptrdiff_t(i));
        } else if (motor->Live()) SeparateFromPassing(vehicle);
    }
}

void CharacterVehicleContact::FeelAround()
{
    const Volume around = Around(*capsule, Feels);
    std::array<Collider*, 24> near;
    const auto vehicles = [this](const Collider& part) { return part.Body() && Blocking({.body = part.Body()}); };
    const std::size_t count = Space::Of(world).Touching(around, {Physics::AllLayers, false, vehicles}, near);
    for (Collider* part : std::span(near).first(count)) {
        const Vec3 centre = around.place.position;
        Vec3 away = Flat(centre - part->Closest(centre));
        if (Dot(away, away) < 0.001f) away = Flat(centre - part->Body()->Centre());    // he is in the midst of it
        if (TryImpact(*part->Body()->object.Get<RoadVehicle>(), away)) return;
    }
}

void CharacterVehicleContact::Bumped(const Hit& hit)
{
    if (family || !motor->Live() || motor->automated || Clock().Now() < nextImpact) return;
    if (RoadVehicle* vehicle = Blocking(hit)) TryImpact(*vehicle, hit.normal);
}

bool CharacterVehicleContact::TryImpact(RoadVehicle& vehicle, Vec3 away)
{
    const auto* body = vehicle.object.Get<Physics::Body>();
    if (!vehicle.Strikes() || !body || body->Kinematic()) return false;
    const Vec3 out = Normal(Flat(away)), comes = Flat(body->VelocityAt(object.Position()));
    const float speed = Dot(out, comes);
    if (speed < SlowestStrike) return false;

    lastImpactSpeed = speed;
    nextImpact = Clock().Now() + Pause;
    passing.push_back(vehicle);
    Meet(vehicle, false);
    motor->ApplyVehicleImpact(Normal(out * 0.35f + Normal(comes) * 0.65f + Aside(vehicle) * 0.85f), speed);
    return true;
}

/// To the side of the vehicle on which he stands.
Vec3 CharacterVehicleContact::Aside(const RoadVehicle& vehicle) const
{
    const float side = vehicle.object.PointToLocal(object.Position()).x < 0 ? -1.f : 1.f;
    return vehicle.object.Rotation() * Right * side;
}

bool CharacterVehicleContact::Overlaps(const RoadVehicle& vehicle) const
{
    const Volume around = Around(*capsule, Beside);
    return std::ranges::any_of(Parts(vehicle), [&](const Collider* part) {
        const Box own{around.place.position, around.half + One * around.radius + part->Bounds().half};
        return part->Live() && own.Contains(part->Bounds().centre);
    });
}

/// He slides out of its body and off to his side while it drives on.
void CharacterVehicleContact::SeparateFromPassing(const RoadVehicle& vehicle)
{
    for (Collider* part : Parts(vehicle)) {
        if (!part->Live() || part->Trigger()) continue;
        const auto out = Space::Of(world).Separation(*capsule, object.WorldPlace(), *part, part->object.WorldPlace());
        const Vec3 flat = Flat(out.direction);
        if (!out || Dot(flat, flat) < 0.1f) continue;    // he is above or below it
        const float aside = Hold(lastImpactSpeed * 0.7f, 1, 7) * float(Clocks::StepLength);
        capsule->Move(Normal(flat) * std::min(out.depth + 0.025f, 0.8f) + Aside(vehicle) * aside);
    }
}

/// Only what stands in the way: a bonnet that carries him does not.
Vec3 CharacterVehicleContact::ConstrainMotion(Vec3 motion) const
{
    const float length = Length(motion);
    if (family || motor->automated || length < 0.001f) return motion;
    const float off = std::max(capsule->skin + KeepsOff, KeepsOffAtLeast);
    const Vec3 way = motion / length;
    std::array<Hit, 24> hits;
    const auto vehicles = [this](const Collider& part) { return part.Body() && Blocking({.body = part.Body()}); };
    const std::size_t count =
        Space::Of(world).Sweeps(Around(*capsule), way, length + off, {Physics::AllLayers, false, vehicles}, hits);
    for (const Hit& hit : std::span(hits).first(count)) {
        if (hit.distance <= 0.001f || hit.normal.y > Carries) continue;
        const Vec3 free = way * Hold(hit.distance - off, 0, length);
        return free + OnPlane(motion - free, hit.normal);
    }
    return motion;
}

}
