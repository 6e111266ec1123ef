#include "engine/render/buildings.h"
#include "engine/render/pieces.h"
#include "engine/render/sight.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace Engine::Render;

namespace {

enum { Hall, Study, Attic };

/// A hall with a door to the south; a study east of it, behind a doorway; an attic that nothing leads to but its window.
Rooms House()
{
    Rooms rooms;
    rooms.rooms = {{"hall", {{{0, 0, 0}, {4, 3, 6}}}}, {"study", {{{4.2f, 0, 0}, {8, 3, 6}}}}, {"attic", {{{0, 3.2f, 0}, {8, 6, 6}}}}};
    rooms.openings = {{{1.5f, 0, -0.12f}, {2.5f, 2, -0.08f}},
                      {{4.08f, 0, 4}, {4.12f, 2, 5}},
                      {{3, 4, -0.12f}, {5, 5, -0.08f}, true}};
    return rooms;
}

Sight Look(const Passages& ways, Vec3 eye, float yaw, float pitch = 0)
{
    Sight sight(ways);
    sight.Look({{eye, Euler(pitch, yaw, 0)}, 60, 1.5f}, ways.Around(eye), {&Sight::Everything, 1});
    return sight;
}

std::string Seen(const Rooms& rooms, Vec3 eye, float yaw, float pitch = 0)
{
    const Passages ways{Asset<Rooms>(rooms)};
    const Sight sight = Look(ways, eye, yaw, pitch);
    std::string seen = sight.Of(Rooms::Outdoors).empty() ? "" : "outside ";
    for (int room = 0; room < int(rooms.rooms.size()); room++)
        if (!sight.Of(room).empty()) seen += rooms.rooms[std::size_t(room)].name + " ";
        else if (!sight.WallsOf(room).empty()) seen += "(" + rooms.rooms[std::size_t(room)].name + ") ";
    return seen;
}

}

TEST(Sight, GoesThroughDoorsAndWindows)
{
    Rooms rooms = House();
    rooms.looksIn = 8;
    struct { const char* name; Vec3 eye; float yaw, pitch; const char* seen; } cases[] = {
        {"from the hall to the west wall", {2, 1.6f, 3}, 270, 0, "hall "},
        {"to the doorway of the study", {1, 1.6f, 4.5f}, 90, 0, "hall study "},
        {"back to the front door", {2, 1.6f, 4}, 180, 0, "outside hall "},
        {"in the front door, looking out", {2, 1.6f, -0.1f}, 180, 0, "outside hall "},
        {"in through the door", {2, 1.6f, -5}, 0, 20, "outside hall "},
        {"past the house", {2, 1.6f, -5}, 180, 0, "outside "},
        {"up to the window, from afar", {4, 1.6f, -12}, 0, -10, "outside hall (attic) "},
        {"into the window", {4, 4.5f, -3}, 0, 0, "outside attic "},
        {"from behind, where there are no openings", {4, 1.6f, 9}, 180, 0, "outside "}};
    for (const auto& c : cases) EXPECT_EQ(Seen(rooms, c.eye, c.yaw, c.pitch), c.seen) << c.name;
}

TEST(Sight, StaysInsideTheDoorway)
{
    const Passages ways{Asset<Rooms>(House())};
    const Sight sight = Look(ways, {1, 1.6f, 4.5f}, 90);
    ASSERT_EQ(sight.Of(Study).size(), 1u);
    const Area through = sight.Of(Study)[0];
    EXPECT_GT(through.low.x, -0.3f);
    EXPECT_LT(through.high.x, 0.3f);
}

TEST(Rooms, SurfacesBelongWhereTheyAreSeen)
{
    const Rooms rooms = House();
    struct { const char* name; Vec3 middle, normal; int room; } cases[] = {
        {"a wall", {4, 1.5f, 2}, {-1, 0, 0}, Hall},
        {"its other side", {4.2f, 1.5f, 2}, {1, 0, 0}, Study},
        {"the back of a cupboard", {3.95f, 1, 2}, {1, 0, 0}, Hall},
        {"the outer wall", {4, 1, -0.3f}, {0, 0, -1}, Rooms::Outdoors},
        {"the outer wall beside the front door", {1.4f, 1, -0.2f}, {0, 0, -1}, Rooms::Outdoors},
        {"a canopy above it", {2, 2.2f, -0.35f}, {0, 1, 0}, Rooms::Outdoors},
        {"the side of the front door", {1.5f, 1, -0.1f}, {1, 0, 0}, Rooms::Between - 1},
        {"inside the wall between the rooms", {4.1f, 2.5f, 2}, {0, 0, 1}, Rooms::Between}};
    for (const auto& c : cases) EXPECT_EQ(rooms.Find(c.middle, c.normal), c.room) << c.name;
}

