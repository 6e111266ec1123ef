#include "game/vehicles/vehicle_occupant_pose.h"

#include "engine/data/scene_file.h"
#include "engine/physics/walker.h"
#include "game/character/fingers.h"
#include "game/character/phone_performance.h"
#include "game/character/talker.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Vehicles {

using namespace Engine;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;
using Animation::Side;

COMPONENT(VehicleOccupantPose)

namespace {

constexpr const char* Sitting = "LaptopSit";
constexpr float HipsAboveRoot = 0.65f;                        // metres, in that state
constexpr float PalmAlong = 0.7f;                             // of the way from the wrist to the middle finger
constexpr float StraightArm = 0.97f, LongestSlide = 0.18f;    // of an arm's length; metres that a driver leans ahead
constexpr float PhoneUp = 0.001f;

float Sign(Side side) { return side == LeftSide ? -1 : 1; }
Vec3 Mirrored(Vec3 right, Side side) { return {right.x * Sign(side), right.y, right.z}; }

}

void VehicleOccupantPose::Created()
{
    figure = object.Get<Animation::Figure>();
    motor = object.Above<Character::ThirdPersonMotor>();
    root = motor ? motor->object : object;
    capsule = root->Get<Physics::Walker>();
    phone = object.Get<Character::PhonePerformance>();
    if (!figure->IsPerson()) SetEnabled(false);
}

bool VehicleOccupantPose::Enter(VehicleCabin& into, bool drives, Object* otherSeat)
{
    Object* place = otherSeat ? otherSeat : drives ? into.driverSeat.Get() : into.passengerSeat.Get();
    if (occupied || !IsEnabled() || into.seatedController.empty() || !place) return false;
    cabin = into, seat = place, driver = drives, occupied = true;
    rider.reset();
    twoWheeler = drives && into.handlebar && into.Vehicle() && into.Vehicle()->Ride();
    previousPlace = root->WorldPlace();
    previousController = figure->motions, previousCulling = figure->always;
    motorEnabled = motor && motor->IsEnabled(), capsuleEnabled = capsule && capsule->IsEnabled();
    if (motor) motor->SetEnabled(false);
    if (capsule) capsule->SetEnabled(false);
    if (phone) phone->SeatedVehicle = into.Vehicle() ? into.Vehicle()->object : into.object;
    SitDown();
    return true;
}

void VehicleOccupantPose::SitDown()
{
    FollowSeat();
    figure->always = true;
    figure->motions = cabin->seatedController;
    figure->Play(Sitting, 0, 1);
    figure->Evaluate(0);
}

void VehicleOccupantPose::ResumeSeat()
{
    if (occupied && cabin && seat) SitDown();
}

void VehicleOccupantPose::Exit(const Place& to)
{
    if (!occupied) return;
    occupied = false;
    cabin = {}, seat = {};
    if (phone) {
        phone->SetMode(Character::PhoneMode::Hidden);
        phone->SeatedVehicle = {};
    }
    root->SetPlace(to);
    figure->motions = previousController, figure->always = previousCulling;
    figure->Restart();
    figure->Evaluate(0);
    if (capsule) capsule->SetEnabled(capsuleEnabled);
    if (motor) motor->SetEnabled(motorEnabled);
}

void VehicleOccupantPose::FollowSeat()
{
    const Quat turn = seat->Rotation();
    root->SetPlace({seat->Position() - turn * Up * HipsAboveRoot, turn});
}

void VehicleOccupantPose::Frame()
{
    if (!occupied) return;
    if (!cabin || !seat) return Exit(previousPlace);
    if (!figure->Hidden() || !root->IsUnder(cabin->object)) FollowSeat();    // whoever is below it comes along
}

Vec3 VehicleOccupantPose::PoseAlignment() const
{
    return seat && figure->Bone(Role::Hips) ? seat->Position() - figure->Bone(Role::Hips)->Position() : Vec3{};
}

void VehicleOccupantPose::Pose(int layer)
{
    if (layer != 0 || !occupied || !cabin || !seat) return;
    if (!Ride()) {
        const Vec3 slides = driver ? seat->Rotation() * Forward * ReachSlide() : Vec3{};
        figure->goals.body.position += PoseAlignment() + slides;
    }

    const bool phoneDown = !phone || phone->PoseWeight() < PhoneUp;
    for (const Side side : {LeftSide, RightSide}) {
        PlaceFoot(side);
        if (side == RightSide && !phoneDown) continue;
        PlaceHand(side);
        if (driver && FinePoseEnabled) CloseHand(side);
    }
    if (phoneDown) LookAhead();
}

bool VehicleOccupantPose::Ride()
{
    if (!twoWheeler) return false;
    if (!rider) rider.emplace(*figure, *cabin, *seat);
    return rider->Pose(*figure, {Wrist(LeftSide).position, Wrist(RightSide).position}, figure->Passed());
}

/// With the back of the hand up and the fingers ahead a hand is not turned, so it is the grip's frame upside down.
Place VehicleOccupantPose::Wrist(Side side) const
{
    const bool left = side == LeftSide;
    const Quat turn = cabin->GripFrame(left) * Turn(180, Forward);
    const Object* finger = figure->Bone(Animation::Finger(side, 2, 0));
    const Vec3 palm = finger ? finger->LocalPosition() * PalmAlong : Vec3{};
    return {cabin->PalmGrip(left) - turn * palm, turn};
}

