#include "game/vehicles/riding/rider_pose.h"

#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Animation::Figure;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;
using Animation::Side;

namespace {

constexpr Role SpineBones[] = {Role::Spine, Role::Chest, Role::UpperChest};
constexpr float SpineShare[] = {0.62f, 0.28f, 0.1f};    // of a bend
constexpr float RollsAhead = 18, RollsDown = 8;         // degrees of a shoulder
constexpr float GazeDown = 12, MostNeck = 70;           // degrees that his head leans along; that it turns back at most
constexpr float NeckShare = 0.6f, PelvisShare = 0.35f;
constexpr float StraightArm = 0.95f;
constexpr float Seated = 0.01f;                // metres of air below his rear
constexpr float Leans = 60;                    // degrees a second
constexpr float Finer = 1.5f, Tilts = 2;       // degrees of a step in the search
constexpr float Along = 0.01f, Back = 0.2f;    // metres
constexpr float PerMetre = 300;                // degrees of leaning that a better place is worth

/// Ahead and up from the joints of his legs, in lengths of a thigh; and how deep each may sink into the saddle.
struct Below {
    float ahead, up, gives;
};
constexpr float Rear = 0.012f, Sits = 0.04f, Front = 0.08f;
constexpr Below Underside[] = {{-0.333f, -0.163f, Rear}, {-0.267f, -0.28f, Rear},  {-0.2f, -0.296f, Rear},
                               {-0.133f, -0.315f, Sits}, {-0.067f, -0.331f, Sits}, {0.133f, -0.363f, Front},
                               {0.2f, -0.376f, Front},   {0.267f, -0.36f, Front},  {0.333f, -0.371f, Front},
                               {0.4f, -0.317f, Front}};

float RolledBy(float lean) { return Hold01((lean - 30) / 50); }

}

RiderPose::RiderPose(const Figure& figure, const VehicleCabin& cabin, const Object& seat)
    : cabin(cabin), seatPoint(cabin.object.PointToLocal(seat.Position()))
{
    const Vec3 ahead = cabin.object.DirectionToLocal(seat.Rotation() * Forward);
    seatPitch = SignedAngle(Vec3{ahead.x, 0, ahead.z}, ahead, Right);
    const auto there = [&](Role role) { return bool(figure.Bone(role)); };
    for (const Role role :
         {Role::Hips, Role::Spine, Role::LeftUpperArm, Role::RightUpperArm, Role::LeftLowerArm, Role::RightLowerArm,
          Role::LeftUpperLeg, Role::RightUpperLeg, Role::LeftLowerLeg, Role::RightLowerLeg})
        if (!there(role)) return;
    fits = cabin.seatProfile.size() > 1 || cabin.seatSurface > 0;
    if (fits) Measure(figure, seat);
}

void RiderPose::Measure(const Figure& figure, const Object& seat)
{
    const auto at = [&](Role role) { return figure.Bone(role)->Position(); };
    const auto length = [&](Role from, Role to) { return Distance(at(from), at(to)); };
    const Place hips = figure.Bone(Role::Hips)->WorldPlace();
    const auto own = [&](Vec3 point) { return Inverse(hips.rotation) * (point - hips.position); };
    const Vec3 up = seat.Rotation() * Up, ahead = seat.Rotation() * Forward;
    const Vec3 middle = (at(Role::LeftUpperLeg) + at(Role::RightUpperLeg)) * 0.5f;
    const float thigh =
        (length(Role::LeftUpperLeg, Role::LeftLowerLeg) + length(Role::RightUpperLeg, Role::RightLowerLeg)) / 2;
    joints = own(middle);
    for (std::size_t i = 0; i < Points; i++)
        underside[i] = own(middle + (ahead * Underside[i].ahead + up * Underside[i].up) * thigh);
    for (std::size_t i = 0; i < Bones; i++) {
        has[i] = bool(figure.Bone(SpineBones[i]));
        if (has[i]) pivots[i] = own(at(SpineBones[i]));
    }
    for (const Side side : {LeftSide, RightSide}) {
        const Role upper = Role::LeftUpperArm + side, lower = Role::LeftLowerArm + side, hand = Role::LeftHand + side;
        arm[side] = StraightArm * (length(upper, lower) + length(lower, hand));
        shoulder[side] = rolledShoulder[side] = own(at(upper));
        const Object* toes = figure.Bone(Role::LeftToes + side);
        footBall[side] = toes ? Length(OnPlane(toes->Position() - at(Role::LeftFoot + side), up)) : thigh * 0.3f;
    }
    MeasureShoulders(figure, seat, middle);
}