TEST(Pieces, AreCutByRoomsAndFoldedOtherwise)
{
    // a floor of two materials in the hall and one in the study
    ModelFile file;
    file.materials = {{.name = "tiles"}, {.name = "wood", .colour = {0.25f, 0.25f, 0.25f, 1}}, {.name = "drape", .twoSided = true}};
    ModelFile::Mesh mesh;
    const auto add = [&](int material, float x) {
        mesh.parts.push_back({.material = material, .positions = {{x, 0, 1}, {x, 0, 2}, {x + 1, 0, 1}}, .normals = {Up, Up, Up}, .indices = {0, 1, 2}});
    };
    add(0, 1), add(1, 2), add(0, 5), add(2, 1);
    file.meshes = {mesh};
    file.nodes = {{.name = "floor", .mesh = 0}};
    const Rooms rooms = House();

    Cutting how;
    how.rooms = &rooms;
    std::vector<PieceMesh> pieces = Cut(file, how);
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(pieces[0].piece.room, Hall);
    EXPECT_EQ(pieces[0].corners.size(), 6u);
    EXPECT_EQ(pieces[0].corners[3].colour[0], 128);    // paint travels with the corners
    EXPECT_EQ(pieces[1].piece.room, Study);
    EXPECT_EQ(pieces[2].piece.look, Piece::Look::TwoSided);

    how.ownValues = {false, true, false};
    pieces = Cut(file, how);
    ASSERT_EQ(pieces.size(), 4u);
    EXPECT_EQ(pieces[1].piece.slot, 1);
    EXPECT_EQ(pieces[1].corners[0].colour[0], 255);    // and stays away from what is painted anew
}

TEST(ProbeField, TakesTheNearestOfTheSameRoom)
{
    const Rooms rooms = House();
    Probes known;
    const auto add = [&](Vec3 at, float day) {
        Probes::Probe probe{at, std::vector<float>(27), std::vector<float>(9)};
        for (int i = 0; i < 3; i++) probe.day[std::size_t(i)] = day;
        probe.day[9] = day / 2;    // red comes from the east
        known.probes.push_back(probe);
    };
    for (const float z : {1.f, 2.f, 3.f, 4.f, 5.f}) add({3.5f, 1, z}, 0.1f);
    add({4.5f, 1, 3}, 1), add({2, 1, -3}, 2);
    const ProbeField field(known, rooms);
    struct { const char* name; Vec3 at; float day, share; } cases[] = {
        {"a dark hall beside a bright study", {3.9f, 1, 3}, 0.1f, 1}, {"the study", {4.3f, 1, 3}, 1, 1},
        {"before the door", {2, 1, -4}, 2, 1},                        {"far down the street", {2, 1, -40}, 2, 0}};
    for (const auto& c : cases) {
        const Arriving light = field.At(rooms.At(c.at), c.at);
        EXPECT_NEAR(light.sides[2].day.x, c.day, 1e-3f) << c.name;
        EXPECT_NEAR(light.sides[0].day.x, c.day * 1.5f, 1e-3f) << c.name;
        EXPECT_NEAR(light.share, c.share, 1e-3f) << c.name;
    }
    EXPECT_EQ(field.At(Attic, {4, 4, 3}).share, 0);
}

TEST(Buildings, KeepTheNumbersOfTheirRoomsWhileOthersComeAndGo)
{
    TestWorld world;
    const auto open = [&](float x) -> Interior& {    // an open hall
        Rooms rooms;
        rooms.rooms = {{"hall", {{{x, 0, 0}, {x + 10, 4, 10}}}}};
        rooms.openings = {{{x + 2, 0, -0.12f}, {x + 8, 3, -0.08f}}};
        Interior& interior = world.Add<Interior>();
        interior.rooms = Asset<Rooms>(rooms);
        return interior;
    };
    Buildings buildings;
    const Vec3 first{5, 1, 5}, second{25, 1, 5};
    Interior& one = open(0);
    EXPECT_EQ(buildings.Follow(world.All<Interior>()).size(), 1u);
    open(20);
    EXPECT_EQ(buildings.Follow(world.All<Interior>()).size(), 1u);
    const int hall = buildings.At(first), other = buildings.At(second);
    EXPECT_NE(hall, other);
    EXPECT_EQ(buildings.At({15, 1, 5}), Rooms::Outdoors);
    struct { const char* name; Vec3 lamp; int from, into; bool shines; } cases[] = {
        {"by the open front onto the street", {5, 3, 1}, hall, Rooms::Outdoors, true},
        {"and from the street into the hall", {5, 3, -1}, Rooms::Outdoors, hall, true},
        {"from the far end nobody outside has light", {5, 3, 9}, hall, Rooms::Outdoors, false},
        {"nor does a neighbour", {5, 3, 1}, hall, other, false}};
    for (const auto& c : cases) EXPECT_EQ(buildings.Shines(c.lamp, 5, c.from, c.into), c.shines) << c.name;

    one.SetEnabled(false);
    EXPECT_EQ(buildings.Follow(world.All<Interior>()).size(), 1u);
    EXPECT_EQ(buildings.At(first), Rooms::Outdoors);
    EXPECT_EQ(buildings.At(second), other);
    one.SetEnabled(true);
    buildings.Follow(world.All<Interior>());
    EXPECT_NE(buildings.At(first), hall) << "whoever still has that number isn't there";
    EXPECT_TRUE(buildings.Follow(world.All<Interior>()).empty());
}

TEST(OuterWall, ShowsOnlyToItsSideUnlikeTheGround)
{
    const Box house{{5, 3, 5}, {5, 3, 5}};
    const Vec3 before{8, 1, -6};    // the south wall
    EXPECT_TRUE(Shows(house, WallOf(house, {3, 1, 0}, -Forward), before));
    EXPECT_FALSE(Shows(house, WallOf(house, {0, 1, 5}, -Right), before));
    EXPECT_TRUE(Shows(house, WallOf(house, {-1, 0, 5}, Up), before));    // a path along the west wall
}