/// How far ahead the seat's place has him lean until his hands reach the wheel.
float VehicleOccupantPose::ReachSlide() const
{
    const Vec3 ahead = seat->Rotation() * Forward, offset = PoseAlignment();
    float most = 0;
    for (const Side side : {LeftSide, RightSide}) {
        const auto length = [&](Role role) { return Length(figure->Bone(role + side)->LocalPosition()); };
        const float arm = StraightArm * (length(Role::LeftLowerArm) + length(Role::LeftHand));
        const Vec3 way = Wrist(side).position - figure->Bone(Role::LeftUpperArm + side)->Position() - offset;
        const float along = Dot(way, ahead);
        most = std::max(most, along - std::sqrt(std::max(arm * arm + along * along - Dot(way, way), 0.f)));
    }
    return std::min(most, LongestSlide);
}

void VehicleOccupantPose::PlaceFoot(Side side)
{
    const float sole = figure->AnkleHeight(side);
    const auto out = [this](Vec3 own) { return cabin->object.ToWorld().Point(own); };
    Animation::Reach& foot = figure->goals.foot[side];
    if (driver && cabin->footPeg != Vec3{}) {
        const Vec3 peg = Mirrored(cabin->footPeg, side) + cabin->pedals[side];
        if (rider) {    // the ball of his foot rests on it
            const Quat turn = Euler(cabin->footPitch, 8 * Sign(side), 0);
            const Vec3 ball = peg + Right * (0.015f * Sign(side));
            foot = {out(ball + turn * Vec3{0, sole, -rider->FootBall(side)}), cabin->object.Rotation() * turn, 1, 1};
        } else
            foot = {out(peg + Vec3{0, sole - 0.02f, -0.07f}), cabin->object.Rotation() * Euler(12, 8 * Sign(side), 0),
                    1, 1};
        if (cabin->kneeHint != Vec3{}) figure->goals.knee[side] = {out(Mirrored(cabin->kneeHint, side)), 1};
        return;
    }
    const Vec3 rest{Sign(side) * cabin->footPlacement.x, 0, cabin->footPlacement.y};
    const Vec3 below = cabin->object.PointToLocal(seat->ToWorld().Point(rest));
    foot = {out({below.x, cabin->footHeight + sole, below.z}), cabin->object.Rotation(), 1, 1};
}

void VehicleOccupantPose::PlaceHand(Side side)
{
    const auto out = [this](Vec3 inSeat) { return seat->ToWorld().Point(inSeat); };
    Animation::Reach& hand = figure->goals.hand[side];
    if (driver) {
        const Place wrist = Wrist(side);
        hand = {wrist.position, wrist.rotation, 1, 1};
    } else {
        const Vec3 rest = Vec3{Sign(side) * 0.16f, -0.16f, 0.22f} + passengerHandOffset;
        hand = {out(rest), seat->Rotation(), 1, retainPassengerWristPose ? 0.f : 1.f};
    }
    const bool hinted = driver && cabin->elbowHint != Vec3{};
    figure->goals.elbow[side] =
        hinted ? Animation::Hint{cabin->object.ToWorld().Point(Mirrored(cabin->elbowHint, side)), 0.75f}
               : Animation::Hint{out({Sign(side) * 0.28f, 0.02f, 0.1f}), 0.4f};
}

/// Round the rim.
void VehicleOccupantPose::CloseHand(Side side)
{
    constexpr float Closed[] = {58, 78, 48}, Thumb = 36;    // degrees at the palm, in the middle and at the tip
    const Character::Fingers hand(*figure);
    for (int finger = 0; finger < 5; finger++)
        for (int joint = 0; joint < 3; joint++)
            hand.Bend(side, finger, joint, Turn(finger == 0 ? Thumb : Closed[joint], Right));
}

void VehicleOccupantPose::LookAhead()
{
    const auto* talker = driver ? nullptr : root->Below<Character::Talker>(true);
    const float time = float(Clock().Now());
    Animation::Gaze& look = figure->goals.look;
    if (rider) {    // his neck holds the head up already
        look = {.overall = 1, .body = 0, .head = 0, .eyes = 1, .clamp = 0.35f};
        look.point =
            cabin->object.Rotation() * Vec3{cabin->Vehicle()->SteeringAngle() * 0.03f, 0.5f, 9} + seat->Position();
        return;
    }
    look = {.overall = 0.25f, .body = 0, .head = 0.6f, .eyes = 0, .clamp = 0.7f};
    if (talker && talker->Speaking() && cabin->driverSeat) {    // to whoever drives
        look.overall = 0.42f;
        look.point = cabin->driverSeat->ToWorld().Point({0, 0.55f + 0.015f * std::sin(3 * time), 0.5f});
        return;
    }
    const float steers = cabin->Vehicle() ? cabin->Vehicle()->SteeringAngle() : 0;
    if (!driver && cabin->Vehicle() && cabin->Vehicle()->TwoWheeled()) {
        look = {.overall = 0.4f, .body = 0.15f, .head = 0.7f, .eyes = 0, .clamp = 0.65f};
        look.point = seat->ToWorld().Point({2 * std::sin(0.35f * time + lookPhase), 0.65f, 8});
        return;
    }
    const float aside = driver ? steers * 0.018f : 0.3f * std::sin(0.3f * time);
    look.point = seat->ToWorld().Point({aside, 0.55f, 5});
}

}
