#include "game/family/pet/pet_body.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/character_ground_contact.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(PetBody)

namespace {

constexpr float ForePaws = 0.13f, HindPaws = -0.21f;    // metres ahead of his middle
constexpr float Reach = 0.35f;                          // metres up and down that he looks for ground
constexpr float Steepest = 0.65f;                       // up component of a normal that paws stand on
constexpr float Lifted = 0.012f, StepAhead = 0.12f;     // metres: a lifted paw looks where it will come down
constexpr float LandsAhead = 0.05f, Slips = 0.12f;
constexpr float Catches = 15;        // how fast a lifted paw comes back to where the clip has it, per second
constexpr float Folded = 0.75f;      // share of a leg's length while he stands
constexpr float Stretch = 0.015f;    // metres that a leg grows longer than in the clip
constexpr float RiseSpeed = 30, FallSpeed = 25;      // how fast a paw follows the ground, per second
constexpr float WidestYaw = 65, WidestPitch = 30;    // degrees of the head
constexpr float Jump = 0.5f;                         // metres in a frame: he was put elsewhere

}

void PetBody::Created()
{
    figure = object.Get<Animation::Figure>();
    if (!figure) return;
    const auto bone = [&](const std::string& name) { return Ref(figure->Bone(name)); };
    std::size_t i = 0;
    for (const std::string side : {"Left", "Right"}) {
        legs[i++] = {{bone(side + "Blade"), bone(side + "Shoulder"), bone(side + "Elbow"), bone(side + "Wrist")},
                     bone(side + "Paw")};
        legs[i++] = {{bone(side + "UpperLeg"), bone(side + "LowerLeg"), bone(side + "Foot")}, bone(side + "Toes")};
    }
    for (Leg& leg : legs)
        if (leg.paw) {
            leg.sole = leg.paw->Position().y - object.Position().y;
            leg.length = Distance(leg.paw->Position(), leg.joints[0]->Position());
        }
}

/// Stairs carry a ramp for whoever walks, and treads below it for feet.
float PetBody::Floor(Vec3 at, bool treads) const
{
    using namespace Physics;
    const float floor = object.Parent()->Position().y;
    const Space& space = Space::Of(world);
    at.y = floor + Reach;
    if (treads)
        if (const Hit tread =
                space.Ray(at, -Up, 2 * Reach, {1u << Character::CharacterGroundContact::TreadLayer, true}))
            return tread.point.y;
    const auto ground = [](const Collider& c) { return c.Form() != Shape::Walker && !c.Body(); };
    const Hit hit = space.Ray(at, -Up, 2 * Reach, {AllLayers, false, ground});
    return hit && hit.normal.y >= Steepest ? hit.point.y : floor;
}

void PetBody::LateFrame()
{
    if (!figure || !figure->Live() || !object.Parent() || !legs[0].paw) return;
    const Vec3 here = object.Parent()->Position();
    known &= Distance(here, stood) < Jump;
    stood = here;
    const float seconds = Clock().Delta();
    if (figure->Hidden()) {
        known = false;
        return;
    }
    if (seated) {
        known = false;
        object.SetLocalPlace({});
        return TurnHead(seconds);
    }
    Lean(seconds);
    for (Leg& leg : legs) Stand(leg, seconds);
    TurnHead(seconds);
    known = true;
}

void PetBody::Lean(float seconds)
{
    const Place dog = object.Parent()->WorldPlace();
    const Vec3 ahead = dog.rotation * Forward;
    const float fore = Floor(dog.position + ahead * ForePaws, false),
                hind = Floor(dog.position + ahead * HindPaws, false);
    const float rise = std::atan2(fore - hind, ForePaws - HindPaws) * DegreesPerRadian;
    float low = 0;    // how far the treads lie below the ramp, on average
    for (const Leg& leg : legs) {
        const Vec3 paw = leg.paw->Position();
        low += (Floor(paw, true) - Floor(paw, false)) / float(legs.size());
    }
    const float height = (fore * -HindPaws + hind * ForePaws) / (ForePaws - HindPaws) - dog.position.y + low;
    pitch = known ? Follow(pitch, rise, pitching, 0.12f, seconds) : rise;
    sink = known ? Follow(sink, height, sinking, 0.12f, seconds) : height;
    float deepest = 0;
    for (const Leg& leg : legs)
        if (leg.lift < Lifted) deepest = std::max(deepest, leg.lacks + crouch);
    crouch = known ? Follow(crouch, deepest, crouching, 0.08f, seconds) : 0;
    object.SetLocalPlace({{0, sink - crouch, 0}, Turn(-pitch, Right)});
}

