#include "game/vehicles/presentation_drivers.h"
#include "tests/vehicles/seat.h"

using namespace Engine;
using namespace KelboGame::Vehicles;
using Animation::Role;

TEST_P(EachCar, SeatsItsDriverWithBothHandsOnTheWheel)
{
    Seat seat(id);
    const Place before = seat.man.WorldPlace();
    ASSERT_TRUE(seat.pose.Enter(seat.cabin, true));
    EXPECT_FALSE(seat.pose.Enter(seat.cabin, true)) << "he sits already";
    for (const float steer : {0.f, 1.f, -1.f}) {
        seat.Go({steer, 0}, 2.5f);
        for (const bool left : {true, false}) EXPECT_LT(seat.Misses(left), 0.09f) << (left ? "left, steered " : "right, steered ") << steer;
        const Vec3 hips = seat.figure.Bone(Role::Hips)->Position(), place = seat.cabin.driverSeat->Position();
        EXPECT_LT(Distance(hips, place), 0.19f);
        const float floor = seat.car.object.PointToLocal(seat.figure.Bone(Role::LeftFoot)->Position()).y;
        EXPECT_GT(floor, 0.2f) << "his feet are inside";
    }
    seat.pose.Exit(before);
    seat.Run(0.1);
    EXPECT_LT(Distance(seat.man.Position(), before.position), 0.05f);
    EXPECT_TRUE(seat.motor.IsEnabled());
    EXPECT_EQ(seat.figure.motions, "motions/person");
}
INSTANTIATE_TEST_SUITE_P(Cars, EachCar, testing::ValuesIn(Cars), CarName);

TEST(VehicleOccupantPose, LetsGoWithTheHandThatHoldsThePhone)
{
    Seat seat("family-trekker");
    seat.pose.Enter(seat.cabin, true);
    seat.phone.SetMode(KelboGame::Character::PhoneMode::UsePhone);
    seat.Go({}, 1.5f);
    EXPECT_LT(seat.Misses(true), 0.09f);
    EXPECT_GT(seat.Misses(false), 0.15f);

    const Vec3 start{3, 0, 0};
    Destroy(seat.car.object);
    seat.Run(0.1);
    EXPECT_FALSE(seat.pose.Seated());
    EXPECT_LT(Distance(seat.man.Position(), start), 0.1f) << "the car is gone: he stands where he got in";
}

TEST(PresentationRoofDriver, LooksOverTheRoof)
{
    Seat seat("tavren-velano");
    seat.model.Add<PresentationRoofDriver>();
    seat.pose.Enter(seat.cabin, true);
    seat.Go({}, 0.3f);
    EXPECT_GT(seat.car.object.PointToLocal(seat.figure.Bone(Role::Head)->Position()).y, 1.8f);
}