void RiderPose::MeasureShoulders(const Figure& figure, const Object& seat, Vec3 middle)
{
    const Object* clavicles[] = {figure.Bone(Role::LeftClavicle), figure.Bone(Role::RightClavicle)};
    rolls = clavicles[0] && clavicles[1];
    if (!rolls) return;
    const Vec3 right = seat.Rotation() * Right;
    const Vec3 arms[] = {figure.Bone(Role::LeftUpperArm)->Position(), figure.Bone(Role::RightUpperArm)->Position()};
    const Vec3 spine = Normal(OnPlane((arms[0] + arms[1]) * 0.5f - middle, right)), ahead = Cross(right, spine);
    const Place hips = figure.Bone(Role::Hips)->WorldPlace();
    for (const Side side : {LeftSide, RightSide}) {
        const float way = side == LeftSide ? 1 : -1;
        const Quat turn = Turn(RollsAhead * way, spine) * Turn(RollsDown * way, ahead);
        const Object& clavicle = *clavicles[side];
        const Vec3 drawn = clavicle.Position() + turn * (arms[side] - clavicle.Position());
        rolledShoulder[side] = Inverse(hips.rotation) * (drawn - hips.position);
        roll[side] = Inverse(clavicle.Rotation()) * turn * clavicle.Rotation();
    }
}

float RiderPose::Top(float z) const
{
    const std::vector<Vec2>& profile = cabin->seatProfile;
    if (profile.empty()) return cabin->seatSurface;
    std::size_t i = 1;
    while (i + 1 < profile.size() && z > profile[i].x) i++;
    return profile.size() < 2 ? profile[0].y
                              : Lerp(profile[i - 1].y, profile[i].y, InverseLerp(profile[i - 1].x, profile[i].x, z));
}

/// He sinks until some part of him can't sink any deeper.
RiderPose::Sitting RiderPose::Sit(float z, float tilt, Quat upright) const
{
    const Quat turn = Turn(tilt, Right) * upright;
    const Vec3 hips = Vec3{seatPoint.x, seatPoint.y, z} - turn * joints;
    float drop = 9, rear = 9;
    for (std::size_t i = 0; i < Points; i++) {
        const Vec3 point = hips + turn * underside[i];
        const float gap = point.y - Top(point.z);
        drop = std::min(drop, gap + Underside[i].gives);
        if (Underside[i].gives == Rear) rear = std::min(rear, gap);
    }
    return {{hips - Up * drop, turn}, rear - drop};
}

float RiderPose::FitTilt(float z, Quat upright) const
{
    for (float tilt = cabin->maxPelvisTilt; tilt >= 0; tilt -= Tilts)
        if (Sit(z, tilt, upright).gap <= Seated) return tilt;
    return -1;
}

float RiderPose::Share(int bone) const
{
    float all = 0;
    for (int i = 0; i < Bones; i++) all += has[i] ? SpineShare[i] : 0;
    return has[bone] ? SpineShare[bone] / all : 0;
}

Vec3 RiderPose::Shoulder(const Place& hips, float bend, Side side, float rolled) const
{
    const auto out = [&](Vec3 own) { return hips.position + hips.rotation * own; };
    Vec3 point = out(Lerp(shoulder[side], rolledShoulder[side], rolled));
    for (int i = Bones - 1; i >= 0; i--) {
        const Vec3 pivot = out(pivots[std::size_t(i)]);
        point = pivot + Turn(Share(i) * bend, Right) * (point - pivot);
    }
    return point;
}

