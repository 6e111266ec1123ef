#include "engine/render/grading.h"
#include "engine/render/interior.h"
#include "engine/render/lightmaps.h"
#include "engine/render/overlay.h"
#include "engine/render/picture_file.h"
#include "engine/render/skin.h"
#include "tests/render/theatre.h"

using namespace Engine;
using namespace Engine::Render;

namespace {

int Bright(std::array<int, 3> pixel) { return pixel[0] + pixel[1] + pixel[2]; }

/// A sun, a little light from all sides and nothing else.
Hour Plain()
{
    Hour hour;
    hour.toSun = Normal(Vec3{-0.3f, 1, -0.2f});
    hour.sunLight = One * 0.6f;
    hour.outdoorsAbove = hour.outdoorsBelow = One * 0.2f;
    hour.fogShare = 0;
    return hour;
}

}

TEST(Picture, RoofsThatFaceAwayShadeTheGround)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 7, -7}, Euler(45, 0, 0)});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}}});
    stage.Add("roof", {{{-1, 2, -1}, {2, 0, 0}, {0, 0, 2}}});    // its lower side is the one that is drawn
    stage.Add("marker", {{{2.2f, 0.05f, -0.3f}, {0, 0, 0.6f}, {0.6f, 0, 0}, {1, 0, 0, 1}}});
    const auto pixels = stage.Take();
    const Vec3 shaded{0.6f, 0, 0.4f}, lit{-2.5f, 0, 0}, marker{2.5f, 0, 0};
    EXPECT_LT(Bright(stage.At(pixels, shaded)) * 1.4f, Bright(stage.At(pixels, lit)));
    const auto red = stage.At(pixels, marker);
    EXPECT_GT(red[0], red[1] * 2);
    EXPECT_GT(stage.camera->ToView(marker).x, 0.5f);
}

TEST(Picture, PeoplesPicturesGoWithTheLastWhoWearsThem)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -3}, {}});
    const int size = 1024;    // 5.6 MB on the GPU
    SavePicture(stage.folder / "cloth.png", size, size, std::vector<std::uint8_t>(std::size_t(size) * size * 3, 255));
    const Theatre::Square cloth{{-1, -1, 0}, {0, 2, 0}, {2, 0, 0}, {1, 1, 1, 1}, *Files::Read(stage.folder / "cloth.png")};
    const auto megabytes = [] {
        std::size_t all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        return int(resident * 4096 >> 20);
    };
    const auto change = [&](const std::string& outfit) {
        Model& worn = stage.Add(outfit, {cloth});
        worn.SetMaterials({std::make_shared<Material>()});    // in a colour of its own
        EXPECT_GT(Bright(stage.At(stage.Take(), {0, 0, 0})), 0);
        Destroy(worn.object);
        stage.Take();
    };
    for (int i = 0; i < 5; i++) change("first" + std::to_string(i));
    const int before = megabytes();
    for (int i = 0; i < 40; i++) change("next" + std::to_string(i));
    EXPECT_LT(megabytes(), before + 60) << "40 outfits have 224 MB";
}

TEST(Picture, OnlyAFewOfManyPeopleAreDrawnAsFinelyAsCanBe)
{
    Theatre stage(Plain());
    OPEN(stage);
    Assets::folder = CONTENT;
    std::vector<Skin*> people;
    for (int i = 0; i < 6; i++) {
        people.push_back(&stage.world.Add<Skin>());
        people.back()->model = "models/people/dadi";
        people.back()->object.SetPosition({float(i) * 0.6f, 0, 0});
    }
    const auto fine = [&](float x) {
        stage.camera->object.SetPosition({x, 1, -2.5f});
        stage.Take();
        std::string who;
        for (const Skin* one : people) who += one->Costs().triangles > 12000 ? "X" : one->Costs().triangles ? "x" : "-";
        return who;
    };
    EXPECT_EQ(fine(1.2f), "xXXXxx");
    EXPECT_EQ(fine(1.6f), "xXXXxx") << "nobody changes for a small step";
    EXPECT_EQ(fine(3), "xxxXXX");
}

