#include "film_set.h"
#include "game/character/third_person_motor.h"

using KelboGame::Devices::DroneFlight;
using Phase = DroneFlight::Phase;
using Engine::Vec3;

namespace {

class Pilot : public FilmSet {
public:
    Pilot() { OpenPhone(); }
    void OpenPhone()
    {
        if (!life.PhoneOpen()) life.TogglePhone();
        life.State().OpenApp("Drone", true);
        Run(0.3);
    }
    /// Up there, with nothing to say for the first seconds.
    void Fly(Vec3 to)
    {
        ASSERT_TRUE(drone.Launch());
        Run(2.3);
        ASSERT_EQ(drone.State(), Phase::Flying);
        Find("Phone drone")->SetPosition(to);
    }
    Vec3 At() const { return Find("Phone drone")->Position(); }
};

}

TEST(Drone, StartsOnlyUnderTheSky)
{
    struct { const char* name; void (*build)(Pilot&); const char* refusal; } cases[] = {
        {"in the yard", [](Pilot&) {}, ""},
        {"under a roof", [](Pilot& p) { p.Box({0, 3, 0}, {4, 0.2f, 4}); }, "Go outside to fly the drone."},
        {"with the phone on its stand", [](Pilot& p) { p.OpenCamera(), p.tripod.TryPlace(), p.Run(1.3), p.OpenPhone(); },
         "Take the phone off the tripod first."}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Pilot pilot;
        c.build(pilot);
        pilot.Run(4.1);    // what was said before is forgotten
        EXPECT_EQ(pilot.drone.Launch(), !*c.refusal);
        EXPECT_EQ(pilot.life.Toast(), c.refusal);
        pilot.Run(2.2);
        EXPECT_NE(pilot.drone.State(), Phase::Flying);
        pilot.Run(0.1);
        EXPECT_EQ(pilot.drone.State(), *c.refusal ? Phase::Stowed : Phase::Flying);
    }
}

TEST(Drone, StaysInReachAndOffTheGround)
{
    Pilot pilot;
    pilot.Box({0, -0.5f, 100}, {60, 1, 180});
    pilot.Fly({0, 10, 110});
    pilot.drone.Move = {0, 1};
    pilot.Run(4);
    EXPECT_NEAR(pilot.drone.Distance(), 120, 0.001f);
    EXPECT_TRUE(pilot.drone.OutOfRange());
    pilot.drone.Move = {}, pilot.drone.Lift = {0, -1};
    pilot.Run(4);
    EXPECT_NEAR(pilot.drone.Height(), 0.9f, 0.02f);
    pilot.drone.Lift = {0, 1};
    pilot.Run(12);
    EXPECT_NEAR(pilot.drone.Height(), 45, 0.001f);
}

TEST(Drone, LeavesAWallThatItTouches)
{
    Pilot pilot;
    pilot.Box({0, 5, 10}, {20, 10, 0.4f});
    pilot.Fly({0, 5, 8});
    pilot.drone.Move = {0, 1};
    pilot.Run(3);
    EXPECT_LT(pilot.At().z, 9.8f - 0.31f);
    EXPECT_GT(pilot.At().z, 9.2f);
    Engine::Object& body = *pilot.Find("Phone drone");
    body.SetPosition({0, 5, 9.7f});    // it landed in it
    pilot.drone.Move = {0, -1};
    pilot.Run(1);
    EXPECT_LT(pilot.At().z, 7);
}

TEST(Drone, RisesAndComesHomeThroughNoHouse)
{
    for (const float wall : {1.f, 0.8f}) {    // metres before him; the latter leaves no room for it
        SCOPED_TRACE(wall);
        Pilot pilot;
        pilot.Box({0, 5, wall + 5}, {20, 10, 10});
        bool through = false;
        const auto fly = [&](double seconds) {
            pilot.Run(seconds, [&](double) {
                const auto* body = pilot.Find("Phone drone");
                const Vec3 at = body ? body->Position() : Vec3();
                through |= at.z > wall && at.z < wall + 10 && at.y < 10;
            });
        };
        ASSERT_TRUE(pilot.drone.Launch());
        fly(2.3);
        ASSERT_EQ(pilot.drone.State(), Phase::Flying);
        EXPECT_GT(pilot.At().y, 2.5f);
        pilot.Find("Phone drone")->SetPosition({0, 4, 20});
        pilot.drone.Recall();
        fly(6);
        EXPECT_EQ(pilot.drone.State(), Phase::Stowed);
        EXPECT_FALSE(through);
    }
}

TEST(Drone, KeepsItsOwnTime)
{
    Pilot pilot;
    pilot.Fly({0, 10, 0});
    pilot.drone.Move = {0, 1};
    pilot.Run(3);
    const float before = pilot.At().z;
    pilot.Step(0.1);
    EXPECT_NEAR(pilot.At().z - before, 9 * 0.05f, 0.005f);
    pilot.clock.scale = 0;
    const Vec3 still = pilot.At();
    pilot.Run(0.5);
    EXPECT_EQ(pilot.At(), still);
}

TEST(Drone, GivesTheCameraBackAsItWas)
{
    Pilot pilot;
    pilot.Fly({3, 12, 40});
    EXPECT_EQ(pilot.camera.Preview()->Width(), 640);
    EXPECT_FALSE(pilot.life.Library().data.cameraLandscape);
    pilot.drone.Recall();
    pilot.Run(6);
    EXPECT_EQ(pilot.drone.State(), Phase::Stowed);
    EXPECT_EQ(pilot.life.Toast(), "Drone landed.");
    EXPECT_EQ(pilot.camera.Preview()->Height(), 480);
    EXPECT_FALSE(pilot.camera.Landscape() || pilot.life.Library().data.cameraLandscape || pilot.Find("Phone drone"));
}
