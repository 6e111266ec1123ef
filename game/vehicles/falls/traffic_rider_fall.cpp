#include "game/vehicles/falls/traffic_rider_fall.h"

#include "engine/animation/rig.h"
#include "engine/data/scene_file.h"
#include "engine/physics/joint.h"
#include "engine/physics/space.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;
using Animation::Side;
using Physics::Body;
using Physics::Collider;
using Physics::Space;

COMPONENT(TrafficRiderFall)

namespace {

constexpr float FastestRider = 17, FastestWalker = 24;    // m/s
constexpr float Tumble = 1.8f;                            // rad/s, head over heels
constexpr float Stirs = 0.1f;                             // m/s
constexpr double RestsFor = 3;    // seconds; an arm below him may tremble for longer, and then he sleeps all the same
constexpr int Unseen = 2;         // layer: no camera comes nearer because of them
constexpr float HeadHeight = 0.25f;    // m above its joint

}

/// A capsule along a bone.
struct TrafficRiderFall::Shape {
    float radius, mass;    // m at most, kg
};

/// How far a limb may turn from where it is now: degrees, with a positive twist about the hinge.
struct TrafficRiderFall::Bend {
    Vec3 hinge;    // none: it turns all ways
    float low = -40, high = 40;
    float swing = 55, sideSwing = 35;
};

static void PassUnder(const Object& vehicle, const Object& limbs)
{
    for (Collider* limb : limbs.AllBelow<Collider>())
        for (Collider* part : vehicle.AllBelow<Collider>(true)) Space::Of(vehicle.world).Ignore(*limb, *part);
}

void TrafficRagdollRoot::TouchedBy(Object& vehicle, const Physics::Contact& contact)
{
    constexpr float Lies = 0.45f;     // metres: hips lower than that
    constexpr float Lifts = 0.35f;    // upward part of the push
    const Vec3 up = vehicle.Rotation() * Up;
    if (vehicle.PointToLocal(object.Children()[0]->Position()).y < Lies) PassUnder(vehicle, object);
    else if (std::ranges::any_of(contact.points, [&](const auto& at) { return Dot(at.normal, up) > Lifts; }))
        PassUnder(vehicle, contact.other.object);    // a foot below the bumper
}

void TrafficRiderFall::Created() { figure = object.Get<Animation::Figure>(); }

bool TrafficRiderFall::Begin(Vec3 velocity) { return vehicle && Fall(velocity, FastestRider, vehicle.Get()); }
bool TrafficRiderFall::BeginPedestrian(Vec3 velocity) { return Fall(velocity, FastestWalker, nullptr); }

bool TrafficRiderFall::Fall(Vec3 velocity, float fastest, const Character::RoadVehicle* rides)
{
    if (Active() || !Live() || !figure->IsPerson()) return false;
    originalParent = object.Parent(), before = object.LocalPlace(), scale = object.LocalScale();
    Build();
    if (rides) PassUnder(rides->object, *root);
    figure->SetEnabled(false);
    OpenHands();
    if (rides) object.SetParent(nullptr);

    const float speed = Length(velocity);
    if (speed > fastest) velocity = velocity * (fastest / speed);
    const Vec3 spin = Normal(Cross(Up, velocity)) * Tumble, centre = limbs[0].body->Centre();
    for (const Limb& limb : limbs) {
        limb.body->SetVelocity(velocity + Cross(spin, limb.body->Centre() - centre));
        limb.body->SetSpin(spin);
    }
    for (const Side side : {LeftSide, RightSide}) {
        const float out = side == LeftSide ? -1 : 1;
        Swing(Role::LeftUpperArm + side, {-4.5f, 0, 4 * out});
        Swing(Role::LeftUpperLeg + side, {1.2f * out - 0.6f, 0, 0.8f * out});
    }
    return true;
}

/// Arms fly up and legs apart, or he would go like a plank. With what hangs on the limb; rad/s about the trunk's axes.
void TrafficRiderFall::Swing(Role role, Vec3 inTrunk)
{
    const Object& joint = *figure->Bone(role);
    const Vec3 spin = figure->Bone(Role::Hips)->Rotation() * inTrunk;
    for (const Limb& limb : limbs)
        if (limb.bone->IsUnder(joint)) {
            limb.body->SetVelocity(limb.body->Velocity() + Cross(spin, limb.body->Centre() - joint.Position()));
            limb.body->SetSpin(limb.body->Spin() + spin);
        }
}

