#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"
#include "tools/walkable/bake.h"

using namespace Engine;
using namespace Engine::Navigation;

namespace {

/// Four floors of 12 x 8 m, 3 m apart, with a ramp between each two, a yard before the lowest, and a gate in its wall.
class Building : public TestWorld {
public:
    Map& map = Map::Of(*this);

    Building()
    {
        Physics::Space::Of(*this);
        for (int storey = 0; storey < 4; storey++) {
            const float y = 3 * float(storey);
            AddBox({0, y - 0.1f, 4}, {12, 0.2f, 8}, storey > 0 ? 1.4f : 0);
            if (storey < 3) AddRamp({storey % 2 ? 5.3f : -5.3f, y, 1.2f}, {storey % 2 ? 5.3f : -5.3f, y + 3, 6.4f});
        }
        AddBox({0, -0.1f, -6}, {12, 0.2f, 12});        // the yard
        AddBox({-3.75f, 1, -6}, {4.5f, 2, 0.2f});      // its wall, with 3 m between
        AddBox({3.75f, 1, -6}, {4.5f, 2, 0.2f});
        Object& gate = Create("Gate");
        gate.SetPosition({0, 0.5f, -6});
        Marker& marker = gate.Add<Marker>();
        marker.region = "gate", marker.open = false, marker.size = {3, 1, 1.2f};
        Object& table = Create("Table");
        AddBox({3, 0.4f, 4}, {2, 0.8f, 1}).object.SetParent(&table);
    }

    /// As the game gets it: through a file.
    Map::Handle AddMesh()
    {
        const TempFolder folder;
        const Restore there(Assets::folder, std::string(folder / ""));
        Files::Replace(folder / "building.walkable", Bake(*scenes.All().front(), {{0, 6, -2}, {6, 7, 10}}).Text());
        return map.Add(Load<Walkable>("building"));
    }

    Physics::Collider& AddBox(Vec3 centre, Vec3 size, float hole = 0)    // at both long ends, where ramps come up
    {
        if (hole > 0) size.x -= 2 * hole;
        Object& object = Create("Box");
        object.SetPosition(centre);
        Physics::Collider& box = object.Add<Physics::Collider>();
        box.SetBox(size);
        return box;
    }

private:
    void AddRamp(Vec3 foot, Vec3 head)
    {
        const Vec3 way = head - foot;
        Object& object = Create("Ramp");
        object.SetPlace({(foot + head) * 0.5f - Look(way) * Up * 0.1f, Look(way)});
        object.Add<Physics::Collider>().SetBox({1.2f, 0.2f, Length(way)});
        AddBox({head.x, head.y - 0.1f, 7.2f}, {1.4f, 0.2f, 1.6f});    // where one leaves it
        AddBox({foot.x, foot.y - 0.1f, 0.6f}, {1.4f, 0.2f, 1.2f});    // and where one steps on it
    }
};

}

TEST(Map, RefusesADamagedMesh)
{
    const std::string good = *Files::Read(CONTENT "/navigation/house.walkable");
    const auto read = [](const std::string& text) { return AssetFile<Walkable>::Read(text, "house.walkable"); };
    EXPECT_EQ(read(good).Text(), good);
    std::string changed = good;
    changed[good.size() / 2] ^= 1;
    for (const std::string& bad : {good.substr(0, 20), good.substr(0, good.size() / 2), good + "x", changed})
        EXPECT_THROW(read(bad), BadData) << bad.size();
}

