#include "game/family/actions/to_the_mouth.h"

#include "game/family/actions/family_arm_ik.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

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
