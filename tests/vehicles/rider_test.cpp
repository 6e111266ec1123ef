#include "game/character/orbit_camera.h"
#include "tests/vehicles/seat.h"

using namespace Engine;
using Animation::Role;

namespace {

class EachMotorcycle : public testing::TestWithParam<std::string> {};

}

TEST_P(EachMotorcycle, HasItsRiderWithHandsOnTheBarsAndFeetOnThePegs)
{
    Seat seat(GetParam());
    ASSERT_TRUE(seat.pose.Enter(seat.cabin, true));
    for (const float steer : {0.f, 1.f, -1.f}) {
        SCOPED_TRACE(steer);
        seat.Go({steer, 0}, 2.5f);
        const auto at = [&](Role role) { return seat.figure.Bone(role); };
        const auto own = [&](Vec3 point) { return seat.cabin.object.PointToLocal(point); };
        for (const Animation::Side side : {Animation::LeftSide, Animation::RightSide}) {
            EXPECT_LT(seat.Misses(side == Animation::LeftSide), 0.06f);
            EXPECT_GT((at(Role::LeftHand + side)->Rotation() * Up).y, 0.8f) << "palms from above";
            const Vec3 ball = own(at(Role::LeftToes + side)->Position()), peg = seat.cabin.footPeg;
            EXPECT_NEAR(std::fabs(ball.x), peg.x, 0.03f);
            EXPECT_NEAR(ball.z, peg.z, 0.03f);
            EXPECT_NEAR(ball.y, peg.y + 0.03f, 0.04f);
            const Vec3 knee = own(at(Role::LeftLowerLeg + side)->Position());
            EXPECT_GT(std::fabs(knee.x), 0.14f) << "beside the tank";
        }
        const Vec3 hips = own(at(Role::Hips)->Position());
        EXPECT_NEAR(hips.y, own(seat.cabin.driverSeat->Position()).y, 0.08f);
        const bool roadster = std::string(GetParam()) == "baraati", turned = steer != 0;
        if (roadster) Within("degrees that he leans ahead", seat.pose.TorsoLean(), turned ? 21 : 7, turned ? 26 : 17);
        EXPECT_GT((at(Role::Head)->Rotation() * Forward).y, -0.35f) << "he looks ahead";
    }
}
INSTANTIATE_TEST_SUITE_P(Motorcycles, EachMotorcycle, testing::ValuesIn(Motorcycles), CarName);

class EachSaddle : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Motorcycles, EachSaddle, testing::ValuesIn(Motorcycles), CarName);
INSTANTIATE_TEST_SUITE_P(Quad, EachSaddle, testing::Values("tavren-atv"), CarName);

TEST_P(EachSaddle, ShowsItsRiderTheBars)
{
    Seat seat(GetParam());
    ASSERT_TRUE(seat.pose.Enter(seat.cabin, true));
    seat.Run(1);
    auto& camera = seat.Add<KelboGame::Character::OrbitCamera>();
    camera.target = seat.car.object;
    camera.input = seat.man.Get<KelboGame::Character::PlayerControls>();
    seat.Run(0.1);
    camera.CycleVehicleView(), camera.CycleVehicleView();
    seat.Run(0.1);
    ASSERT_TRUE(camera.InCabin());
    for (const bool left : {true, false}) {
        const Vec3 grip = camera.object.PointToLocal(seat.cabin.WheelGrip(left));
        const float below = std::atan2(-grip.y, grip.z) * DegreesPerRadian;
        Within("degrees below the middle of the picture, whose edge is at 41", below, 5, 40);
    }
}