/// A paw that stands stays where it came down. One that walks rises before an edge and sinks behind it.
Vec3 PetBody::Tread(Leg& leg, Vec3 paw, float lift, float seconds) const
{
    const bool falls = lift < leg.lift;
    const bool walks = lift > Lifted;
    const Vec3 held{leg.spot.x - paw.x, 0, leg.spot.z - paw.z};    // by the ground
    const bool slips = !known || Length(held) > Slips;
    if (!known) leg.away = {};
    else if (walks) leg.away -= leg.away * Ease(Catches, seconds);
    else leg.away = Shorten(held, Slips);
    leg.spot = paw + leg.away;
    if (walks) {
        const Vec3 ahead = Flat(object.Parent()->Rotation() * Forward);
        const float here = Floor(leg.spot, true), there = Floor(leg.spot + ahead * StepAhead, true);
        leg.tread = there > here || !falls ? std::max(here, there) : Floor(leg.spot + ahead * LandsAhead, true);
    } else if (leg.lift > Lifted || slips) leg.tread = Floor(leg.spot, true);
    if (Distance(leg.joints[0]->Position(), paw) < Folded * leg.length)    // he sits, and lets none hang down a step
        leg.tread = std::max(leg.tread, Floor(object.Parent()->Position(), true));
    leg.lift = lift;
    const float speed = leg.tread > leg.ground ? RiseSpeed : FallSpeed;
    leg.ground = known ? leg.ground + (leg.tread - leg.ground) * Ease(speed, seconds) : leg.tread;
    return {leg.spot.x, leg.ground + leg.sole + std::max(lift, 0.f), leg.spot.z};
}

/// Each joint in turn brings the paw nearer to where it shall stand, the lowest first.
void PetBody::Stand(Leg& leg, float seconds)
{
    const Vec3 paw = leg.paw->Position(), up = object.Rotation() * Up;
    const float lift = Dot(paw - object.Position(), up) - leg.sole;    // over the plane on which the clip stands
    const Vec3 goal = Tread(leg, paw, lift, seconds);
    leg.lacks = Distance(leg.joints[0]->Position(), goal) - leg.length - Stretch;
    if (Distance(goal, paw) < 0.002f) return;

    const Quat sole = FromTo(up, Up) * leg.paw->Rotation();
    for (int round = 0; round < 4; round++)
        for (auto joint = leg.joints.rbegin(); joint != leg.joints.rend(); ++joint) {
            const Vec3 at = (*joint)->Position();
            (*joint)->SetRotation(FromTo(leg.paw->Position() - at, goal - at) * (*joint)->Rotation());
        }
    leg.paw->SetRotation(sole);
}

void PetBody::TurnHead(float seconds)
{
    Object* neck = figure->Bone("Neck2");
    Object* head = figure->Bone("Head");
    if (!neck || !head) return;
    Vec2 wanted{0, pitch * 0.6f};    // on a stair he looks where he goes
    if (attention) {
        const Vec3 way = object.DirectionToLocal(attention->Position() - head->Position());
        wanted = {Heading(way), -std::atan2(way.y, Length(Flat(way))) * DegreesPerRadian};
        wanted = std::fabs(wanted.x) > 120
                     ? Vec2{}
                     : Vec2{Hold(wanted.x, -WidestYaw, WidestYaw), Hold(wanted.y, -WidestPitch, WidestPitch)};
    }
    gaze = Follow(gaze, wanted, gazing, 0.2f, seconds);
    if (Length(gaze) < 0.1f) return;
    const Quat body = object.Rotation(), half = body * Euler(gaze.y / 2, gaze.x / 2, 0) * Inverse(body);
    neck->SetRotation(half * neck->Rotation());
    head->SetRotation(half * head->Rotation());
}

}
