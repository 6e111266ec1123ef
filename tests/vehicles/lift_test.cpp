#include "game/vehicles/vehicle_lift.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using KelboGame::Vehicles::VehicleLift;

namespace {

struct Flying : Driven {
    Flying() : Driven("tavren-k580") { Go({}, 0.6f); }
    VehicleLift& lift = *car.object.Get<VehicleLift>();

    struct Jump {
        float height = 0, after = 0;    // metres, seconds
    };
    Jump Fly(float seconds, Vec2 input = {})
    {
        Jump highest;
        const float from = At().y;
        EXPECT_TRUE(lift.TryLift());
        for (float t = 0; t < seconds; t += Step) {
            Go(input);
            if (At().y - from > highest.height) highest = {At().y - from, t};
        }
        return highest;
    }
    void Roof(float above)    // the hull
    {
        const auto& hull = *car.object.Get<Physics::Collider>();
        Solid({0, hull.Bounds().centre.y + hull.Bounds().half.y + above + 0.5f, 0}, {12, 1, 12});
    }
};

}

TEST(Lift, JumpsAsHighAsItsSpeedSays)
{
    Flying still;
    const auto hop = still.Fly(3.6f);
    EXPECT_NEAR(hop.height, 2.1f, 0.12f);
    EXPECT_NEAR(hop.after, 1.1f, 0.5f);
    EXPECT_LT(still.Lean(), 3);
    EXPECT_TRUE(still.lift.Charge() < 0.5f && !still.lift.TryLift()) << "it recharges";

    Flying fast;
    fast.At(70);
    const auto jump = fast.Fly(2.5f);
    EXPECT_NEAR(jump.height, 3.86f, 0.25f);
    EXPECT_NEAR(jump.after, 1.2f, 0.4f);
}

TEST(Lift, StaysBelowRoofs)
{
    Flying low;
    low.Roof(1.5f);
    EXPECT_NEAR(low.Fly(2.5f).height, 1.2f, 0.1f);
    Flying none;
    none.Roof(0.6f);
    EXPECT_FALSE(none.lift.TryLift());
}

TEST(Lift, HoldsWhoeverWantsToGetOutInTheAir)
{
    Flying car;
    EXPECT_FALSE(car.car.NeedsGroundForExit());
    car.Fly(1);
    EXPECT_TRUE(car.car.InPoweredFlight());
    EXPECT_TRUE(car.car.NeedsGroundForExit());
    car.Go({}, 4.f);
    EXPECT_FALSE(car.car.NeedsGroundForExit());
}

TEST(SpotTurn, TurnsWhereItStandsWhileThereIsRoom)
{
    Driven car("tavren-k580");
    car.Go({}, 0.6f);
    const Vec3 start = car.At();
    car.thumbs.TouchVehicleSpotTurn = true;
    car.Go({}, 3.f);
    EXPECT_TRUE(car.car.SpotTurning());
    EXPECT_NEAR(car.Yaw(), -160, 8) << "to the left, at 60 degrees a second";
    EXPECT_LT(Distance(start, car.At()), 0.1f);
    car.Go({0, 1});
    EXPECT_FALSE(car.car.SpotTurning());
    EXPECT_STREQ(car.car.SpotTurnHint(), "Stop and release the pedals to Spot Turn");

    Driven beside("tavren-k580");
    beside.Go({}, 0.6f);
    beside.Solid({1.8f, 1, 0}, {0.5f, 2, 8}, {}, "Wall");
    beside.thumbs.TouchVehicleSpotTurn = true;
    beside.Go({}, 0.2f);
    EXPECT_FALSE(beside.car.SpotTurning());
    EXPECT_STREQ(beside.car.SpotTurnHint(), "Move into an open space to Spot Turn");
}
