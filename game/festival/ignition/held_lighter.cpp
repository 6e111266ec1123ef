#include "game/festival/ignition/held_lighter.h"

#include "engine/data/scene_file.h"
#include "game/family/actions/hand.h"
#include "game/town/services/handle.h"

namespace KelboGame::Festival {

using namespace Engine;
using namespace Animation;

COMPONENT(HeldLighter)

namespace {

constexpr float Radius = 0.0125f, Length = 0.09f;    // metres, of the grip
constexpr float Leans = 34;                          // degrees that the grip's top is ahead of its foot
constexpr Vec3 Nozzle{0, 0.0535f, 0.211f}, Button{0, 0.052f, 0.0205f};
constexpr float ThumbTip = 0.024f, ThumbShare = 0.5f;    // metres from its last joint; of the way to the button, a turn
constexpr int ThumbTurns = 6;
constexpr float FlameLength = 0.03f, LongestFlame = 0.055f;    // metres
constexpr float Brightness = 0.9f;

/// y along the grip, towards the index finger.
Place GripOf(const Place& lighter) { return {lighter.position, lighter.rotation * Turn(Leans, Right)}; }

Town::Handle HandleOf(const Place& lighter) { return {Radius, Length, GripOf(lighter), lighter.rotation * -Right}; }

}

void HeldLighter::Take(Figure& figure)
{
    holder = figure;
    object.SetParent(figure.Bone(Role::RightHand), false);
    object.SetLocalPlace(InHand());
    object.SetActive(true);
    GoOut();
}

void HeldLighter::PutAway()
{
    GoOut();
    object.SetActive(false);
}

Place HeldLighter::InHand() const
{
    const Family::Actions::Hand hand(*holder, RightSide);
    const Quat frame = Turn(90, Forward);    // of a hand, seen from its bone: y from the little finger to the index
    return {frame * hand.Grasps().GripIn({Radius, Length / 2, Length}), frame * Turn(-Leans, Right)};
}

Place HeldLighter::Touching(Vec3 point, Vec3 way, Vec3 up) const
{
    const Quat rotation = Look(way, up);
    return {point - rotation * (Nozzle + Forward * FlameLength), rotation};
}

Reach HeldLighter::Wrist(const Place& lighter, float weight) const
{
    const Place inHand = InHand();
    const Quat rotation = lighter.rotation * Inverse(inHand.rotation);
    return {lighter.position - rotation * inHand.position, rotation, weight, weight};
}

void HeldLighter::Close(float weight) const
{
    HandleOf(object.WorldPlace()).Close(*holder, RightSide, weight);
    const Family::Actions::Hand hand(*holder, RightSide);
    const Vec3 button = object.ToWorld().Point(Button);
    for (int i = 0; i < ThumbTurns * 3; i++) {    // the tip first, then what carries it
        Object &bone = hand.Joint(0, 2 - i % 3), &last = hand.Joint(0, 2);
        const Vec3 tip = last.ToWorld().Point(Forward * ThumbTip);
        hand.AimBone(bone, tip - bone.Position(), button - bone.Position(), ThumbShare * weight);
    }
}

void HeldLighter::Burn(Vec3 towards)
{
    const Vec3 nozzle = object.ToWorld().Point(Nozzle), way = towards - nozzle;
    const bool reaches = Engine::Length(way) > 0.001f && Engine::Length(way) < LongestFlame;
    const float time = float(Clock().Unscaled()), flicker = 0.6f * std::sin(37 * time) + 0.4f * std::sin(61 * time);
    flame->points = {nozzle, nozzle + (reaches ? way : object.Rotation() * Forward * FlameLength)};
    flame->startWidth = flame->endWidth = Distance(flame->points[0], flame->points[1]) * (1 + 0.12f * flicker);
    shine->object.SetPosition(flame->points.back());
    shine->intensity = Brightness * (1 + 0.15f * flicker);
    if (!flame->object.IsActive() && click) click->Play();
    flame->object.SetActive(true);
}

void HeldLighter::GoOut() { flame->object.SetActive(false); }

}
