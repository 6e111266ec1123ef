#include "engine/navigation/navigation.h"
#include "tests/test_house.h"

using namespace Engine;
using namespace Engine::Navigation;

namespace {

constexpr const char* Cells[] = {"Neighbourhood", "Front", "West", "Centre", "Market", "North", "South", "East"};

struct Spot {
    std::string title;
    std::vector<float> position;    // x and z
    FIELDS(Spot, title, position)
};
struct Town {
    std::vector<Spot> locations;
    FIELDS(Town, locations)
};
struct Plan {
    Town town;
    FIELDS(Plan, town)
};

/// Where he is held, or nothing when he arrives.
std::string Walk(Physics::Walker& walker, const Path& path)
{
    const auto here = [&] { return Write(walker.object.Position()); };
    for (const Vec3 corner : path.corners) {
        Vec3 left = corner - walker.object.Position();
        const float lowest = std::min(corner.y, walker.object.Position().y) - 0.2f;
        for (int patience = 200 + int(Length(left) * 15); Length(left = OnPlane(left, Up)) > 0.2f; left = corner - walker.object.Position()) {
            if (!--patience) return "held at " + here() + " on the way to " + Write(corner);
            walker.Move((Normal(left) * 6 - Up * 4) * House::Frame);
            if (walker.object.Position().y < lowest) return "fell at " + here();
        }
    }
    return "";
}

}

TEST(Town, TheMuddyFieldCarriesWhoCrossesIt)
{
    House house;
    Physics::Walker& walker = house.AddWalker({4, 0.06f, -46});
    Path straight;
    straight.corners = {{0, 0, -80}, {10, 0, -104}, {24.4f, 0, -100}};
    EXPECT_EQ(Walk(walker, straight), "");
}

TEST(Town, OnePersonWalksFromTheGateToEveryPlaceOnTheMap)
{
    House house;
    for (const char* cell : Cells) {
        const SceneTask opening = house.scenes.OpenBeside(std::string("scenes/Town/") + cell);
        while (!opening.Done()) house.Step(0);
        ASSERT_EQ(opening.Error(), "");
    }
    Plan plan;
    Read(Files::Read(CONTENT "/make/world/world.json").value(), plan);
    ASSERT_GT(plan.town.locations.size(), 15u);

    Physics::Walker& walker = house.AddWalker({2, 0.06f, -17.4f});
    for (const Spot& spot : plan.town.locations) {
        if (spot.title == "Kelbo House" || spot.title == "Wexmoor House") continue;    // behind their own gates
        SCOPED_TRACE(spot.title);
        const auto there = Map::Of(house).Nearest({spot.position[0], 0.05f, spot.position[1]}, 3, Pedestrians);
        ASSERT_TRUE(there);
        Path path;
        Map::Of(house).FindPath(walker.object.Position(), *there, Pedestrians, path);
        ASSERT_TRUE(path.Complete());
        ASSERT_EQ(Walk(walker, path), "");
    }
}

TEST(Town, FromUpstairsThereIsAWayToWhereverHeParks)
{
    House house;
    const SceneTask opening = house.scenes.OpenBeside("scenes/Town/Front");
    while (!opening.Done()) house.Step(0);
    ASSERT_EQ(opening.Error(), "");
    const struct {
        const char* where;
        Vec3 from, to;
        float most;    // metres
    } cases[] = {{"across the lane", {7.1f, 4, 4.2f}, {5, 0, -22}, 75}, {"on the lawn", {7.1f, 4, 4.2f}, {6, 0.05f, -36}, 90},
                 {"in the court", {7.1f, 4, 4.2f}, {-14, 0.05f, -6}, 85}, {"behind the drive", {11.85f, 0.05f, -13.5f}, {11.85f, 0.05f, -16}, 3},
                 {"up the ramp from the cellar", {7.2f, -2.8f, 5.4f}, {17, 0, -20}, 40}, {"before the ramp, from the yard", {5, 0.05f, -9}, {15, 0, -20}, 18}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.where);
        Path path;
        ASSERT_TRUE(Map::Of(house).FindPath(c.from, c.to, Anywhere, path) && path.Complete());
        EXPECT_LT(path.Length(), c.most);
        EXPECT_EQ(Walk(house.AddWalker(c.from + Up * 0.03f), path), "");
    }
}