TEST(Picture, LeavesOutWhatIsSmallestWhereTheLibraryHasNoRoomForAll)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -40}, {}});
    const auto add = [&](const char* name, float size, Vec3 at) {
        Model& thing = stage.Add(name, {{{0, 0, 0}, {0, size, 0}, {size, 0, 0}}});
        thing.object.SetPosition(at);
        return &thing;
    };
    std::vector<Model*> small, large;    // the large ones come last
    for (int i = 0; i < 5000; i++) small.push_back(add("small", 0.4f, {float(i % 100) * 0.6f - 30, float(i / 100) * 0.6f - 18, 0}));
    for (int i = 0; i < 200; i++) large.push_back(add("large", 2, {float(i % 20) * 3 - 30, float(i / 20) * 3 - 18, 5}));
    stage.picture.draws = false;    // but when it is read
    for (int i = 0; i < 4; i++) stage.Take();
    const auto seen = [](const Model* thing) { return thing->Costs().draws > 0; };
    EXPECT_EQ(std::ranges::count_if(large, seen), 200);
    EXPECT_GT(std::ranges::count_if(small, seen), 500);
    EXPECT_LT(std::ranges::count_if(small, seen), 5000);
}

TEST(Picture, PartsThatOnlyShowNearbyLeaveTheGpuAndComeBackAsTheyWere)
{
    Theatre stage(Plain());
    OPEN(stage);
    Assets::folder = CONTENT;
    stage.picture.draws = false;    // but when it is read
    stage.world.Add<Model>().model = "models/town/town-Market";
    const Place market{{306, 1.6f, 113.6f}, Euler(2, 90, 0)};
    stage.camera->object.SetPlace(market);
    for (int i = 0; i < 3; i++) stage.Take();
    const auto before = stage.Take();
    const std::size_t near = stage.picture.OnGpu().meshes;
    stage.camera->object.SetPlace({{-600, 1.6f, 0}, Euler(-80, -90, 0)});
    for (int i = 0; i < 30; i++) stage.Take();
    EXPECT_LT(double(stage.picture.OnGpu().meshes), 0.6 * double(near));
    Model& other = stage.world.Add<Model>();    // shares the parts, wherever they are
    other.model = "models/town/town-Market";
    stage.Take();
    Destroy(other.object);
    stage.camera->object.SetPlace(market);
    EXPECT_EQ(stage.Take(), before) << "at once where somebody waits for the picture";
}

TEST(Picture, OfSeveralAlikeOnlyThoseNearbyAreFine)
{
    Theatre stage(Plain());
    OPEN(stage);
    Assets::folder = CONTENT;
    const auto park = [&](float away) -> Model& {
        Model& car = stage.world.Add<Model>();
        car.model = "models/town/kerb", car.part = "parked car 4";
        car.object.SetPosition({-2.5f, -1, away});
        return car;
    };
    const Model &near = park(3), &across = park(20);
    for (int i = 0; i < 20; i++) stage.Take();
    EXPECT_GT(near.Costs().triangles, 2 * across.Costs().triangles);
    EXPECT_GT(across.Costs().triangles, 0u);
}

TEST(Picture, WhatChangesItsShapeOutOfSightDoesNotDisturbShadows)
{
    Theatre stage(Plain());
    OPEN(stage);
    Assets::folder = CONTENT;
    Model& car = stage.world.Add<Model>();
    car.model = "models/traffic/saloon";
    stage.camera->object.SetPlace({{0, 1, -8}, {}});
    stage.Take();
    car.object.SetPosition({1, 0, 0});    // who moves may wait out of sight for a closer look
    stage.Take();
    EXPECT_TRUE(car.Seen());
    stage.camera->object.SetPlace({{0, 1, -8}, Euler(0, 180, 0)});
    for (int i = 0; i < 3; i++) stage.Take();
    car.model = "models/traffic/rickshaw";
    stage.camera->object.SetPlace({{0, 1, -90}, Euler(0, 180, 0)});    // all shadows are cast anew
    stage.Take();
    stage.camera->object.SetPlace({{0, 1, -8}, {}});
    stage.Take();
    EXPECT_TRUE(car.Seen());
}

