#include "game/town/services/garage_technician_pose.h"

#include "engine/data/enum_names.h"
#include "engine/data/scene_file.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace Animation;

COMPONENT(GarageTechnicianPose)

namespace {

constexpr float Bows = 12, LongestLean = 0.35f;    // degrees; metres
constexpr float Lowered[] = {0.1f, 0.32f};         // metres, by his work
constexpr Vec3 Stance[] = {{-0.16f, 0, 0.06f}, {0.16f, 0, -0.06f}};

// The hammer: its handle goes up, its face looks ahead.
constexpr float HandleRadius = 0.014f, HandleLength = 0.13f;
constexpr Vec3 Grip{0, 0.075f, 0}, Face{0, 0.27f, 0.05f};
constexpr float Blows = 11, Swing = 15;         // radians a second; degrees to each side
constexpr float Circles = 8, Circle = 0.05f;    // radians a second; metres
constexpr float ClothThickness = 0.02f;

}

void GarageTechnicianPose::Created()
{
    animator = object.Get<Figure>();
    sound = object.Get<Audio::Sound>();
}

void GarageTechnicianPose::Configure(const Place& on)
{
    metal = on;
    started = Clock().Unscaled();
    configured = false;
    blows = 0;
    animator->Restart();
    animator->Evaluate(0);
    for (const Side side : {LeftSide, RightSide})
        feet[side] = {object.ToWorld().Point(Stance[side] + Up * std::max(animator->AnkleHeight(side), 0.02f)),
                      object.Rotation()};
    configured = true;
}

void GarageTechnicianPose::Pose(int layer)
{
    if (layer != 0 || !configured || !animator || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    goals.body.position -= Up * Lowered[int(work)];
    goals.body.rotation = Turn(Bows, object.Rotation() * Right) * goals.body.rotation;
    for (const Side side : {LeftSide, RightSide}) goals.foot[side] = {feet[side].position, feet[side].rotation, 1, 1};
    goals.look = {metal.position, 0.8f, 0.25f, 0.9f, 0, 0.5f};

    const Surface rests{OnMetal({-0.17f, 0.03f, 0}, {0.35f, 0.9f, 0})};
    goals.hand[LeftSide] = rests.Wrist(*animator, LeftSide, 1);
    const float time = float(Clock().Unscaled() - started);
    work == Work::Hammering ? Hammer(time) : Polish(time);
    LeanToReach(*animator, LongestLean);
}

Place GarageTechnicianPose::OnMetal(Vec3 own, Vec3 fingers) const
{
    return {metal.position + metal.rotation * own, metal.rotation * Look(fingers, -Forward)};
}

/// The hand swings it from the wrist, and with each blow its face meets the metal.
void GarageTechnicianPose::Hammer(float time)
{
    const Vec3 up = Normal(Vec3{-0.7f, 0.62f, 0.36f});
    const Quat strikes = metal.rotation * Look(OnPlane(Forward, up), up);
    const Vec3 held = metal.position + metal.rotation * Vec3{0.05f, 0, 0} - strikes * (Face - Grip);
    const Quat turn = metal.rotation * Turn(Swing * (1 + std::sin(Blows * time)), Cross(up, -Forward)) *
                      Inverse(metal.rotation) * strikes;
    if (tool) tool->SetPlace({held - turn * Grip, turn});
    handle = {HandleRadius, HandleLength, {held, turn}, object.Rotation() * -Right};
    animator->goals.hand[RightSide] = handle.Wrist(*animator, RightSide, 1);

    constexpr float Round = 2 * 3.14159265f;
    const int struck = int(std::floor(Blows * time / Round + 0.25f));    // it is at the metal three quarters round
    if (struck > std::exchange(blows, struck) && sound) sound->Play();
}

/// In circles, the cloth under his palm.
void GarageTechnicianPose::Polish(float time)
{
    const float angle = Circles * time;
    const Vec3 at{0.13f + Circle * std::cos(angle), 0.03f + Circle * std::sin(angle), 0};
    if (tool) tool->SetPlace(OnMetal(at, {-0.3f, 0.95f, 0}));
    const Surface cloth{OnMetal(at - Forward * ClothThickness, {-0.3f, 0.95f, 0})};
    animator->goals.hand[RightSide] = cloth.Wrist(*animator, RightSide, 1);
}

void GarageTechnicianPose::LateFrame()
{
    if (configured && work == Work::Hammering && animator && animator->IsPerson())
        handle.Close(*animator, RightSide, 1);
}

}
