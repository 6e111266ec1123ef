#include "game/town/world/city_radar_layout.h"
#include "game/town/world/city_road_router.h"
#include "game/town/world/traffic_network.h"

#include "tests/test_world.h"

using namespace KelboGame::Town;
using Engine::Vec2;
using Engine::Vec3;

namespace {

Engine::Asset<CityMapData> Streets(std::vector<Vec2> nodes, std::vector<CityMapEdge> edges)
{
    CityMapData map;
    map.nodes = std::move(nodes);
    map.edges = std::move(edges);
    map.Check();
    return Engine::Asset<CityMapData>(std::move(map));
}

template<class T> std::string Refusal(const std::string& text)
{
    try {
        Engine::AssetFile<T>::Read(text, "town");
        return "";
    } catch (const Engine::BadData& e) {
        return e.what();
    }
}

}

TEST(CityRoadRouter, LeadsAlongTheStreets)
{
    // a bend, a way round, and an island
    const CityRoadRouter router(Streets({{0, 0}, {0, 100}, {100, 100}, {100, 0}, {900, 0}, {900, 50}},
                                        {{0, 1, "Mill Lane"}, {1, 2, "High Street"}, {2, 3, ""}, {4, 5, ""}}));
    const struct {
        const char* name;
        Vec2 start, end;
        std::vector<Vec2> way;
    } cases[] = {
        {"round the corner", {3, 40}, {60, 104}, {{0, 40}, {0, 100}, {60, 100}}},
        {"on one street, backwards too", {5, 80}, {-5, 20}, {{0, 80}, {0, 20}}},
        {"from a node that isn't named twice", {-7, 100}, {100, 50}, {{0, 100}, {100, 100}, {100, 50}}},
        {"180 m off the road", {-180, 40}, {0, 50}, {{0, 40}, {0, 50}}},
        {"farther off", {-180.1f, 40}, {0, 50}, {}},
        {"to the island", {0, 40}, {900, 20}, {}},
        {"from nowhere", {NAN, 40}, {0, 50}, {}},
    };
    std::vector<Vec2> way;
    CityRoadRouter::Gaps gaps;
    for (const auto& c : cases) {
        EXPECT_EQ(router.Route(c.start, c.end, way, gaps), !c.way.empty()) << c.name;
        ASSERT_EQ(way.size(), c.way.size()) << c.name;
        for (std::size_t i = 0; i < way.size(); i++) EXPECT_TRUE(Alike(way[i], c.way[i])) << c.name << ", point " << i;
    }
    EXPECT_EQ(CityRoadRouter(Streets({}, {})).NearestEdge({1, 2}).edge, -1);
}

TEST(CityRoadRouter, EndsWhereTheTablesLeadInCircles)
{
    CityMapData map = *Streets({{0, 0}, {10, 0}, {20, 0}, {30, 0}}, {{0, 1, ""}, {1, 2, ""}, {2, 3, ""}});
    map.nextHop[1 * 4 + 2] = 0;
    map.nextHop[0 * 4 + 2] = 1;
    std::vector<Vec2> way;
    CityRoadRouter::Gaps gaps;
    EXPECT_FALSE(CityRoadRouter(Engine::Asset<CityMapData>(map)).Route({5, 0}, {25, 0}, way, gaps));
    EXPECT_TRUE(way.empty());
}

TEST(TownAssets, AreRefusedWithFileAndField)
{
    EXPECT_EQ(Refusal<CityMapData>(R"({"nodes":[{"x":0,"y":0}],"edges":[{"a":0,"b":1}]})"),
              "town: edges[0]: there is no such node");
    EXPECT_EQ(Refusal<CityMapData>(R"({"nodes":[{"x":0,"y":0}],"nextHop":[1],"costs":[0]})"),
              "town: nextHop[0]: there is no such node");
    EXPECT_EQ(Refusal<CityMapData>(R"({"nodes":[{"x":0,"y":0}],"nextHop":[0,0],"costs":[0]})"),
              "town: nextHop: it needs an entry for each pair of nodes");
    const std::string points = R"("points":[{"x":0},{"x":9}])";
    EXPECT_EQ(Refusal<TrafficNetwork>(R"({"junctionCount":1,"lanes":[{"end":1,)" + points + "}]}"),
              "town: lanes[0].end: there is no such junction");
    EXPECT_EQ(Refusal<TrafficNetwork>(R"({"junctionCount":1,"lanes":[{"next":[-1],)" + points + "}]}"),
              "town: lanes[0].next: no such lane starts there");
    EXPECT_EQ(Refusal<TrafficNetwork>(R"({"junctionCount":1,"lanes":[{"points":[]}]})"),
              "town: lanes[0].points: a lane has two or more");
    EXPECT_EQ(Refusal<TrafficNetwork>(R"({"junctionCount":1,"lanes":[{"next":[0],)" + points + "}]}"), "");
}

