#include "engine/maths/random.h"
#include "engine/navigation/agent.h"
#include "engine/physics/space.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"
#include "tools/walkable/bake.h"

using namespace Engine;
using namespace Engine::Navigation;

namespace {

/// A floor with a wall that one walks round, and a ramp up to a gallery 1 m higher.
class Yard : public TestWorld {
public:
    Yard()
    {
        Physics::Space::Of(*this);
        AddBox({{0, -0.1f, 0}, {}}, {20, 0.2f, 20});
        AddBox({{0, 1, 0}, {}}, {8, 2, 0.2f});
        AddBox({{8, 0.9f, 7}, {}}, {3, 0.2f, 4});
        const Vec3 foot{8, 0, 2}, way{0, 1, 3};
        AddBox({foot + way * 0.5f - Look(way) * Up * 0.1f, Look(way)}, {3, 0.2f, Length(way)});
        const TempFolder folder;
        const Restore there(Assets::folder, std::string(folder / ""));
        Files::Replace(folder / "yard.walkable", Bake(*scenes.All().front(), {{0, 2, 0}, {10, 3, 10}}).Text());
        map.Add(Load<Walkable>("yard"));
    }

    Agent& Send(Vec3 from, Vec3 to)
    {
        Object& object = Create("Walker");
        object.SetPosition(from);
        Agent& agent = object.Add<Agent>();
        Path path;
        map.FindPath(from, to, Household, path);
        agent.SetPath(path);
        return agent;
    }

    Map& map = Map::Of(*this);

private:
    void AddBox(const Place& place, Vec3 size)
    {
        Object& object = Create("Box");
        object.SetPlace(place);
        object.Add<Physics::Collider>().SetBox(size);
    }
};

}

TEST(Agent, WalksRoundAWallAndStopsAtItsGoal)
{
    Yard yard;
    Agent& agent = yard.Send({-2, 0, -2}, {-2, 0, 2});
    EXPECT_GT(agent.Remaining(), 5) << "round the end of the wall";
    float fastest = 0, nearest = 9;
    yard.Run(9, [&](double) {
        const Vec3 at = agent.object.Position();
        fastest = std::max(fastest, Length(agent.Velocity()));
        if (std::fabs(at.z) < 0.1f) nearest = std::min(nearest, std::fabs(at.x) - 4);
    });
    EXPECT_NEAR(fastest, agent.speed, 0.02f);
    EXPECT_GT(nearest, 0.2f) << "metres from the wall";
    EXPECT_LT(nearest, 1);
    EXPECT_LT(Distance(agent.object.Position(), {-2, 0, 2}), 0.1f);
    EXPECT_EQ(Length(agent.Velocity()), 0);
    EXPECT_TRUE(agent.HasPath());
}

TEST(Agent, StaysOnTheFloorOfARamp)
{
    Yard yard;
    Agent& agent = yard.Send({8, 0, -1}, {8, 1, 8});
    yard.Run(12, [&](double) {
        const Vec3 at = agent.object.Position();
        EXPECT_NEAR(at.y, Hold01((at.z - 2) / 3), 0.02f) << at.z;
    });
    EXPECT_NEAR(agent.object.Position().z, 8, 0.1f);
}

TEST(Agent, WaitsWithItsPathAndInAPause)
{
    Yard yard;
    Agent& agent = yard.Send({0, 0, -5}, {5, 0, -5});
    EXPECT_NEAR(agent.Remaining(), 5, 0.05f);
    yard.Run(2);
    const auto stands = [&](const char* why) {
        const Vec3 at = agent.object.Position();
        yard.Run(1);
        EXPECT_EQ(agent.object.Position(), at) << why;
    };
    agent.stopped = true;
    yard.Run(0.5);
    stands("stopped");
    agent.stopped = false;
    yard.clock.scale = 0;
    stands("no time passes");
    yard.clock.scale = 1;
    yard.Run(4);
    EXPECT_NEAR(agent.object.Position().x, 5, 0.1f);
}

TEST(Agent, OffTheMeshItStaysWhereItIs)
{
    Yard yard;
    Agent& agent = yard.Send({0, 0.6f, -5}, {5, 0, -5});
    EXPECT_FALSE(agent.OnMesh());
    EXPECT_FALSE(agent.HasPath());
    yard.Run(1);
    EXPECT_EQ(agent.object.Position(), (Vec3{0, 0.6f, -5}));
    EXPECT_TRUE(agent.Warp({0, 0.2f, -5}));
    EXPECT_NEAR(agent.object.Position().y, 0, 0.01f);
    EXPECT_TRUE(agent.OnMesh());
    EXPECT_FALSE(agent.Warp({0, 3, -5}));
}

TEST(Agent, NobodyWalksIntoAnotherOrThroughACar)
{
    Yard yard;
    const Map::Circle car[] = {{{0, 0, 3}, 1}, {{0, 0, 4.5f}, 1}, {{0, 0, 6}, 1}};
    yard.map.SetObstacle(1, car);
    std::vector<Agent*> all;
    Random chance(3);
    const auto anywhere = [&] { return Vec3{chance.Between(-7, 6), 0, chance.Between(-7, 8)}; };
    for (int i = 0; i < 20; i++) {
        Agent& agent = yard.Send({float(i % 5) * 2 - 5, 0, float(i / 5) * 1.5f - 7}, anywhere());
        agent.turnsObject = i % 2, agent.acceleration = 2.8f, agent.speed = 0.8f + 0.05f * float(i), agent.priority = 30 + i;
        all.push_back(&agent);
    }
    float nearest = 9, nearestToCar = 9, way = 0;
    int arrivals = 0;
    std::vector<double> late(all.size());
    yard.Run(600, [&](double now) {
        for (std::size_t i = 0; i < all.size(); i++) {
            const Vec3 here = all[i]->object.Position();
            way += Length(all[i]->Velocity()) * float(TestWorld::Frame);
            for (std::size_t k = 0; k < i; k++) nearest = std::min(nearest, Distance(here, all[k]->object.Position()));
            for (const auto& circle : car) nearestToCar = std::min(nearestToCar, Distance(here, circle.centre) - 1);
            if (all[i]->Remaining() > 0.7f && now < late[i]) continue;
            arrivals += now < late[i];
            late[i] = now + 40;
            Path path;
            if (yard.map.FindPath(here, anywhere(), Household, path)) all[i]->SetPath(path);
        }
    });
    EXPECT_GT(nearest, 0.4f);
    EXPECT_GT(nearestToCar, 0.15f);
    EXPECT_GT(arrivals, 750);    // chance, and each version of Recast, makes it 800 to 960
    EXPECT_GT(way, 7000);
}