void TrafficRiderFall::Build()
{
    Object& made = world.Create("Falls", &object);    // in his scene
    made.SetParent(nullptr);
    made.Add<TrafficRagdollRoot>();
    root = made;

    const Vec3 hips = At(Role::Hips), middle = At(Role::Chest), head = At(Role::Head);
    Body& pelvis = Add(Role::Hips, middle, {0.14f, 12});
    Widen(Role::Hips, {0, -0.02f, -0.02f}, 0.14f);
    Body& chest = Add(Role::Chest, head, {0.17f, 17}, pelvis, {});
    Add(Role::Head, head + figure->Bone(Role::Head)->Rotation() * Up * HeadHeight, {0.115f, 5}, chest, {});
    for (const Side side : {LeftSide, RightSide})
        AddChain(Role::LeftUpperArm + side, {0.065f, 3}, chest, hips - middle);
    for (const Side side : {LeftSide, RightSide})
        AddChain(Role::LeftUpperLeg + side, {0.09f, 8}, pelvis, hips - middle);
}

/// An arm or a leg of a trunk that points down there.
void TrafficRiderFall::AddChain(Role upper, const Shape& shape, Body& parent, Vec3 down)
{
    constexpr float StraightArm = 150, StraightLeg = 145;    // degrees from there to fully bent
    struct Socket {
        float ahead, back, roll, aside;    // degrees from where the limb hangs straight down
    };
    constexpr Socket Hip{125, 15, 30, 40}, Shoulder{130, 30, 35, 55};
    const bool leg = upper == Role::LeftUpperLeg || upper == Role::RightUpperLeg;
    const Role lower = upper + 2, end = lower + 2;
    const Vec3 joint = At(lower), thigh = joint - At(upper), shin = At(end) - joint;
    const Quat trunk = figure->Bone(Role::Hips)->Rotation();
    const Vec3 right = trunk * Right;

    const float bent = Angle(thigh, shin);
    Vec3 hinge = Cross(thigh, shin);
    if (bent < 6) {    // too straight to tell: knees bend backwards, elbows to the front
        hinge = leg ? right : -right;
        if (Length(OnPlane(hinge, Normal(thigh))) < 0.5f) hinge = Cross(thigh, trunk * Forward);
    }
    const Socket& socket = leg ? Hip : Shoulder;
    const float lifted = Engine::Hold(-SignedAngle(down, thigh, right), 0, 120);
    Body& first = Add(upper, joint, shape, parent,
                      {right, -std::max(socket.ahead - lifted, 10.f), lifted + socket.back, socket.roll, socket.aside});
    const float most = leg ? StraightLeg : StraightArm;
    Add(lower, At(end), {shape.radius * 0.8f, shape.mass * 0.65f}, first,
        {Normal(hinge), -std::max(bent - 3, 0.f), std::max(most - bent, 5.f), 8, 5});
    if (leg) Widen(end, {0, -0.04f, -0.01f}, 0.05f), Widen(end, {0, -0.05f, 0.14f}, 0.04f);    // heel and toes
    else Widen(end, {0, -0.01f, 0.1f}, 0.04f);
}

Body& TrafficRiderFall::Add(Role role, Vec3 end, const Shape& shape)
{
    Object& bone = *figure->Bone(role);
    const Vec3 from = bone.Position();
    const float length = Distance(from, end), radius = std::min(shape.radius, std::max(length * 0.45f, 0.04f));
    Object& limb = world.Create(bone.name, root.Get());
    limb.layer = Unseen;
    limb.SetPlace({(from + end) * 0.5f, FromTo(Up, end - from)});
    limb.Add<Collider>().SetCapsule(radius, std::max(2 * radius, length * 0.95f));
    Body& body = limb.Add<Body>();
    body.SetGroup(root->Id());
    body.SetMass(shape.mass);
    body.SetDamping(0.15f, 0.65f);
    body.fastestSpin = 12, body.fastestEscape = 2, body.passes = 20;
    const Quat back = Inverse(limb.Rotation());
    limbs.push_back({bone, body, {back * (from - limb.Position()), back * bone.Rotation()}});
    return body;
}

