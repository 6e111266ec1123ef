#include "engine/physics/space.h"
#include "game/character/phone_performance.h"
#include "game/character/seated_pose.h"
#include "game/character/third_person_motor.h"

#include <array>

/// Where the hands of somebody with a phone go, and how they keep clear of what stands around him.
namespace KelboGame::Character {

using namespace Engine;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;
using Physics::Hit;

namespace {

// Metres, in his own space.
constexpr float HandRoom = 0.145f, ArmRoom = 0.075f, WristRoom = 0.1f;    // radii of what must be free
constexpr float KeepsOff = 0.02f, Shifted = 0.01f;
constexpr float ChestBelowHead = 0.24f, BesideBody = 0.13f;
constexpr float HeldReach = 0.94f, PlacedReach = 0.96f;    // of the arm's length
constexpr float Follows = 10, FindsRoom = 8;               // times a second

/// From the head to the wrist, how much he looks at it, and how near it may come where walls leave it no room.
struct Hold {
    Vec3 wrist;
    float look, nearest;
};
constexpr Hold Holds[] = {{{0.25f, -0.36f, 0.3f}, 0.55f, 0},
                          {{0.25f, -0.36f, 0.3f}, 0.55f, 0},
                          {{0.28f, -0.045f, 0.46f}, 1, 0.36f},
                          {{0.24f, -0.17f, 0.38f}, 0.25f, 0}};
constexpr Vec3 FreeElbow{0.42f, -0.43f, 0.12f}, TuckedElbow{0.17f, -0.6f, 0};    // the height from the head
constexpr float SeatedAside = 0.13f, SeatedAhead = 0.8f;

/// Round his head, as far as he may have to hold the phone where a wall is.
struct Way {
    Vec3 axis;
    float degrees;
    Vec3 operator()(Vec3 off, float share) const { return Turn(degrees * share, axis) * off; }
};
constexpr Way OverHim{{-0.83f, 0.2f, 0.52f}, 80};    // and to the right, or his arm would be before his face
constexpr Way OtherWays[] = {{Up, 75}, {Up, -95}, OverHim};
constexpr float Farthest = 130;    // degrees that he moves it round his head, rather than over it
constexpr int Steps = 6, Halvings = 5;
constexpr float Foresight = 0.6f, BodyRoom = 0.27f;    // seconds that it takes him to hold it otherwise; metres
constexpr float TurnsWith = 0.006f;    // of his gaze, for each degree that the phone is away from its usual place

/// Metres a second. While he only begins to run, a wall may already be too near to wait until he does.
float WantedSpeed(const Object& of)
{
    const auto* motor = of.Above<ThirdPersonMotor>();
    const auto* controls = of.Above<PlayerControls>();
    return motor && controls ? Length(controls->Move()) * (controls->Running() ? motor->runSpeed : motor->walkSpeed)
                             : 0;
}

}

Vec3 PhonePerformance::BonePoint(Role role) const { return object.PointToLocal(figure->Bone(role)->Position()); }

Vec3 PhonePerformance::ClearTarget(Vec3 origin, Vec3 target, float radius) const
{
    const Vec3 way = Normal(target - origin);
    float free = Distance(origin, target);
    std::array<Hit, 32> hits;
    const auto others = [this](const Physics::Collider& part) {
        return !part.object.IsUnder(*body) && !(SeatedVehicle && part.object.IsUnder(*SeatedVehicle));
    };
    const std::size_t count = Physics::Space::Of(world).Sweeps(Physics::Volume::Ball(origin, radius), way, free,
                                                               {Physics::VisibleLayers, false, others}, hits);
    for (const Hit& hit : std::span(hits).first(count)) {
        const bool leaves = hit.depth > 0 && Dot(way, hit.normal) > 0;
        if (!leaves) free = std::min(free, std::max(hit.distance - KeepsOff, 0.f));
    }
    return origin + way * free;
}

/// His bones still stand where the clips have them; in a vehicle they will be carried to the seat.
Vec3 PhonePerformance::Seat() const
{
    const auto* occupant = SeatedVehicle ? object.Get<SeatedPose>() : nullptr;
    return occupant ? occupant->PoseAlignment() : Vec3{};
}

Vec3 PhonePerformance::InReach(Vec3 target, float share) const
{
    const auto length = [this](Role role) { return Length(figure->Bone(role)->LocalPosition()); };
    const Vec3 shoulder = figure->Bone(Role::RightUpperArm)->Position() + Seat();
    return shoulder + Shorten(target - shoulder, share * (length(Role::RightLowerArm) + length(Role::RightHand)));
}

void PhonePerformance::ClearLeftArm()
{
    const auto out = [this](Vec3 own) { return object.ToWorld().Point(own); };
    const Vec3 wrist = BonePoint(Role::LeftHand), elbow = BonePoint(Role::LeftLowerArm);
    const Vec3 axis = out({0, BonePoint(Role::LeftUpperArm).y, 0});
    const Vec3 free = object.PointToLocal(ClearTarget(axis, out(wrist), WristRoom));
    const Vec3 freeElbow = object.PointToLocal(ClearTarget(axis, out(elbow), ArmRoom));
    const bool blocked = std::max(Distance(free, wrist), Distance(freeElbow, elbow)) > Shifted;
    leftClearance = Towards(leftClearance, blocked ? 1 : 0, FindsRoom * figure->Passed());
    if (leftClearance <= 0) return;

    const Vec3 beside{std::min(free.x, -BesideBody), wrist.y, free.z};
    const Vec3 goal = ClearTarget(out({0, wrist.y, 0}), out(beside), ArmRoom);
    const Vec3 hint = out(elbow) + (goal - out(wrist)) * 0.5f;
    figure->goals.hand[LeftSide].position = goal;
    figure->goals.hand[LeftSide].positionWeight = leftClearance;
    figure->goals.elbow[LeftSide] = {ClearTarget(axis, hint, ArmRoom), leftClearance};
}

/// From where the hand is, which may hold the phone.
void PhonePerformance::ReachOut()
{
    Animation::Goals& goals = figure->goals;
    const auto on = [this](Vec3 from, float held, Vec3 to) { return held > 0 ? Lerp(from, to, PlacementWeight) : to; };
    const auto more = [this](float held, float most) { return held + (most - held) * PlacementWeight; };
    const Vec3 below = figure->Bone(Role::Head)->Position() - Up * 0.25f;
    auto& wrist = goals.hand[RightSide];
    hand.position =
        on(wrist.position, wrist.positionWeight, ClearTarget(below, InReach(PlacementTarget, PlacedReach), HandRoom));
    if (wrist.rotationWeight <= 0) hand.rotation = wrist.rotation;
    goals.body.rotation = Turn(PlacementWeight * 12, object.Rotation() * Right) * goals.body.rotation;
    wrist = {hand.position, wrist.rotation, more(wrist.positionWeight, 1), more(wrist.rotationWeight, 0)};
    auto& elbow = goals.elbow[RightSide];
    elbow = {on(elbow.point, elbow.weight, object.ToWorld().Point({0.42f, 1.05f, 0.3f})), more(elbow.weight, 0.6f)};
    auto& look = goals.look;
    look = {.point = on(look.point, look.overall, PlacementTarget), .overall = more(look.overall, 0.5f), .head = 0.75f};
}

void PhonePerformance::HoldPhone()
{
    const Hold& pose = Holds[int(mode)];
    Vec3 head = object.PointToLocal(figure->Bone(Role::Head)->Position() + Seat());
    head.x = 0;    // it sways, his hand doesn't
    const Vec3 chest = object.ToWorld().Point(head - Up * ChestBelowHead);
    const Quat up = Turn(mode == PhoneMode::RearVideo ? -filmsUp : 0, Right);
    const Vec3 off = up * Vec3{SeatedVehicle ? SeatedAside : pose.wrist.x, pose.wrist.y,
                               pose.wrist.z * (SeatedVehicle ? SeatedAhead : 1)};
    const float nearest = SeatedVehicle ? 0 : pose.nearest;
    const Vec3 from = nearest > 0 ? Middle(head) : chest;
    const Vec3 there = FindRoom(from, head, off, nearest), wish = head + there;
    const Quat frame = PhoneFrame(mode == PhoneMode::RearVideo ? up * -Forward : -there) * Inverse(grip.rotation);
    const float ease = std::exchange(holds, true) ? Ease(Follows, figure->Passed()) : 1;
    const Vec3 now = held.position - head;
    const Vec3 next = Slerp(now, Angle(now, there) > Farthest ? OverHim(off, 1) : there, ease);
    held = {ease < 1 ? head + next : wish, Slerp(held.rotation, frame, ease)};

    const float raised = Smooth(weight);
    const bool blocked = FindWay(from, InReach(object.ToWorld().Point(held.position), HeldReach), nearest);
    hand.rotation = object.Rotation() * held.rotation;
    Animation::Goals& goals = figure->goals;
    goals.hand[RightSide] = {hand.position, hand.rotation, blocked ? 1 : raised, raised};

    tucked = Towards(tucked, blocked ? 1 : 0, FindsRoom * figure->Passed());
    const Vec3 hint = Lerp(FreeElbow, TuckedElbow, tucked) + Up * head.y;
    goals.elbow[RightSide] = {ClearTarget(chest, object.ToWorld().Point(hint), ArmRoom),
                              Lerp(0.65f, 1, tucked) * goals.hand[RightSide].positionWeight};
    const Vec3 sight = mode == PhoneMode::RearVideo     ? object.ToWorld().Point(head + up * Forward * 3)
                       : mode == PhoneMode::SelfieVideo ? Held()
                                                        : hand.position + Up * 0.07f;
    const float aside = SeatedVehicle ? 0 : std::fabs(Wrap(Heading(held.position - head) - Heading(off)));
    goals.look = {
        .point = sight, .overall = raised * pose.look, .body = aside * TurnsWith, .head = 0.75f, .clamp = 0.65f};
}

/// In his head, but never so far forward as he leans, where a wall may be.
Vec3 PhonePerformance::Middle(Vec3 head) const { return object.ToWorld().Point({0, head.y, std::min(head.z, 0.f)}); }

/// Where a wall is before him, or soon will be, there is room beside him or above: he holds it as far round as he must,
/// and where there is none, the way that has most.
Vec3 PhonePerformance::FindRoom(Vec3 from, Vec3 head, Vec3 off, float nearest)
{
    if (SeatedVehicle) return off;
    const Vec3 middle = Middle(head), way = object.Rotation() * Forward * (WantedSpeed(object) * Foresight);
    const Vec3 soon = way == Vec3{} ? way : ClearTarget(middle, middle + way, BodyRoom) - middle;
    const auto lacks = [&](Vec3 there) {    // metres
        const Vec3 wish = InReach(object.ToWorld().Point(head + there), HeldReach);
        const auto missing = [&](Vec3 on) { return Distance(ClearTarget(from + on, wish + on, HandRoom), wish + on); };
        return std::max(
            {nearest - Distance(wish, object.ToWorld().Point(head)), missing({}), soon == Vec3{} ? 0 : missing(soon)});
    };
    Vec3 roomiest = off;
    float least = lacks(off);
    for (std::size_t i = 0; i < std::size(OtherWays) && least > Shifted; i++) {
        const Way& turned = OtherWays[i];
        const int spare = i < otherWay ? 1 : 0;    // or he would change between two that just fit
        for (int step = 1; step <= Steps - spare && least > Shifted; step++) {
            float most = float(step) / Steps, less = most - 1.f / Steps;
            const float missing = lacks(turned(off, most));
            if (missing >= least) continue;
            least = missing;
            for (int half = 0; half < Halvings && least <= Shifted; half++) {
                const float middle = (less + most) / 2;
                (lacks(turned(off, middle)) <= Shifted ? most : less) = middle;
            }
            otherWay = i;
            roomiest = turned(off, most);
        }
    }
    return roomiest;
}

/// The screen's side looks there, its top is as high as it can be.
Quat PhonePerformance::PhoneFrame(Vec3 facing) const
{
    const bool lies = landscapeCamera && (mode == PhoneMode::SelfieVideo || mode == PhoneMode::RearVideo);
    return Look(facing) * Turn(lies ? 90 : 0, Forward);
}

/// The hand's goal, as near to the wish as walls let it; says whether they were in the way.
bool PhonePerformance::FindWay(Vec3 from, Vec3 wish, float nearest)
{
    const auto reach = [&](Vec3 to) {
        const float free = Distance(from, ClearTarget(from, to, HandRoom));
        return from + Shorten(to - from, std::max(free, nearest));
    };
    const Vec3 free = reach(wish), own = object.PointToLocal(free);
    clear = std::exchange(clears, true) ? clear + (own - clear) * Ease(FindsRoom, figure->Passed()) : own;
    const Vec3 to = reach(object.ToWorld().Point(clear));
    clear = object.PointToLocal(to);

    const Vec3 onItsWay = Lerp(figure->Bone(Role::RightHand)->Position(), to, Smooth(weight));
    const Vec3 freeWay = reach(onItsWay);
    const bool blocked = std::max(Distance(free, wish), Distance(freeWay, onItsWay)) > Shifted;
    hand.position = blocked ? freeWay : to;
    return blocked;
}

}
