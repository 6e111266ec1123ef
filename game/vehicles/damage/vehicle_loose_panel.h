#pragma once

#include "engine/physics/joint.h"
#include "engine/physics/listener.h"
#include "engine/render/model.h"
#include "game/vehicles/damage/vehicle_impact_part.h"

namespace KelboGame::Vehicles {

class VehicleDamage;

/// A bonnet or a door that no longer shuts: it hangs on its hinge, flaps in the wind, and tears off when it is too much.
class VehicleLoosePanel final : public Engine::Component, public Engine::Physics::Listener {
public:
    void Hang(VehicleDamage& damage, std::size_t part, Engine::Physics::Body& car);    // one of its impactParts
    void Strike(Engine::Vec3 point, Engine::Vec3 direction, float metresPerSecond);
    void Release();

    VehicleImpactPart* Part() const;
    float Angle() const { return hinge ? hinge->Angle() : 0; }    // degrees
    bool Detached() const { return Part() && Part()->detached; }

    void Wear(std::vector<Engine::Render::NodeChange> changes);      // the dents of the part it stands for
    void CopyAppearance(const Engine::Render::Drawable& vehicle);    // and its paint and dust

    using Needs = Engine::Types<Engine::Physics::Hinge, Engine::Render::Model>;
    void PhysicsStep() override;
    void JointBroken(Engine::Physics::Joint&) override { Release(); }

private:
    Engine::Ref<VehicleDamage> owner;
    std::size_t number = 0;
    Engine::Ref<Engine::Physics::Body> car, body;
    Engine::Ref<Engine::Physics::Hinge> hinge;
    double hungAt = 0;
    float windExposure = 0;    // seconds
    Engine::Vec3 previousVelocity;

public:
    FIELDS(VehicleLoosePanel, Angle, Detached)
};

}
