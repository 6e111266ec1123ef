#include "engine/animation/solver.h"

namespace Engine::Animation {

namespace {

constexpr float PushSeconds = 0.07f;    // in which a hand is out of the body
constexpr float NeckShare = 0.4f;
constexpr float LevelShare = 0.85f;                   // of a tilt that turning the head has brought
constexpr float LowestGaze = 55, HighestGaze = 50;    // degrees: the chin meets the chest
constexpr float BehindFade = 20;                      // degrees in which a gaze gives up before "straight behind"

}

void Solver::Forget()
{
    footing.Forget();
    sink = sinking = 0;
    known = false;
}

void Solver::Solve(const Root& root, const Goals& goals, const Goals& animated, std::vector<Place>& bones, bool inAir,
                   float seconds)
{
    local = &bones;
    Carry();
    std::array<Place, 2> ankles{At(Role::LeftFoot), At(Role::RightFoot)};
    const bool moved = goals.body.position != animated.body.position;
    const bool turned = goals.body.rotation != animated.body.rotation;
    if (moved || turned) {
        const auto hips = std::size_t(rig[Role::Hips]);
        const int parent = rig.bones[hips].parent;
        const Place above = parent < 0 ? Place{} : model[std::size_t(parent)];
        const Vec3 shift = root.Into(goals.body.position) - root.Into(animated.body.position);
        for (Place& ankle : ankles) ankle.position += shift;
        bones[hips].position += Inverse(above.rotation) * shift;
        if (turned) bones[hips].rotation = Normal(Inverse(above.rotation) * root.Into(goals.body.rotation));
    }
    for (const auto& [role, rotation] : goals.bones)
        if (const int bone = rig[role]; bone >= 0) bones[std::size_t(bone)].rotation = Normal(rotation);
    if (moved || turned || !goals.bones.empty()) Carry();

    const std::array<Place, 2> carried = ankles;
    PlantFeet(ankles, root, goals, inAir, moved, seconds);
    if (sink < 0) {
        bones[std::size_t(rig[Role::Hips])].position += Up * sink;
        Carry();
    }
    if (goals.look.overall > 0) Gaze(goals.look, root.Into(goals.look.point));
    for (const Side side : {LeftSide, RightSide}) {
        const Reach& foot = goals.foot[side];
        const bool held = sink < 0 || !(ankles[side] == carried[side]);
        if (turned || held || foot.positionWeight > 0 || foot.rotationWeight > 0 || goals.knee[side].weight > 0)
            Leg(side, ankles[side], root, foot, goals.knee[side]);
    }
    for (const Side side : {LeftSide, RightSide}) {
        const Reach& hand = goals.hand[side];
        if (hand.positionWeight > 0 || hand.rotationWeight > 0 || goals.elbow[side].weight > 0)
            Arm(side, root, hand, goals.elbow[side]);
        if (afar) pushes[side] = {};
        else ClearBody(side, hand, seconds);
    }
    known = true;
}

void Solver::Carry()
{
    for (const int bone : rig.trunk) {
        const auto b = std::size_t(bone);
        const int parent = rig.bones[b].parent;
        model[b] = parent < 0 ? (*local)[b] : Within(model[std::size_t(parent)], (*local)[b]);
    }
}

/// Writes a bone's rotation back into the pose.
void Solver::Keep(int bone)
{
    const auto b = std::size_t(bone);
    const Place& above = model[std::size_t(rig.bones[b].parent)];
    (*local)[b].rotation = Normal(Inverse(above.rotation) * model[b].rotation);
}

/// From where the head looks to where it shall look, as yaw and pitch in the chest's frame: the shortest turn would
/// tilt it sideways.
struct Solver::Way {
    Quat chest;
    float yaw = 0, yawOn = 0, pitchOn = 0, fade = 1;
    Quat operator()(float share) const
    {
        return chest * Turn(yaw + yawOn * share, Up) * Turn(pitchOn * share, Right) * Turn(-yaw, Up) * Inverse(chest);
    }
};

Solver::Way Solver::WayTo(Vec3 point, float clamp) const
{
    Way way{At(Role::UpperChest).rotation};
    const Place& head = At(Role::Head);
    const Quat back = Inverse(way.chest);
    const Vec3 from = back * (head.rotation * Forward);
    Vec3 to = Normal(back * (point - head.position));
    const float angle = Angle(Forward, to), limit = 180 * (1 - clamp);
    way.fade = Hold01((180 - angle) / BehindFade);
    if (angle > limit) to = Turn(limit, Cross(Forward, to)) * Forward;

    const auto level = [](Vec3 v) { return std::hypot(v.x, v.z); };
    const auto yaw = [&](Vec3 v) { return Heading(v) * Hold01(level(v) / 0.3f); };    // steep looks must not spin
    const auto pitch = [&](Vec3 v) {
        return Hold(-std::atan2(v.y, level(v)) * DegreesPerRadian, -HighestGaze, LowestGaze);
    };
    way.yaw = yaw(from);
    way.yawOn = yaw(to) - way.yaw;
    way.pitchOn = pitch(to) - pitch(from);
    return way;
}

void Solver::Gaze(const Animation::Gaze& gaze, Vec3 point)
{
    const auto turn = [&](Role role, const Quat& by) {
        At(role).rotation = by * At(role).rotation;
        Keep(rig[role]);
    };
    if (const float weight = gaze.overall * gaze.body; weight > 0) {
        const Way way = WayTo(point, gaze.clamp);
        turn(Role::Spine, way(weight * way.fade / 3));
        turn(Role::Chest, way(weight * way.fade * 2 / 3));
        turn(Role::UpperChest, way(weight * way.fade));
        Carry();
    }
    if (const float weight = gaze.overall * gaze.head; weight > 0) {
        Way way = WayTo(point, gaze.clamp);
        turn(Role::Neck, way(NeckShare * weight * way.fade));
        Carry();
        way = WayTo(point, gaze.clamp);
        const float rest = weight * way.fade;
        turn(Role::Head, way((1 - NeckShare) * rest / (1 - NeckShare * rest)));
        // who leans forward and looks aside still keeps his eyes level
        const Vec3 ahead = At(Role::Head).rotation * Forward, level = Cross(Up, ahead);
        const float tilt = SignedAngle(At(Role::Head).rotation * Right, level, ahead);
        turn(Role::Head, Turn(tilt * Hold01(2 * weight) * LevelShare * Length(level), ahead));
        Carry();
    }
}

Solver::Ease Solver::ElbowEase(Side side) const
{
    const Quat chest = At(Role::UpperChest).rotation;
    const float out = side == LeftSide ? -1.f : 1.f;
    return {chest * Normal(Vec3{0.35f * out, -0.1f, 1}), chest * Vec3{0.5f * out, -1, 0}};
}

/// Keeps a hand out of the body. Who wants it somewhere with full weight has it there.
void Solver::ClearBody(Side side, const Reach& goal, float seconds)
{
    if (!girth) return;
    const Role end = Role::LeftHand + side;
    const Place hand = At(end);
    const float palm = Length(rig.bones[std::size_t(rig[Finger(side, 2, 0)])].rest.position);
    Vec3 way;
    for (const Vec3 part :
         {Vec3{0, -0.1f, 1}, Vec3{0, -0.4f, 1.6f}, Vec3{}, Vec3{0, -0.1f, 1}}) {    // knuckles, fingertips, wrist
        const Vec3 point = hand.position + way + hand.rotation * (part * palm);
        way += girth->Outside(side, point, model) - point;
    }
    Push& push = pushes[side];
    push.way = known ? Follow(push.way, way, push.speed, PushSeconds, seconds) : way;
    const Vec3 free = push.way * Hold01((1 - goal.positionWeight) / 0.05f);
    if (Length(free) < 0.0005f) return;
    Bend(Role::LeftUpperArm + side, Role::LeftLowerArm + side, end, hand.position + free, ElbowEase(side), {}, 0);
    At(end).rotation = hand.rotation;
    Keep(rig[end]);
}

void Solver::Arm(Side side, const Root& root, const Reach& goal, const Hint& elbow)
{
    const Role end = Role::LeftHand + side, lower = Role::LeftLowerArm + side;
    const Vec3 target = Lerp(At(end).position, root.Into(goal.position), goal.positionWeight);
    Bend(Role::LeftUpperArm + side, lower, end, target, ElbowEase(side), root.Into(elbow.point), elbow.weight);
    if (goal.rotationWeight <= 0) return;

    // The forearm takes half of the hand's twist, or the skin wrings at the wrist. Twists that no arm can follow leave
    // it alone: it would flip where half a turn to the left becomes one to the right.
    const auto twist = [&] {
        const Quat hand = Inverse(At(lower).rotation) * At(end).rotation;
        return 2 * std::atan2(hand.z, hand.w) * DegreesPerRadian;
    };
    const float before = twist();
    At(end).rotation = Slerp(At(end).rotation, root.Into(goal.rotation), goal.rotationWeight);
    const float wrung = Wrap(twist() - before);
    At(lower).rotation = At(lower).rotation * Turn(wrung / 2 * Hold01((180 - std::fabs(wrung)) / 30), Forward);
    Keep(rig[lower]);
    Keep(rig[end]);
}

/// Turns and bends a limb so that its end lands on the target. `ease` speaks when the clips' limb is straight, or has
/// swung so far that its bend means nothing.
void Solver::Bend(Role upper, Role lower, Role end, Vec3 target, const Ease& ease, Vec3 hint, float hinted)
{
    Place &a = At(upper), &b = At(lower), &c = At(end);
    const float first = Distance(a.position, b.position), second = Distance(b.position, c.position);
    const Vec3 was = Normal(c.position - a.position);
    Vec3 line = Normal(target - a.position);
    if (line == Vec3{}) line = was;
    const float reach =
        Hold(Distance(a.position, target), std::fabs(first - second) + 0.01f, LongestReach * (first + second));

    Vec3 side = OnPlane(b.position - a.position, was) / first;
    side = Normal(side + ease(was) * std::max(0.f, 0.035f - Length(side)));    // straighter than 2 degrees
    const Vec3 swung = FromTo(was, line) * side;
    Vec3 bend = Normal(OnPlane(Lerp(swung, ease(line), Smooth((Angle(was, line) - 30) / 60)), line));
    if (hinted > 0) bend = Turn(SignedAngle(bend, OnPlane(hint - a.position, line), line) * hinted, line) * bend;

    const float along = (first * first + reach * reach - second * second) / (2 * reach);
    const Vec3 joint = a.position + line * along + bend * std::sqrt(std::max(0.f, first * first - along * along));
    const Vec3 tip = a.position + line * reach, hinge = Cross(line, bend), hingeWas = Cross(was, side);
    const auto turned = [&](Vec3 now, Vec3 before) { return Look(now, hinge) * Inverse(Look(before, hingeWas)); };
    const Quat lowerTurn = turned(tip - joint, c.position - b.position);
    a.rotation = turned(joint - a.position, b.position - a.position) * a.rotation;
    b = {joint, lowerTurn * b.rotation};
    c = {tip, lowerTurn * c.rotation};
    Keep(rig[upper]);
    Keep(rig[lower]);
}

}
