#include "game/challenges/poses/sports_kick_pose.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsKickPose)

namespace {

constexpr Vec3 Expected{0, 0.14f, 1.1f};           // where the clip's foot looks for the ball, from him
constexpr float Leads = 0.15f;                     // seconds before and after: the foot leaves its clip for the ball
constexpr float Watches = 0.45f, Lifts = 0.25f;    // how much he looks at the ball; seconds until he looks after it

}

void SportsKickPose::Pose(int layer)
{
    if (layer != 0 || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    goals.look = {.point = ball, .overall = Watches * Hold01((Contact + Lifts - timer) / Lifts)};
    const float meets = timer < 0 ? 0 : Smooth(1 - std::fabs(timer - Contact) / Leads);
    if (meets <= 0) return;
    Reach& foot = goals.foot[RightSide];
    foot.position += object.ToWorld().Vector(object.PointToLocal(ball) - Expected) * meets;
    foot.positionWeight = 1;
}

}