TEST(TrafficLane, IsMeasuredAlongItsMiddle)
{
    TrafficNetwork network;
    network.junctionCount = 2;
    network.lanes.resize(2);
    network.lanes[0].points = {{0, 0, 0}, {0, 0, 10}, {0, 0, 10}};
    network.lanes[1].points = {{0, 0, 0}, {50, 0, 0}, {50, 0, 2}, {0, 0, 2}};    // comes back beside itself
    network.Check();
    const TrafficLane &straight = network.lanes[0], &loop = network.lanes[1];
    EXPECT_EQ(straight.Length(), 10);
    for (const auto& [metres, z] : {std::pair{-3.f, 0.f}, {4.f, 4.f}, {10.f, 10.f}}) {
        EXPECT_EQ(straight.Sample(metres).point, Vec3(0, 0, z));
        EXPECT_EQ(straight.Sample(metres).forward, Engine::Forward);
    }
    EXPECT_EQ(straight.Sample(25).point, Vec3(0, 0, 10));
    EXPECT_EQ(straight.Sample(25).forward, Vec3()) << "the end is a single point";
    EXPECT_EQ(loop.Closest({12, 0, 1.9f}, 10), 12) << "not on the way back";
    EXPECT_EQ(loop.Closest({12, 0, 1.9f}, 85), 90);
    EXPECT_EQ(loop.Closest({12, 0, 1.9f}, 500), 500);
}

TEST(CityRadarLayout, KeepsTheRadarReadable)
{
    CityMapData map;
    const auto add = [&](const char* id, const char* category, const char* icon, Vec2 position) {
        map.locations.push_back({id, id, category, icon, position});
    };
    add("near pump", "Fuel", "fuel", {200, 0});
    add("far pump", "Fuel", "fuel", {300, 0});
    add("garage", "Services", "wrench", {210, 0});
    add("home", "Home", "house", {250, 0});
    add("plot", "Properties", "sign", {-200, 0});
    add("near plot", "Properties", "sign", {-50, 0});
    add("below me", "Home", "house", {0, -21.9f});
    add("bus", "Activities", "bus", {0, 200});
    CityRadarLayout radar{Engine::Asset<CityMapData>(map)};
    radar.Update({0, 0}, 1, nullptr);

    const auto degrees = [&](std::size_t i) {
        const Vec2 pin = radar.markers[i].position;
        return std::round(std::atan2(pin.y, pin.x) * Engine::DegreesPerRadian);
    };
    const bool shown[] = {true, false, true, false, false, true, false, true};    // a nearer house has the icon of home
    for (std::size_t i = 0; i < std::size(shown); i++) EXPECT_EQ(radar.markers[i].visible, shown[i]) << map.locations[i].id;
    EXPECT_EQ(degrees(0), 0);
    EXPECT_EQ(degrees(2), 32) << "16 would be too near";
    EXPECT_EQ(radar.markers[2].anchor, Vec2(80, 0));
    EXPECT_NE(degrees(7), 90) << "that is the north mark";
    EXPECT_EQ(radar.markers[5].position, Vec2(-50, 0));
    EXPECT_FLOAT_EQ(radar.markers[5].alpha, 1);
    EXPECT_FLOAT_EQ(radar.markers[0].alpha, 1 - 0.58f * 120 / 570);

    const auto before = radar.markers;
    radar.Update({0, 0}, 1, nullptr);
    EXPECT_EQ(radar.markers, before);
    radar.Update({0, 0}, 1, &map.locations[0]);
    EXPECT_FALSE(radar.markers[0].visible) << "the destination has its own mark";
    EXPECT_NE(degrees(2), 16) << "and its own room";
}