TEST(Picture, ShadowsReachAsFarAsTheyMay)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 7, -7}, Euler(45, 0, 0)});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}}});
    stage.Add("roof", {{{-1, 2, -1}, {2, 0, 0}, {0, 0, 2}}});
    const auto shaded = [&](const RenderProfile& profile) {
        stage.picture.SetProfile(profile);
        const auto pixels = stage.Take();
        return Bright(stage.At(pixels, {0.6f, 0, 0.4f})) * 1.4f < Bright(stage.At(pixels, {-2.5f, 0, 0}));
    };
    struct {
        const char* name;
        RenderProfile profile;
        bool shaded;
    } cases[] = {{"one coarse map, hard", {.shadowDistance = 24, .cascades = 1, .shadowMap = 512, .shadowSamples = 1}, true},
                 {"two fine ones", {}, true},
                 {"none", {.shadowDistance = 0}, false},
                 {"nearer than the roof", {.shadowDistance = 3}, false},
                 {"all but gone", {.shadowStrength = 0.1f}, false}};
    for (const auto& c : cases) EXPECT_EQ(shaded(c.profile), c.shaded) << c.name;
}

TEST(Picture, EveryLampOfALongStreetLightsTheGroundBelow)
{
    Hour night = Plain();
    night.sunLight = {}, night.outdoorsAbove = night.outdoorsBelow = One * 0.05f;
    night.lampLight = One;
    Theatre stage(night);
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 40, 0}, Euler(90, 0, 0)});
    std::vector<Vec3> lamps;
    for (float x = -33; x < 34; x += 6) lamps.push_back({x, 2.5f, 0});
    stage.Add("street", {{{-40, 0, -10}, {0, 0, 20}, {80, 0, 0}}}, lamps);
    const auto pixels = stage.Take();
    const int dark = Bright(stage.At(pixels, {0, 0, 9}));
    for (const Vec3 lamp : lamps) EXPECT_GT(Bright(stage.At(pixels, {lamp.x, 0, 0})), dark * 1.5f) << lamp.x;
}

TEST(Picture, GrazingSunLeavesGroundEvenAndShadowsAtTheFootOfWalls)
{
    Hour evening = Plain();
    evening.toSun = Normal(Vec3{-0.9f, 0.25f, -0.3f});
    Theatre stage(evening);
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 1.5f, -1.5f}, Euler(45, 0, 0)});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}}});
    stage.Add("wall", {{{0, 0, -1}, {0, 0.5f, 0}, {0, 0, 2}}});
    for (const RenderProfile& profile : {RenderProfile{.shadowDistance = 8, .cascades = 1, .shadowMap = 512, .shadowSamples = 1},
                                         RenderProfile{.shadowDistance = 24, .cascades = 1, .shadowMap = 1024}, RenderProfile{}}) {
        stage.picture.SetProfile(profile);
        const auto pixels = stage.Take();
        const int lit = Bright(stage.At(pixels, {-0.5f, 0, 0}));
        for (float x = -1; x < -0.1f; x += 0.02f)
            EXPECT_NEAR(Bright(stage.At(pixels, {x, 0, 0})), lit, 9) << profile.shadowMap << " pixels, at " << x;
        EXPECT_LT(Bright(stage.At(pixels, {0.08f, 0, 0})) * 1.2f, lit) << profile.shadowMap;
    }
}

