#include "game/challenges/poses/sports_kick_pose.h"
#include "game/challenges/poses/sports_racket_pose.h"
#include "game/challenges/poses/sports_throw_pose.h"
#include "tests/challenges/tavren.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Animation;
using namespace KelboGame::Challenges;

namespace {

struct Pitch : TestWorld {
    Figure& figure = Tavren(*this);

    Vec3 Joint(Role role) const { return figure.Bone(role)->Position(); }
};

}

TEST(SportsPoses, TheFootMeetsTheBallWhereverItLies)
{
    for (const Vec3 ball : {Vec3{0, 0.14f, 1.1f}, Vec3{0.1f, 0.16f, 1.16f}}) {
        Pitch pitch;
        auto& kick = pitch.figure.object.Add<SportsKickPose>();
        kick.ball = ball;
        pitch.Run(0.5);
        const Vec3 stood = pitch.Joint(Role::RightFoot);
        const auto away = [&] { return Distance(pitch.Joint(Role::RightFoot), ball); };
        kick.Kick();
        pitch.Run(SportsKickPose::Contact - 0.08);
        EXPECT_GT(away(), 0.4f);
        pitch.Run(0.08);
        EXPECT_LT(away(), 0.17f);
        EXPECT_GT(pitch.Joint(Role::LeftFoot).z, 0.8f);    // beside it
        pitch.Run(2.5);
        EXPECT_LT(Distance(pitch.Joint(Role::RightFoot), stood), 0.03f);
        Destroy(&kick);
        pitch.Run(0.1);
        EXPECT_EQ(pitch.figure.motions, "motions/person");
    }
}

TEST(SportsPoses, TheBallLiesBetweenThePalmsUntilItFlies)
{
    Pitch pitch;
    auto& hands = pitch.figure.object.Add<SportsThrowPose>();
    pitch.Run(0.5);
    const auto apart = [&] {
        float most = 0;
        for (const Role role : {Role::LeftHand, Role::RightHand}) {
            const Object& hand = *pitch.figure.Bone(role);
            const Vec3 palm = hand.ToWorld().Point({0, -0.02f, 0.08f});
            most = std::max(most, std::fabs(Distance(palm, hands.HoldPosition()) - 0.12f));
        }
        return most;
    };
    EXPECT_LT(apart(), 0.01f);
    hands.Throw();
    for (int i = 0; i < 26; i++) {
        pitch.Run(TestWorld::Frame);
        EXPECT_LT(apart(), 0.03f) << i;
        EXPECT_FALSE(hands.Released());
    }
    pitch.Run(0.05);
    EXPECT_TRUE(hands.Released());
    EXPECT_EQ(hands.HoldPosition(), hands.ReleasePosition());
    hands.ResetPose();
    pitch.Run(0.5);
    EXPECT_LT(apart(), 0.01f);
}

TEST(SportsPoses, AFootStandsOrSteps)
{
    Pitch pitch;
    Object& man = pitch.figure.object;
    man.Add<SportsRacketPose>();
    pitch.Run(0.5);
    const float low = pitch.Joint(Role::LeftFoot).y + 0.001f;
    Vec3 before[2];
    float slid = 0;
    int steps = 0;
    bool up[2] = {};
    pitch.Run(4, [&](double t) {
        const float speed = t < 0.8 ? 3.1f : t < 1.6 ? -3.1f : t < 3 ? 0.8f : 0;    // metres a second to his right
        for (const Side side : {LeftSide, RightSide}) {
            const Vec3 foot = pitch.Joint(Role::LeftFoot + side);
            const bool stands = t > 0 && foot.y < low && before[side].y < low;
            slid = std::max(slid, stands ? Distance(foot, before[side]) : 0);
            steps += !std::exchange(up[side], foot.y > low) && up[side];
            before[side] = foot;
        }
        man.SetPosition(man.Position() + Right * (speed * float(TestWorld::Frame)));
    });
    EXPECT_LT(slid, 0.002f);
    EXPECT_GT(steps, 10);
    EXPECT_LT(steps, 40);
    EXPECT_FALSE(up[0] || up[1]) << "he has come to rest";
}
