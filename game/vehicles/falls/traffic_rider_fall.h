#pragma once

#include "engine/animation/figure.h"
#include "engine/physics/listener.h"
#include "game/character/road_vehicle.h"

namespace KelboGame::Vehicles {

/// Above the limbs of somebody who falls. Vehicles take no harm from them, and push him about, but none is lifted by
/// whoever gets below it.
class TrafficRagdollRoot final : public Engine::Component {
public:
    void TouchedBy(Engine::Object& vehicle, const Engine::Physics::Contact& contact);    // as the vehicle sees it
};

/// Lets the person beside it fall as a body of eleven limbs does. He lies where he ends up until whoever let him fall
/// puts him back: nobody gets up by himself.
class TrafficRiderFall final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Character::RoadVehicle> vehicle;    // that he rides; none: he is on foot

    // m/s. False when he falls already, and for animals.
    bool Begin(Engine::Vec3 velocity);              // off his vehicle, which he passes through
    bool BeginPedestrian(Engine::Vec3 velocity);    // from where he stands
    void Hold(bool on);                             // in mid-air, while the street stands still
    void Restore();                                 // he is where and how he was before

    bool Active() const { return bool(root); }
    Engine::Vec3 Centre() const;    // his hips; himself when he doesn't fall
    float Speed() const;            // m/s
    int BodyCount() const { return int(limbs.size()); }
    Engine::Quat HeadRotation() const;

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 90;
    void Created() override;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;
    void Destroyed() override;

private:
    struct Limb {
        Engine::Ref<Engine::Object> bone;
        Engine::Ref<Engine::Physics::Body> body;
        Engine::Place inBody;    // the bone
    };
    struct Shape;
    struct Bend;

    bool Fall(Engine::Vec3 velocity, float fastest, const Character::RoadVehicle* rides);
    void Build();
    Engine::Physics::Body& Add(Engine::Animation::Role bone, Engine::Vec3 end, const Shape& shape);
    Engine::Physics::Body& Add(Engine::Animation::Role bone, Engine::Vec3 end, const Shape& shape,
                               Engine::Physics::Body& parent, const Bend& bend);
    void AddChain(Engine::Animation::Role upper, const Shape& shape, Engine::Physics::Body& parent, Engine::Vec3 down);
    void Widen(Engine::Animation::Role bone, Engine::Vec3 inBone, float radius);
    void OpenHands();
    void Swing(Engine::Animation::Role limb, Engine::Vec3 inTrunk);
    Engine::Vec3 At(Engine::Animation::Role bone) const { return figure->Bone(bone)->Position(); }

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Engine::Object> root;    // of the limbs
    std::vector<Limb> limbs;             // the hips first
    bool held = false, lies = false;     // frozen; asleep since the last frame
    double restsSince = 0;

    Engine::Ref<Engine::Object> originalParent;
    Engine::Place before;    // in there
    Engine::Vec3 scale;

public:
    FIELDS(TrafficRiderFall, vehicle, Active, Speed)
};

}