TEST(Picture, TheHighestGradingThatSetsAValueHolds)
{
    TestWorld world;
    auto& everywhere = world.Add<Grading>();
    everywhere.exposure = -0.35f, everywhere.warmth = 5;
    auto& room = world.Add<Grading>();
    room.everywhere = false, room.half = One, room.priority = 1, room.exposure = 0.5f;
    EXPECT_EQ(Grading::At(world, {2, 0, 0}).exposure, -0.35f);
    EXPECT_EQ(Grading::At(world, {}).exposure, 0.5f);
    EXPECT_EQ(Grading::At(world, {}).warmth, 5);
}

TEST(Picture, OneHiddenThingIsAllThatChanges)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 1, -4}, {}});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}}});
    Model& wall = stage.Add("wall", {{{-1, 0, 2}, {0, 2, 0}, {2, 0, 0}, {0.9f, 0.1f, 0.1f, 1}}});
    const auto first = stage.Take(), again = stage.Take();
    const auto differs = [&](const Theatre::Pixels& other) {
        int most = 0;
        for (std::size_t i = 0; i < first.size(); i++) most = std::max(most, std::abs(first[i] - other[i]));
        return most;
    };
    EXPECT_LT(differs(again), 10);
    EXPECT_TRUE(wall.Seen());
    wall.hidden = true;
    EXPECT_GT(differs(stage.Take()), 100);
    EXPECT_FALSE(wall.Seen());
    EXPECT_TRUE(wall.hidden);
}

TEST(Picture, ValuesOfOneSlotLeaveTheOthersAlone)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    Model& pair = stage.Add("pair", {{{-2, -1, 0}, {0, 2, 0}, {2, 0, 0}, {0.2f, 0.2f, 0.2f, 1}},
                                     {{0, -1, 0}, {0, 2, 0}, {2, 0, 0}, {0.2f, 0.2f, 0.2f, 1}}});
    const Vec3 left{-1, 0, 0}, right{1, 0, 0};
    const auto before = stage.Take();
    pair.values.Set("_BaseColor", Colour{0, 1, 0, 1}, 1);
    const auto painted = stage.Take();
    EXPECT_EQ(stage.At(painted, left), stage.At(before, left));
    EXPECT_GT(stage.At(painted, right)[1], stage.At(painted, right)[0] + 50);
    pair.values.Set("_EmissionColor", Colour{2.5f, 0, 0, 1}, 0);
    const auto glowing = stage.Take();
    EXPECT_GT(stage.At(glowing, left)[0], 230);
    EXPECT_EQ(stage.At(glowing, right), stage.At(painted, right));
    pair.values.Clear();
    EXPECT_EQ(stage.Take(), before);
}

TEST(Picture, FogGrowsEvenlyFromItsStartToItsEnd)
{
    Hour hour = Plain();
    hour.sunLight = hour.outdoorsAbove = hour.outdoorsBelow = hour.zenith = hour.horizon = hour.below = {};
    hour.fogColour = {0.4f, 0.5f, 0.6f};
    hour.fogStart = 40, hour.fogEnd = 100, hour.fogShare = 1;
    Theatre stage(hour);
    OPEN(stage);
    const auto wall = [](float x, float z) { return Theatre::Square{{x, -9, z}, {0, 18, 0}, {9, 0, 0}, {0, 0, 0, 1}}; };
    stage.Add("far", {wall(-10, 70)});
    Model& near = stage.Add("near", {wall(1, 20)});
    const auto shown = [](float linear) { return std::pow(linear / 2, 1 / 2.2f); };
    near.values.Set("_EmissionColor", Colour{shown(0.4f), shown(0.5f), shown(0.6f), 1});
    const auto pixels = stage.Take();
    const auto half = stage.At(pixels, {-4, 0, 70}), wanted = stage.At(pixels, {4, 0, 20});
    for (std::size_t i = 0; i < 3; i++) EXPECT_NEAR(half[i], wanted[i], 3);
}

