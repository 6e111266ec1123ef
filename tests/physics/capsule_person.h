#pragma once

#include "engine/physics/joint.h"
#include "engine/physics/space.h"

struct CapsuleLimb {
    const char* name;
    int parent;
    Engine::Vec3 from, to;    // from joint to joint, of somebody who stands at the origin
    float radius, mass;
    Engine::Vec3 hinge{};    // knees, elbows and hips turn about this one
    float low = -40, high = 40, swing = 55, sideSwing = 35;
};
inline constexpr CapsuleLimb CapsuleLimbs[] = {
    {"Pelvis", -1, {0, 0.95f, 0}, {0, 1.15f, 0}, 0.14f, 12},
    {"Chest", 0, {0, 1.15f, 0}, {0, 1.48f, 0}, 0.17f, 17},
    {"Head", 1, {0, 1.5f, 0}, {0, 1.74f, 0}, 0.115f, 5},
    {"Left arm", 1, {-0.2f, 1.42f, 0}, {-0.22f, 1.14f, 0}, 0.065f, 3},
    {"Right arm", 1, {0.2f, 1.42f, 0}, {0.22f, 1.14f, 0}, 0.065f, 3},
    {"Left hand", 3, {-0.22f, 1.14f, 0}, {-0.23f, 0.88f, 0}, 0.052f, 1.95f, {-1, 0, 0}, 0, 145, 8, 5},
    {"Right hand", 4, {0.22f, 1.14f, 0}, {0.23f, 0.88f, 0}, 0.052f, 1.95f, {-1, 0, 0}, 0, 145, 8, 5},
    {"Left thigh", 0, {-0.1f, 0.92f, 0}, {-0.1f, 0.5f, 0}, 0.09f, 8, {1, 0, 0}, -125, 15, 30, 40},
    {"Right thigh", 0, {0.1f, 0.92f, 0}, {0.1f, 0.5f, 0}, 0.09f, 8, {1, 0, 0}, -125, 15, 30, 40},
    {"Left shin", 7, {-0.1f, 0.5f, 0}, {-0.1f, 0.08f, 0}, 0.072f, 5.2f, {1, 0, 0}, 0, 145, 8, 5},
    {"Right shin", 8, {0.1f, 0.5f, 0}, {0.1f, 0.08f, 0}, 0.072f, 5.2f, {1, 0, 0}, 0, 145, 8, 5},
};

/// Somebody who falls: eleven capsules of 70 kg in all, which hang together as a body does.
class CapsulePerson {
public:
    struct Limb {
        Engine::Physics::Body* body;
        Engine::Physics::LimbJoint* joint = nullptr;    // the pelvis has none
        Engine::Vec3 socket{};                          // of that joint, in the parent's space
    };
    std::vector<Limb> limbs;

    CapsulePerson(Engine::World& world, const Engine::Place& feet, Engine::Vec3 velocity)
    {
        for (const CapsuleLimb& part : CapsuleLimbs) {
            Add(world, part, feet);
            limbs.back().body->SetVelocity(velocity);
            limbs.back().body->SetSpin(Normal(Cross(Engine::Up, velocity)) * 1.8f);
        }
    }

    float Gap() const    // m by which the worst joint has parted
    {
        float worst = 0;
        for (std::size_t i = 1; i < limbs.size(); i++) {
            const Engine::Object& parent = limbs[std::size_t(CapsuleLimbs[i].parent)].body->object;
            const Engine::Vec3 own = limbs[i].body->object.ToWorld().Point(limbs[i].joint->anchor);
            worst = std::max(worst, Distance(own, parent.ToWorld().Point(limbs[i].socket)));
        }
        return worst;
    }
    float Speed() const    // of the fastest limb
    {
        float most = 0;
        for (const Limb& limb : limbs) most = std::max(most, Length(limb.body->Velocity()));
        return most;
    }
    bool Asleep() const
    {
        return std::all_of(limbs.begin(), limbs.end(), [](const Limb& limb) { return limb.body->Asleep(); });
    }

private:
    void Add(Engine::World& world, const CapsuleLimb& part, const Engine::Place& feet)
    {
        using namespace Engine::Physics;
        const Engine::Vec3 along = part.to - part.from, middle = (part.from + part.to) * 0.5f;
        const Engine::Quat turn = FromTo(Engine::Up, along);
        Engine::Object& object = world.Create(part.name);
        object.SetPlace({feet.position + feet.rotation * middle, feet.rotation * turn});
        object.Add<Collider>().SetCapsule(part.radius, std::max(2 * part.radius, Length(along) * 0.95f));
        Body& body = object.Add<Body>();
        body.SetMass(part.mass);
        body.SetDamping(0.15f, 0.65f);
        body.fastestSpin = 12, body.fastestEscape = 2, body.passes = 20;
        body.SetGroup(limbs.empty() ? object.Id() : limbs[0].body->Group());
        limbs.push_back({&body});
        if (part.parent < 0) return;

        Limb& limb = limbs.back();
        LimbJoint& joint = *(limb.joint = &object.Add<LimbJoint>());
        joint.anchor = Inverse(turn) * (part.from - middle);
        if (part.hinge != Engine::Vec3{}) {
            joint.axis = Inverse(turn) * -part.hinge, joint.swingAxis = Engine::Up;
            joint.lowTwist = part.low, joint.highTwist = part.high, joint.twistSpring = {};
            joint.swing = part.swing, joint.sideSwing = part.sideSwing;
        }
        Body& parent = *limbs[std::size_t(part.parent)].body;
        limb.socket = parent.object.PointToLocal(object.ToWorld().Point(joint.anchor));
        joint.Join(parent);
    }
};
