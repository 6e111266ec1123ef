#include "engine/navigation/navigation.h"
#include "tests/test_house.h"

using namespace Engine;
using namespace Engine::Navigation;

namespace {

/// Where one stands to use the household's places whose names begin like this.
std::vector<std::pair<std::string, Vec3>> Approaches(House& house, std::string_view begin, bool seated)
{
    std::vector<std::pair<std::string, Vec3>> found;
    for (const auto& scene : house.scenes.All())
        for (const auto& root : scene->Roots())
            if (root->name.starts_with(begin) && root->Child("Approach") && (!seated || root->Child("Seat")))
                found.emplace_back(root->name, root->Child("Approach")->Position());
    return found;
}

}

TEST(House, EveryPlaceStandsOnItsMesh)
{
    House house;
    const auto places = Approaches(house, "Point ", false);
    ASSERT_GT(places.size(), 40u);
    for (const auto& [name, place] : places) {
        const auto floor = Map::Of(house).Nearest(place, 0.55f, Ways);
        ASSERT_TRUE(floor) << name;
        EXPECT_LT(std::fabs(floor->y - place.y), 0.05f) << name;
    }
}

TEST(House, ItsMeshLeadsNobodyIntoFurniture)
{
    House house;
    const auto& space = Physics::Space::Of(house);
    int floor = 0;
    std::string blocked;
    for (const float y : {-2.8f, 0.05f, 0.5f, 4.f, 7.5f})
        for (float x = -3; x < 19; x += 0.2f)
            for (float z = -14; z < 26; z += 0.2f) {
                const auto at = Map::Of(house).Nearest({x, y, z}, 0.1f, Household);
                if (!at) continue;
                floor++;
                if (!space.Free(Physics::Volume::Capsule(*at + Up * 0.55f, *at + Up * 1.5f, 0.2f), {Physics::WorldLayers}))
                    blocked += "\n" + Write(*at);
            }
    EXPECT_GT(floor, 15000);
    EXPECT_EQ(blocked, "") << "something has moved: bake the mesh again with tools/walkable";
}

TEST(House, EveryBedHasAWayToEverySeat)
{
    House house;
    const auto beds = Approaches(house, "Point bed-", true), seats = Approaches(house, "Point ", true);
    ASSERT_EQ(beds.size(), 10u);
    Path path;
    for (const auto& [bed, from] : beds)
        for (const auto& [seat, to] : seats) {
            Map::Of(house).FindPath(from, to, Household, path);
            EXPECT_TRUE(path.Complete()) << bed << " to " << seat;
            EXPECT_LT(path.corners.size(), 48u) << bed << " to " << seat;
        }
}

TEST(House, APathCanBeWalkedFromTheCellarToTheTerrace)
{
    House house;
    const auto at = [&](const char* point) { return Approaches(house, point, false).at(0).second; };
    Physics::Walker& walker = house.AddWalker(at("Point cinema-sofa"));
    Path path;
    ASSERT_TRUE(Map::Of(house).FindPath(walker.object.Position(), at("Point terrace-bench"), Household, path));
    for (const Vec3 corner : path.corners) {
        Vec3 left = corner - walker.object.Position();
        for (int patience = 900; Length(left = OnPlane(left, Up)) > 0.12f; left = corner - walker.object.Position()) {
            ASSERT_GT(--patience, 0) << "held at " << Write(walker.object.Position()) << " on the way to " << Write(corner);
            walker.Move((Normal(left) * 1.5f - Up * 2) * House::Frame);
            ASSERT_TRUE(walker.Grounded());
        }
    }
    EXPECT_LT(Distance(walker.object.Position(), at("Point terrace-bench")), 0.2f);
}