TEST(Picture, ScreensStaySharpAboveACoarseWorld)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.picture.SetScale(0.25f);
    const auto white = std::make_shared<Texture>(Texture::Kind::Coverage, 1, 1, std::vector<std::uint8_t>{255});
    const float low = 10, high = 20;    // pixels from the lower left corner
    const OverlayVertex corners[] = {{{low, low}, {}, 0xff808080}, {{high, low}, {}, 0xff808080},
                                     {{low, high}, {}, 0xff808080}, {{high, high}, {}, 0xff808080}};
    const std::uint32_t order[] = {0, 1, 2, 2, 1, 3};
    const OverlayBatch batch{white, {}, 0, 6};
    ShowOverlay(1, 0, corners, order, {&batch, 1});
    const auto pixels = stage.Take();
    ShowOverlay(1, 0, {}, {}, {});
    const std::array<int, 3> grey{128, 128, 128};
    struct { int x, y; bool inside; } cases[] = {{10, 10, true}, {19, 19, true}, {9, 10, false}, {10, 20, false}, {20, 10, false}};
    for (const auto& c : cases)
        EXPECT_EQ(Theatre::At(pixels, c.x, Theatre::Height - 1 - c.y) == grey, c.inside) << c.x << ", " << c.y;
}

TEST(Picture, AnswersWithoutAWindow)
{
    Theatre stage(Plain());
    stage.camera->object.SetPlace({{0, 1, -4}, {}});
    Model& wall = stage.Add("wall", {{{-1, 0, 2}, {0, 2, 0}, {2, 0, 0}}});
    stage.world.Step(TestWorld::Frame);
    EXPECT_TRUE(wall.Seen());
    wall.object.SetPosition({5, 0, 0});
    const Box box = wall.Bounds();
    EXPECT_EQ(box.centre, (Vec3{5, 1, 2}));
    EXPECT_EQ(box.half, (Vec3{1, 1, 0}));
    wall.object.SetPosition({0, 0, -10});
    EXPECT_FALSE(wall.Seen());
    EXPECT_TRUE(stage.picture.Read().empty());
}

TEST(Picture, ForgetsWhatHasGoneWhenNothingIsLeft)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.picture.draws = false;    // but when somebody asks
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    const auto empty = stage.Take();
    Model& wall = stage.Add("wall", {{{-1, -1, 0}, {0, 2, 0}, {2, 0, 0}}});
    EXPECT_NE(stage.Take(), empty);
    Destroy(wall.object);
    stage.Take();
    EXPECT_EQ(stage.Take(), empty);
}

TEST(Picture, LightmapsThatComeLaterLightTheirModels)
{
    Hour hour = Plain();
    hour.sunLight = {};
    Theatre stage(hour);
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    Model& wall = stage.Add("wall", {{{-1, -1, 0}, {0, 2, 0}, {2, 0, 0}}});
    wall.lightmap = 1, wall.lightmapScale = {0.5f, 1};    // the left half of it, which begins below and runs upwards
    const Vec3 corners[] = {{0.6f, -0.6f, 0}, {0.6f, 0.6f, 0}, {-0.6f, 0.6f, 0}, {-0.6f, -0.6f, 0}};
    const auto bright = [&] {
        const auto pixels = stage.Take();
        std::vector<int> all;
        for (const Vec3 corner : corners) all.push_back(Bright(stage.At(pixels, corner)));
        return all;
    };
    const std::vector<int> plain = bright();
    EXPECT_EQ(plain, std::vector<int>(4, plain[0]));

    std::vector<std::uint8_t> map(8 * 4 * 3, 60);    // upper row first
    for (int x = 0; x < 2; x++)
        for (int y = 0; y < 2; y++) std::fill_n(&map[std::size_t(y * 8 + x) * 3], 3, 250);
    SavePicture(stage.folder / "light.png", 8, 4, map);
    const auto light = Load<LightPicture>("light");
    Lightmaps::Of(stage.world).maps = {{}, {light, light}};
    const std::vector<int> lit = bright();
    EXPECT_GT(lit[0], plain[0]);
    for (const std::size_t corner : {1u, 2u, 3u}) EXPECT_LT(lit[corner], plain[0]) << corner;
    Lightmaps::Of(stage.world).maps.clear();
    EXPECT_EQ(bright(), plain);
}

