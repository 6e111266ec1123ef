#include "game/vehicles/damage/vehicle_loose_panel.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/damage/vehicle_damage.h"

namespace KelboGame::Vehicles {

using Engine::Hold;
using Engine::Hold01;
using Engine::Up;
using Engine::Vec3;
using Engine::Physics::By;

COMPONENT(VehicleLoosePanel)

namespace {

constexpr float Opens = 72, Closes = 3;           // degrees from where it sat
constexpr float Gale = 27;                        // m/s that tear at it,
constexpr float Weak = 0.65f;                     // when it is so much damaged,
constexpr float Holds = 1.1f;                     // for so many seconds
constexpr float Felt = 1;                         // N·m: less only keeps a parked car awake, which then creeps
constexpr double Settles = 0.65, Braced = 0.5;    // seconds in which no wind and no blow tears a new one off

}

VehicleImpactPart* VehicleLoosePanel::Part() const { return owner ? &owner->impactParts[number] : nullptr; }

void VehicleLoosePanel::Hang(VehicleDamage& damage, std::size_t part, Engine::Physics::Body& from)
{
    owner = damage, number = part, car = from;
    hungAt = Clock().Now();
    previousVelocity = car->Velocity();
    const VehicleImpactPart& its = *Part();
    const bool bonnet = its.kind == VehicleImpactKind::Bonnet;
    body = object.Get<Engine::Physics::Body>();
    body->SetMass(bonnet ? 14 : 18);
    body->SetDamping(0.12f, 0.7f);
    body->SetVelocity(car->VelocityAt(body->Centre()));

    hinge = object.Get<Engine::Physics::Hinge>();
    hinge->anchor = {}, hinge->axis = Normal(its.hingeAxis);
    hinge->low = its.openingSign < 0 ? -Opens : -Closes, hinge->high = its.openingSign < 0 ? Closes : Opens;
    hinge->bounce = 0.12f;
    hinge->spring = bonnet ? Engine::Physics::Spring{550, 28} : Engine::Physics::Spring{90, 13};
    hinge->rest = its.openingSign * (bonnet ? 12 + 12 * its.damage : 5 + 13 * its.damage);
    hinge->breakForce = 80000, hinge->breakTorque = 16000;
    hinge->Join(*car);
}

void VehicleLoosePanel::PhysicsStep()
{
    const VehicleImpactPart* part = Part();
    if (!car || !body || !part || part->detached || !hinge) return;
    const float dt = Clock().Delta(), speed = Length(car->Velocity());
    const Vec3 gained = car->Velocity() - std::exchange(previousVelocity, car->Velocity());
    const float pulls = Hold(Dot(gained, car->object.Rotation() * Engine::Forward) / std::max(dt, 0.001f), -25, 25);
    const float wind = std::min(speed * speed * (part->kind == VehicleImpactKind::Bonnet ? 0.1f : 0.055f), 110.f);
    const float torque = (wind + 0.65f * pulls) * part->openingSign;
    if (std::fabs(torque) > Felt) body->Twist(object.Rotation() * Normal(part->hingeAxis) * torque);

    windExposure = speed > Gale && part->damage > Weak ? windExposure + dt : std::max(windExposure - dt, 0.f);
    if (Clock().Now() - hungAt > Settles && windExposure > Holds) Release();
}

void VehicleLoosePanel::Strike(Vec3 point, Vec3 direction, float metresPerSecond)
{
    if (!body) return;
    body->PushAt(point, direction * std::min(1.8f * metresPerSecond, 70.f), By::Impulse);
    const VehicleImpactPart* part = Part();
    if (part && Clock().Now() - hungAt > Braced && metresPerSecond > 30 && part->damage > 0.9f) Release();
}

void VehicleLoosePanel::Release()
{
    VehicleImpactPart* part = Part();
    if (!part || part->detached) return;
    part->detached = true;
    if (hinge) Destroy(Engine::Ref<Engine::Component>(*hinge));
    if (body && car) body->Push(car->object.Rotation() * Up * 1.1f, By::Speed);
    owner->ReleasedPanel(*this);
}

void VehicleLoosePanel::Wear(std::vector<Engine::Render::NodeChange> changes)
{
    object.Get<Engine::Render::Model>()->changes = std::move(changes);
}

void VehicleLoosePanel::CopyAppearance(const Engine::Render::Drawable& vehicle)
{
    if (!Detached()) object.Get<Engine::Render::Model>()->values = vehicle.values;
}

}