TEST(Map, LeadsThroughAllFloors)
{
    Building world;
    ASSERT_TRUE(world.AddMesh());
    Path path;
    ASSERT_TRUE(world.map.FindPath({0, 0, -2}, {0, 9, 4}, Household, path));
    EXPECT_TRUE(path.Complete());
    EXPECT_GT(path.Length(), 30);
    for (const Vec3 corner : path.corners) {
        const Physics::Hit floor = Physics::Space::Of(world).Ray(corner + Up * 0.1f, -Up, 1, {Physics::AllLayers});
        EXPECT_NEAR(floor.distance, 0.1f, 0.01f);
    }
    Vec3 few[2];
    EXPECT_EQ(path.Corners(few), 2u);
    EXPECT_LT(Distance(few[0], {0, 0, -2}), 0.01f);

    EXPECT_TRUE(world.map.Clear({0, 0, 1}, {-3, 0, 6}, Household));
    EXPECT_FALSE(world.map.Clear({0, 0, 1}, {0, 3, 4}, Household)) << "it lies overhead";
    EXPECT_FALSE(world.map.Clear({3, 0, 1}, {3, 0, 7}, Household)) << "a table stands between";
    EXPECT_FALSE(world.map.Clear({0, 0, 1}, {-3, 0, 6}, Pedestrians));
}

TEST(Map, FindsTheNearestFloorWithinABall)
{
    Building world;
    const Map::Handle mesh = world.AddMesh();
    const auto near = [&](Vec3 point, float radius) { return world.map.Nearest(point, radius, Ways); };
    ASSERT_TRUE(near({0, 3.1f, 4}, 0.16f));
    EXPECT_LT(Distance(*near({0, 3.1f, 4}, 0.16f), {0, 3, 4}), 0.01f);
    EXPECT_FALSE(near({0, 3.2f, 4}, 0.16f));
    EXPECT_FALSE(near({3, 0.8f, 4}, 0.5f)) << "nobody walks on a table";
    ASSERT_TRUE(near({3, 0, 4}, 1.6f));
    EXPECT_NEAR(std::fabs(near({3, 0, 4}, 1.6f)->z - 4), 0.5f + 0.25f, 0.08f) << "beside it there is room for a body";
    world.map.Remove(mesh);
    EXPECT_FALSE(world.map.Has(mesh));
    EXPECT_FALSE(near({0, 3.1f, 4}, 0.16f));
}

TEST(Map, OpensAndClosesRegions)
{
    Building world;
    world.AddMesh();
    Path path;
    const auto reach = [&] {
        EXPECT_TRUE(world.map.FindPath({0, 0, -2}, {0, 0, -10}, Household, path));
        return path.reach;
    };
    EXPECT_FALSE(world.map.IsOpen("gate"));
    EXPECT_EQ(reach(), Path::Reach::Partial);
    EXPECT_GT(path.corners.back().z, -6);
    world.map.SetOpen("gate", true);
    EXPECT_EQ(reach(), Path::Reach::Complete);
    EXPECT_NEAR(path.Length(), 8, 0.05f);
    EXPECT_TRUE(world.map.Clear({0, 0, -2}, {0, 0, -10}, Household));
    world.map.SetOpen("gate", false);
    EXPECT_EQ(reach(), Path::Reach::Partial);
    EXPECT_FALSE(world.map.FindPath({0, 0, -2}, {40, 0, 0}, Household, path));
}

TEST(Map, APavementThatOneReachesOnlyAcrossARoadIsNone)
{
    for (const bool zebra : {false, true}) {
        SCOPED_TRACE(zebra);
        TestWorld world;
        const auto zone = [&](float width, float from, float to, std::uint32_t areas) {
            Object& object = world.Create("Zone");
            object.SetPosition({0, 0, (from + to) / 2});
            Marker& marker = object.Add<Marker>();
            marker.areas = areas, marker.size = {width, 1, to - from};
            return &object;
        };
        zone(20, -10, 10, Pedestrians)->Add<Physics::Collider>().SetBox({20, 0.02f, 20});
        zone(20, 2, 6, Wild);
        if (zebra) zone(3, 2, 6, Pedestrians);
        const Map& map = Map::Of(world);
        Map::Of(world).Add(Replace("test/pavements", Bake(*world.scenes.All().front(), {{}, {10, 2, 10}})));
        EXPECT_TRUE(map.Nearest({0, 0, -5}, 0.1f, Pedestrians));
        EXPECT_EQ(map.Nearest({0, 0, 8}, 0.1f, Pedestrians).has_value(), zebra);
        EXPECT_EQ(map.Nearest({0, 0, 8}, 0.1f, Wild).has_value(), !zebra);
    }
}