Body& TrafficRiderFall::Add(Role role, Vec3 end, const Shape& shape, Body& parent, const Bend& bend)
{
    Body& body = Add(role, end, shape);
    auto& joint = body.object.Add<Physics::LimbJoint>();
    joint.anchor = limbs.back().inBody.position;
    joint.lowTwist = bend.low, joint.highTwist = bend.high;
    joint.swing = bend.swing, joint.sideSwing = bend.sideSwing;
    if (bend.hinge != Vec3{}) {    // a joint counts twists against the turn
        joint.axis = body.object.DirectionToLocal(-bend.hinge), joint.swingAxis = Up;
        joint.twistSpring = {};
    }
    joint.Join(parent);
    return body;
}

/// A ball on the latest limb, for what its capsule leaves out.
void TrafficRiderFall::Widen(Role role, Vec3 inBone, float radius)
{
    Object& limb = limbs.back().body->object;
    limb.Add<Collider>().SetBall(radius, limb.PointToLocal(figure->Bone(role)->ToWorld().Point(inBone)));
}

/// Nobody holds on to bars that are no longer there.
void TrafficRiderFall::OpenHands()
{
    constexpr float Loose[] = {18, 26, 16};    // degrees at the palm, in the middle and at the tip
    const auto rig = Load<Animation::Rig>(figure->model);
    for (const Side side : {LeftSide, RightSide})
        for (int finger = 0; finger < 5; finger++)
            for (int joint = 0; joint < 3; joint++) {
                const Role role = Animation::Finger(side, finger, joint);
                const Quat flat = rig->bones[std::size_t((*rig)[role])].rest.rotation;
                figure->Bone(role)->SetLocalRotation(flat * Turn(Loose[joint], Right));
            }
}

/// Joints part a little in a hard hit. So only the hips take their place from their body, all others just their turn,
/// and every limb keeps its length.
void TrafficRiderFall::LateFrame()
{
    if (!Active()) return;
    const bool still = (held || limbs[0].body->Asleep()) && !figure->IsEnabled();    // others may have woken it
    if (std::exchange(lies, still) && still) return;
    if (Speed() > Stirs) restsSince = Clock().Now();
    else if (Clock().Now() > restsSince + RestsFor)
        for (const Limb& limb : limbs) limb.body->Sleep();
    for (const Limb& limb : limbs) {
        const Object& body = limb.body->object;
        const Quat turn = body.Rotation() * limb.inBody.rotation;
        if (&limb == &limbs[0]) limb.bone->SetPlace({body.ToWorld().Point(limb.inBody.position), turn});
        else limb.bone->SetRotation(turn);
    }
}

void TrafficRiderFall::Hold(bool on)
{
    if (!Active() || held == on) return;
    held = on;
    for (const Limb& limb : limbs) {
        if (on) limb.body->SetVelocity({}), limb.body->SetSpin({});
        limb.body->SetKinematic(on);
    }
}

void TrafficRiderFall::Restore()
{
    if (!Active()) return;
    Destroy(root);
    limbs.clear();
    held = lies = false;
    if (originalParent) {
        object.SetParent(originalParent.Get());
        object.SetLocalPlace(before), object.SetLocalScale(scale);
    }
    figure->SetEnabled(true);
    figure->Evaluate(0);
}

Vec3 TrafficRiderFall::Centre() const { return Active() ? limbs[0].body->object.Position() : object.Position(); }
Quat TrafficRiderFall::HeadRotation() const { return (Active() ? *figure->Bone(Role::Head) : object).Rotation(); }

float TrafficRiderFall::Speed() const { return Active() ? Length(limbs[0].body->Velocity()) : 0; }

/// Who isn't there is in nobody's way.
void TrafficRiderFall::Enabled()
{
    if (root) root->SetActive(true);
}
void TrafficRiderFall::Disabled()
{
    if (root) root->SetActive(false);
}
void TrafficRiderFall::Destroyed() { Destroy(root); }

}
