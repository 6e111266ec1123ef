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
        for (int patience = 200 + int(Length(left) * 15); Length(left = OnPlane(left, Up)) > 0.2f; left = corner - walker.object.Position()) {
            if (!--patience) return "held at " + here() + " on the way to " + Write(corner);
            walker.Move((Normal(left) * 6 - Up * 4) * House::Frame);
            if (walker.object.Position().y < -0.2f) return "fell at " + here();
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
