#pragma once

#include "engine/core/component.h"
#include "engine/physics/listener.h"
#include "engine/physics/walker.h"

namespace KelboGame::Character {

class RoadVehicle;
class ThirdPersonMotor;

/// How somebody on foot and vehicles meet: he walks along them, one that drives into him knocks him aside and passes.
class CharacterVehicleContact final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set in the scene
    bool family = false;    // vehicles pass through him and never strike

    // For vehicles: each time one is enabled, since its parts may have changed, and when it goes.
    static void Register(RoadVehicle& vehicle);
    static void Unregister(RoadVehicle& vehicle);

    // For the motor beside it.
    void Refresh();                                             // he is back on his feet
    Engine::Vec3 ConstrainMotion(Engine::Vec3 motion) const;    // slides along what stands in the way

    float LastImpactSpeed() const { return lastImpactSpeed; }    // m/s

    using Needs = Engine::Types<Engine::Physics::Walker>;
    static constexpr int Order = -120;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void PhysicsStep() override;
    void Bumped(const Engine::Physics::Hit& hit) override;

private:
    void Meet(RoadVehicle& vehicle, bool solid);
    bool Passes(const RoadVehicle& vehicle) const;
    RoadVehicle* Blocking(const Engine::Physics::Hit& hit) const;
    void LetGo();
    void FeelAround();
    bool TryImpact(RoadVehicle& vehicle, Engine::Vec3 away);
    bool Overlaps(const RoadVehicle& vehicle) const;
    void SeparateFromPassing(const RoadVehicle& vehicle);
    Engine::Vec3 Aside(const RoadVehicle& vehicle) const;

    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<Engine::Physics::Walker> capsule;
    std::vector<Engine::Ref<RoadVehicle>> passing;    // through him, since they struck
    double nextImpact = 0;
    float lastImpactSpeed = 0;

public:
    FIELDS(CharacterVehicleContact, family, LastImpactSpeed)
};

}