TEST(Picture, GoesOnWithoutLightThatCannotBeRead)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    stage.Add("wall", {{{-1, -1, 0}, {0, 2, 0}, {2, 0, 0}}}).lightmap = 0;
    std::ofstream(stage.folder / "light.png");
    const auto light = Load<LightPicture>("light");
    Lightmaps::Of(stage.world).maps = {{light, light}};
    std::filesystem::remove(stage.folder / "light.png");    // it is read only now
    std::filesystem::create_directory(stage.folder / "light.png");
    EXPECT_GT(Bright(stage.At(stage.Take(), {0, 0, 0})), 0);
    ASSERT_FALSE(stage.world.log.empty());
    EXPECT_NE(stage.world.log[0].find("light.png: "), std::string::npos) << stage.world.log[0];
}

TEST(Picture, WindowsDoNotLightAnybodyTwice)
{
    Rooms house;
    house.rooms = {{"hall", {{{-4, 0, 0}, {4, 3, 6}}}}};
    for (const float x : {-2.f, 0.f, 2.f}) house.openings.push_back({{x - 0.5f, 1, -0.12f}, {x + 0.5f, 2, -0.08f}, true});
    Probes known;
    for (int i = 0; i < 9; i++) {
        Probes::Probe probe{{float(i % 3) * 2 - 2, 1, float(i / 3) * 2 + 1}, std::vector<float>(27), std::vector<float>(9)};
        std::fill_n(probe.day.begin(), 3, 0.5f);
        known.probes.push_back(probe);
    }
    const auto look = [&](float windows) {
        Hour hour = Plain();
        hour.sunLight = {}, hour.roomDay = One * 0.5f, hour.windowLight = One * windows;
        Theatre stage(hour);
        if (!stage.Opens()) return std::vector<int>{};
        Interior& interior = stage.world.Add<Interior>();
        interior.rooms = Asset<Rooms>(house), interior.probes = Asset<Probes>(known);
        stage.picture.SetProfile({.lamps = 1});
        stage.camera->object.SetPlace({{0, 1.5f, 0.5f}, {}});
        Model& board = stage.Add("board", {{{-0.3f, 0, 0}, {0, 0.6f, 0}, {0.6f, 0, 0}}});
        std::vector<int> seen;
        for (float x = -1; x <= 1; x += 0.1f) {    // from probe to probe: their shares add up to almost 1
            board.object.SetPosition({x, 1.2f, 3.37f + x / 3});
            seen.push_back(Bright(stage.At(stage.Take(), {x, 1.5f, 3.37f + x / 3})));
        }
        return seen;
    };
    const std::vector<int> dark = look(0);
    if (dark.empty()) GTEST_SKIP() << "there is no display";
    EXPECT_GT(dark[0], 50);
    EXPECT_EQ(look(3), dark);
}

