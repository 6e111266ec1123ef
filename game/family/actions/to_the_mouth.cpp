#include "game/family/actions/to_the_mouth.h"

#include "game/family/actions/family_arm_ik.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

/// He stirs a little over the plate, then the spoon goes up.
Spoon Spoon::At(const FamilyArmIK& body, Vec3 food, float t)
{
    const Vec3 ahead = body.Forward(), side = body.RightDir();
    const float raised = Bite::Raised(std::fmod(t, Bite::Seconds) / Bite::Seconds);
    const Vec3 scoops = Normal(ahead * 0.75f - Up * 0.55f - side * 0.3f);
    const Vec3 feeds = Normal(ahead * -0.7f - side * 0.5f + Up * 0.4f);
    food += ahead * (0.03f * std::sin(2.3f * t)) + side * (0.03f * std::cos(1.7f * t));
    return {Lerp(food, body.MouthPoint() + ahead * 0.012f, raised), Normal(Slerp(scoops, feeds, raised))};
}

Quat Spoon::Rotation() const { return Look(OnPlane(Up, way), way); }

Quat TiltedCup(const FamilyArmIK& body, float tilt) { return Turn(-tilt, body.RightDir()) * body.Upright(); }

Vec3 CupAtLips(const FamilyArmIK& body, Quat cup, float radius, float above)
{
    const Vec3 axis = cup * Up, ahead = body.Forward();
    return body.MouthPoint() + ahead * 0.012f - axis * above + Normal(OnPlane(ahead, axis)) * radius;
}

Vec3 LoweredCup(const FamilyArmIK& body)
{
    return body.ChestPoint() + body.Forward() * 0.3f + body.RightDir() * 0.1f - Up * 0.24f;
}

}