float RiderPose::Missing(const Place& hips, float tilt, float bend, const Wrists& wrists) const
{
    float most = -1;
    for (const Side side : {LeftSide, RightSide}) {
        const Vec3 grip = cabin->object.PointToLocal(wrists[side]);
        most = std::max(most, Distance(grip, Shoulder(hips, bend, side, RolledBy(tilt + bend))) - arm[side]);
    }
    return most;
}

/// Near the seat's point and upright is best. Where nothing reaches, the place that misses least.
RiderPose::Saddle RiderPose::Solve(Quat upright, const Wrists& wrists) const
{
    const float first = seatPoint.z, most = cabin->maxTorsoLean;
    Saddle best{first};
    float least = INFINITY, nearest = INFINITY;
    bool tried = false;
    const auto look = [&](float z, float steepest) {
        const float away = std::fabs(z - first) * PerMetre;
        if (steepest < 0 || away >= least) return;
        tried = true;
        for (float lean = 0;; lean = std::min(most, lean + Finer)) {
            const float tilt = std::min(lean * PelvisShare, steepest);
            const float missing = Missing(Sit(z, tilt, upright).hips, tilt, lean - tilt, wrists);
            if (missing <= 0) {
                if (away + lean < least) best = {z, tilt, lean - tilt}, least = away + lean;
                return;
            }
            if (lean < most) continue;
            if (least == INFINITY && missing < nearest) best = {z, tilt, lean - tilt}, nearest = missing;
            return;
        }
    };
    for (float z = first + cabin->maxSeatSlide + 0.0001f; z >= first - Back; z -= Along) look(z, FitTilt(z, upright));
    if (!tried) look(first, cabin->maxPelvisTilt);
    return best;
}

bool RiderPose::Pose(Figure& figure, const Wrists& wrists, float dt)
{
    if (!fits || !cabin) return false;
    const Object& space = cabin->object;
    Place& body = figure.goals.body;
    const Quat upright = Turn(-seatPitch, Right) * Inverse(space.Rotation()) * body.rotation;
    if (!std::exchange(solved, true)) saddle = Solve(upright, wrists);
    const Place hips = Sit(saddle.z, saddle.tilt, upright).hips;
    const float limit = std::max(cabin->maxTorsoLean - saddle.tilt, 0.f);
    float wanted = 0;
    while (wanted < limit && Missing(hips, saddle.tilt, wanted, wrists) > 0) wanted = std::min(limit, wanted + Finer);
    bend = Towards(bend, wanted, Leans * dt);
    body = {space.ToWorld().Point(hips.position), space.Rotation() * hips.rotation};
    Bend(figure);
    return true;
}

void RiderPose::Bend(Figure& figure) const
{
    const Quat space = cabin->object.Rotation();
    const auto turn = [&](Role role, float degrees) {    // about the motorcycle's own axis
        const Object* bone = figure.Bone(role);
        if (!bone || degrees == 0) return;
        const Vec3 axis = Inverse(bone->Rotation()) * (space * Right);
        figure.goals.SetBone(role, bone->LocalRotation() * Turn(degrees, axis));
    };
    for (int i = 0; i < Bones; i++) turn(SpineBones[i], bend * Share(i));
    const float back = Hold(TorsoLean() - GazeDown, 0, MostNeck);
    const float neck = figure.Bone(Role::Neck) ? NeckShare : 0;
    turn(Role::Neck, -back * neck);
    turn(Role::Head, -back * (1 - neck));
    const float rolled = RolledBy(TorsoLean());
    if (!rolls || rolled <= 0) return;
    for (const Side side : {LeftSide, RightSide}) {
        const Role clavicle = Role::LeftClavicle + side;
        figure.goals.SetBone(clavicle, figure.Bone(clavicle)->LocalRotation() * Slerp(Quat{}, roll[side], rolled));
    }
}

}