TEST(Picture, PackedOnesLookLikePlainOnes)
{
    constexpr int Size = 128;
    std::vector<std::uint8_t> cloth;
    for (int y = 0; y < Size; y++)
        for (int x = 0; x < Size; x++) {    // a slope, a weave in one colour, letters in two, and a print
            const int part = x / 64 + y / 64 * 2, cell = (x / 5 + y / 7) % 2;
            const std::array<int, 3> colours[] = {{x * 3, 90 + y, 200 - x},
                                                  {120 + x % 4 * 12, 60 + x % 4 * 12, 20 + x % 4 * 12},
                                                  {cell ? 240 : 20, cell ? 230 : 40, cell ? 200 : 120},
                                                  {x * x % 90 + 60, y * 7 % 120 + 60, (x + y) % 30 + 100}};
            for (const int value : colours[part]) cloth.push_back(std::uint8_t(value));
        }
    const TempFolder folder;
    const Restore there(Assets::made, std::string(folder / ""));
    Hour hour = Plain();
    hour.lampLight = One * 0.5f;    // the fourth part of a lightmap
    Theatre::Pixels plain;
    std::size_t memory = 0;
    for (const char* how : {"plain", "packed", "as it was kept"}) {
        SCOPED_TRACE(how);
        Theatre stage(hour);
        OPEN(stage);
        stage.picture.SetProfile({.packed = !plain.empty()});
        stage.camera->object.SetPlace({{0, 0, -2}, {}});
        SavePicture(stage.folder / "cloth.png", Size, Size, cloth);
        stage.Add("cloth", {{{-2, -1, 0}, {0, 2, 0}, {2, 0, 0}, {1, 1, 1, 1}, *Files::Read(stage.folder / "cloth.png")}});
        std::filesystem::copy(std::string(CONTENT) + "/models/house/light/furnish-top.png", stage.folder / "light.png");
        stage.Add("wall", {{{0, -1, 0}, {0, 2, 0}, {2, 0, 0}}}).lightmap = 0;
        const auto light = Load<LightPicture>("light");
        Lightmaps::Of(stage.world).maps = {{light, light}};
        const Theatre::Pixels taken = stage.Take();
        if (plain.empty()) {
            plain = taken, memory = stage.picture.OnGpu().textures;
            continue;
        }
        EXPECT_LT(stage.picture.OnGpu().textures, memory);
        int off = 0, most = 0;
        for (std::size_t i = 0; i < taken.size(); i++) {
            const int apart = std::abs(taken[i] - plain[i]);
            off += apart, most = std::max(most, apart);
        }
        EXPECT_LT(double(off) / double(taken.size()), 0.8);
        EXPECT_LT(most, 55);
    }
    EXPECT_EQ(folder.Files(), 1u);
}

TEST(Picture, WhatChangesBeforeEyesThatHaveRestedShowsAtOnce)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    Model& wall = stage.Add("wall", {{{-1, -1, 2}, {0, 2, 0}, {2, 0, 0}, {0.2f, 0.2f, 0.2f, 1}}});
    const auto now = [&] {    // red or green; 0: nothing stands there
        for (int i = 0; i < 50; i++) stage.Play();
        const auto pixel = stage.At(stage.Take(), {0, 0, 2});
        return pixel[0] > pixel[1] + 50 ? 'r' : pixel[1] > pixel[0] + 50 ? 'g' : wall.Costs().draws ? '?' : '0';
    };
    EXPECT_EQ(now(), '?');
    wall.values.Set("_BaseColor", Colour{0, 1, 0, 1});
    EXPECT_EQ(now(), 'g');
    wall.hidden = true;
    stage.Play();
    EXPECT_EQ(wall.Costs().draws, 0u);
    wall.hidden = false;
    stage.Play();
    EXPECT_EQ(wall.Costs().draws, 1u);
    Model& before = stage.Add("before", {{{-1, -1, 1}, {0, 2, 0}, {2, 0, 0}, {0.9f, 0.1f, 0.1f, 1}}});
    EXPECT_EQ(now(), 'r');
    before.object.SetPosition({3, 0, 0});
    EXPECT_EQ(now(), 'g');
    wall.object.SetActive(false);
    EXPECT_EQ(now(), '0');
}

