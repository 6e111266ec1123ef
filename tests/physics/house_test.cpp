#include "tests/test_house.h"

using namespace Engine;
using namespace Engine::Physics;

/// Downhill, uphill, along the seams of its boxes and past the edges of the floors.
TEST(House, NobodySticksWhoHugsAWallOfTheStairs)
{
    House house;
    const float levels[] = {-2.8f, 0.5f, 4, 7.5f}, speeds[] = {0.6f, 1.5f, 4.2f};
    int tries = 0;
    for (int storey = 0; storey < 3; storey++)
        for (const bool east : {true, false})    // this flight rises ahead, the other one back again
            for (const bool up : {true, false})
                for (float angle = -75; angle <= 75; angle += 5) {
                    const float speed = speeds[tries++ % 3], radius = tries % 2 ? 0.25f : 0.28f;
                    const float landing = levels[storey] + 1.65f, top = east ? landing : levels[storey + 1];
                    const float ahead = east == up ? 1.f : -1.f, goal = ahead > 0 ? 12.9f : 9.8f;
                    Walker& walker = house.AddWalker({east ? 10.42f : 9.1f, top - 0.1f, ahead > 0 ? 10.4f : 12.3f}, radius);
                    walker.Move({0, -1.7f, 0});
                    const Vec3 way = Turn(angle, Up) * Vec3{0, 0, ahead};
                    float seconds = 7 / (speed * std::fabs(way.z)) + 1;
                    for (; seconds > 0 && (goal - walker.object.Position().z) * ahead > 0; seconds -= House::Frame)
                        walker.Move((way * speed - Up * 2) * House::Frame);
                    EXPECT_GT(seconds, 0) << "storey " << storey << ", east " << east << ", up " << up << ", " << angle
                                          << " degrees, " << speed << " m/s";
                    Destroy(walker.object);
                }
}

TEST(House, NobodyWalksThroughTheFamilysCars)
{
    House house;
    for (const char* car : {"family-trekker", "family-ridgeback"}) {
        const Object* parked = house.Find(car);
        ASSERT_TRUE(parked) << car;
        const Vec3 middle = parked->Position(), across = parked->Rotation() * Right;
        for (const float side : {-1.f, 1.f}) {
            Walker& walker = house.AddWalker(middle + across * side * 1.4f + Up * 0.1f);
            for (int frame = 0; frame < 120; frame++) walker.Move((across * -side * 1.5f - Up * 2) * House::Frame);
            EXPECT_GT(Dot(walker.object.Position() - middle, across) * side, 0.9f) << car;
            Destroy(walker.object);
        }
    }
}