TEST(Picture, WhatComesIntoSightShowsAtOnce)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -5}, {}});
    Model& bar = stage.Add("bar", {{{0, -0.5f, 0}, {0, 1, 0}, {8, 0, 0}, {1, 0, 0, 1}}});
    const auto red = [&](Vec3 at, float yaw) {
        bar.object.SetPlace({at, Euler(0, yaw, 0)});
        const auto pixel = stage.At(stage.Take(), {0, 0, 0});
        return pixel[0] > pixel[1] * 2;
    };
    EXPECT_TRUE(red({-4, 0, 0}, 0));
    for (float x = -20; x > -24; x--) EXPECT_FALSE(red({x, 0, 0}, 0));
    EXPECT_TRUE(red({-4, 0, 0}, 0)) << "it has come from afar";
    EXPECT_FALSE(red({-6, 0, 0}, 180));
    EXPECT_FALSE(red({-6, 0, 0}, 170));
    EXPECT_TRUE(red({-6, 0, 0}, 0)) << "it has only turned";
}

TEST(Picture, WhatWasCarriedAboutOutOfSightShowsAtOnce)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -5}, {}});
    Model& bar = stage.Add("bar", {{{-0.2f, -0.2f, 0}, {0, 0.4f, 0}, {0.4f, 0, 0}}});
    Object &car = stage.world.Create("Car"), &other = stage.world.Create("Other");
    const struct {
        const char* name;
        Vec3 from, place;    // on it
        std::function<void()> comes;
    } ways[] = {{"with its carrier", {-40, 0, 0}, {}, [&] { car.SetPosition({}); }},
                {"by itself", {-40, 0, 0}, {}, [&] { bar.object.SetPosition({}); }},
                {"on another carrier", {-40, 0, 0}, {}, [&] { bar.object.SetParent(&other, false); }},
                {"as its carrier turns", {-9, 0, 0}, {-7, 0, 0}, [&] { car.SetRotation(Euler(0, 180, 0)); }}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        bar.object.SetParent(&car, false);
        bar.object.SetLocalPosition(way.place);
        for (int i = 0; i < 50; i++) {
            car.SetPosition(way.from - Right * 0.01f * float(i));
            stage.Play();
            EXPECT_FALSE(bar.Seen());
        }
        way.comes();
        stage.Play();
        EXPECT_TRUE(bar.Seen());
    }
}

TEST(Picture, WhatTookAnotherLookOutOfSightShowsIt)
{
    Theatre stage(Plain());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -5}, {}});
    const auto bar = [](Colour colour) { return Theatre::Square{{-0.2f, -0.2f, 0}, {0, 0.4f, 0}, {0.4f, 0, 0}, colour}; };
    Destroy(stage.Add("green", {bar({0, 1, 0, 1})}).object);
    Model& thing = stage.Add("red", {bar({1, 0, 0, 1})});
    for (int i = 0; i < 50; i++) {
        thing.object.SetPosition({-40 - 0.01f * float(i), 0, 0});
        stage.Play();
        if (i < 20) continue;
        thing.model = i % 2 ? "red" : "green";
        EXPECT_GT(thing.Bounds().half.x, 0) << "who asks for its size lets the old file go";
    }
    thing.model = "green";
    thing.object.SetPosition({});
    const auto pixel = stage.At(stage.Take(), {0, 0, 0});
    EXPECT_GT(pixel[1], pixel[0] * 2);
}

TEST(Picture, FineFacesAreMadeForThoseWhoComeNear)
{
    Theatre stage(Plain());
    OPEN(stage);
    Assets::folder = CONTENT;
    for (int i = 0; i < 5; i++) {
        auto& person = stage.world.Add<Skin>();
        person.model = "models/street/teacher";
        person.object.SetPosition({float(i) - 2, -1, 0});
    }
    const auto meshes = [&](float from) {
        stage.camera->object.SetPosition({0, 0, -from});
        EXPECT_GT(Bright(stage.At(stage.Take(), {0, 0, 0})), 0);
        return stage.picture.OnGpu().meshes;
    };
    const std::size_t far = meshes(25);
    EXPECT_GT(meshes(4), far * 5);
}
