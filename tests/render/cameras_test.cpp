#include "engine/core/log.h"
#include "engine/render/board.h"
#include "engine/render/interior.h"
#include "engine/render/overlay.h"
#include "tests/render/theatre.h"

#include <chrono>

using namespace Engine;
using namespace Engine::Render;

namespace {

using Pixel = std::array<int, 3>;

int Bright(Pixel pixel) { return pixel[0] + pixel[1] + pixel[2]; }
bool Red(Pixel p) { return p[0] > p[1] + 50; }
bool Green(Pixel p) { return p[1] > p[0] + 50; }

/// A stage with a second camera, which looks the same way, and an owner who hides things from it.
class Cameras : public testing::Test {
protected:
    static constexpr int Width = 120, Height = 160;

    static Hour Plain()
    {
        Hour hour;
        hour.toSun = Normal(Vec3{-0.3f, 1, -0.2f});
        hour.sunLight = One * 0.6f;
        hour.outdoorsAbove = hour.outdoorsBelow = One * 0.2f;
        hour.fogShare = 0;
        return hour;
    }

    void SetUp() override
    {
        if (!stage.Opens()) GTEST_SKIP() << "there is no display";
        lens.target = std::make_shared<Texture>(Texture::Kind::Live, Width, Height);
        stage.picture.Before.Add<&Owner::Hide>(owner);
        stage.picture.After.Add<&Owner::Show>(owner);
    }

    void Stand(const Place& place)
    {
        for (Camera* camera : {stage.camera, &lens}) camera->object.SetPlace(place);
    }
    Pixel Shown(Camera& by, Vec3 point)
    {
        const SnapshotRef snapshot = by.ReadNow();
        const Vec3 seen = by.ToView(point);
        const int x = int(seen.x * float(snapshot->width)), y = int((1 - seen.y) * float(snapshot->height));
        const std::uint8_t* p = &snapshot->pixels.at(std::size_t(y * snapshot->width + x) * 3);
        return {p[0], p[1], p[2]};
    }
    Pixel OnScreen(Vec3 point) { return stage.At(stage.picture.Read(), point); }
    void Step() { stage.world.Step(TestWorld::Frame); }

    struct Owner : Component {
        Ref<Model> thing;    // that `lens` doesn't see
        Ref<Camera> lens;
        std::vector<std::string> heard;
        bool breaks = false;

        void Hide(Camera& camera)
        {
            heard.push_back("before " + std::to_string(camera.depth));
            if (thing && &camera == lens.Get()) thing->hidden = true;
            if (breaks) throw std::runtime_error("broken");
        }
        void Show(Camera& camera)
        {
            heard.push_back("after " + std::to_string(camera.depth));
            if (thing) thing->hidden = false;
        }
        FIELDS(Owner)
    };

    Theatre stage{Plain()};
    Camera& lens = stage.world.Add<Camera>();
    Owner& owner = stage.world.Add<Owner>();
};

}

TEST_F(Cameras, EachSeesWhatItsOwnerLetsItSee)
{
    Stand({{0, 7, -7}, Euler(45, 0, 0)});
    stage.Add("ground", {{{-20, 0, -20}, {0, 0, 40}, {40, 0, 0}, {0.1f, 0.6f, 0.1f, 1}}});
    Model& roof = stage.Add("roof", {{{-1, 2, -1}, {2, 0, 0}, {0, 0, 2}, {1, 0, 0, 1}}, {{-1, 2, -1}, {0, 0, 2}, {2, 0, 0}, {1, 0, 0, 1}}});
    Camera& other = stage.world.Add<Camera>();
    other.CopyFrom(lens);
    other.target = std::make_shared<Texture>(Texture::Kind::Live, Height, Width);
    other.object.SetPlace(lens.object.WorldPlace());
    lens.depth = 2, other.depth = 1, stage.camera->depth = -5;
    owner.thing = roof, owner.lens = lens;
    const Vec3 middle{0, 2, 0}, shaded{0.6f, 0, 0.4f}, lit{-2.5f, 0, 0};
    stage.Take();    // the models have come
    for (int i = 0; i < 3; i++) {
        Step();
        EXPECT_TRUE(Green(Shown(lens, middle)));
        EXPECT_NEAR(Bright(Shown(lens, shaded)), Bright(Shown(lens, lit)), 9) << "its shadow shows";
        EXPECT_TRUE(Red(Shown(other, middle)));
        EXPECT_LT(Bright(Shown(other, shaded)) * 1.4f, Bright(Shown(other, lit)));
        EXPECT_TRUE(Red(OnScreen(middle)));
        EXPECT_LT(Bright(OnScreen(shaded)) * 1.4f, Bright(OnScreen(lit)));
        EXPECT_FALSE(roof.hidden);
    }
    owner.heard.clear(), owner.breaks = true;
    Log::sink = [](Log::Level, const std::string&) {};
    Step();
    Log::sink = nullptr;
    EXPECT_EQ(owner.heard, (std::vector<std::string>{"before 1", "after 1", "before 2", "after 2", "before -5", "after -5"}));
}

TEST_F(Cameras, APictureThatIsDueIsDrawnThoughTheScreensIsSkipped)
{
    Stand({{0, 0, -4}, {}});
    Model& wall = stage.Add("wall", {{{-9, -9, 0}, {0, 18, 0}, {18, 0, 0}, {0, 0, 0, 1}}});
    stage.picture.draws = false;
    std::vector<SnapshotRef> taken;
    for (int i = 0; i < 6; i++) {    // asked for at a frame's end, and looked at some frames later
        wall.values.Set("_EmissionColor", i % 2 ? Colour{1, 0, 0, 1} : Colour{0, 1, 0, 1});
        Step();
        taken.push_back(lens.Read());
        EXPECT_EQ(taken.back()->width, Width);
    }
    const auto late = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!taken.back()->Here() && std::chrono::steady_clock::now() < late) Step();
    for (std::size_t i = 0; i < taken.size(); i++) {
        ASSERT_TRUE(taken[i]->Here());
        const std::uint8_t* p = &taken[i]->pixels[taken[i]->pixels.size() / 6 * 3];
        EXPECT_TRUE((i % 2 ? Red : Green)({p[0], p[1], p[2]})) << i;
    }
    EXPECT_EQ(stage.picture.Last().drawn, 0u);

    wall.values.Set("_EmissionColor", Colour{1, 0, 0, 1});
    Step();
    EXPECT_TRUE(Red(Shown(lens, {})));
    wall.values.Clear();
    EXPECT_TRUE(Red(Shown(lens, {}))) << "in mid-frame the last complete picture counts";
    lens.SetEnabled(false);
    EXPECT_TRUE(lens.Draw());
    EXPECT_FALSE(Red(Shown(lens, {}))) << "unless another one is drawn";
}

TEST_F(Cameras, LivePicturesShowOnScreensAndBoards)
{
    stage.camera->object.SetPlace({{50, 0, -2}, {}});
    lens.object.SetPlace({{0, 0, -4}, {}});
    lens.SetEnabled(false);
    stage.Add("left and right", {{{-9, 0, 0}, {0, 9, 0}, {9, 0, 0}, {1, 0, 0, 1}}, {{0, 0, 0}, {0, 9, 0}, {9, 0, 0}, {0, 1, 0, 1}},
                                 {{-9, -9, 0}, {0, 9, 0}, {18, 0, 0}, {0, 0, 0, 1}}});
    Board& board = stage.world.Add<Board>();
    board.object.SetPosition({50, 0, 0});
    board.size = {2, 1}, board.texture = lens.target;
    const OverlayVertex corners[] = {{{0, 0}, {0, 0}, ~0u}, {{20, 0}, {1, 0}, ~0u}, {{0, 20}, {0, 1}, ~0u}, {{20, 20}, {1, 1}, ~0u}};
    const std::uint32_t order[] = {0, 1, 2, 2, 1, 3};
    const OverlayBatch batch{lens.target, {}, 0, 6};
    ShowOverlay(1, 0, corners, order, {&batch, 1});
    const auto look = [&](int right, int up) {
        Step();
        const auto pixels = stage.picture.Read();
        const Pixel onBoard = stage.At(pixels, Vec3{50 + float(right) * 0.5f, float(up) * 0.25f, 0});
        const Pixel onScreen = Theatre::At(pixels, 10 + right * 5, Theatre::Height - 11 - up * 5);
        return std::pair{onBoard, onScreen};
    };
    const Pixel black{};
    EXPECT_EQ(look(-1, 1), (std::pair{black, black})) << "before the first picture";
    lens.Draw();
    struct { int right, up; bool (*is)(Pixel); } cases[] = {{-1, 1, Red}, {1, 1, Green}};
    for (const auto& c : cases) {
        const auto [onBoard, onScreen] = look(c.right, c.up);
        EXPECT_TRUE(c.is(onBoard) && c.is(onScreen)) << c.right;
    }
    EXPECT_LT(Bright(look(-1, -1).first), 100);
    board.hidden = true;
    EXPECT_FALSE(Red(look(-1, 1).first));
    ShowOverlay(1, 0, {}, {}, {});
}

TEST_F(Cameras, WhoIsFarOffHasShadowsAroundHim)
{
    stage.picture.SetProfile({.shadowDistance = 24, .cascades = 1, .shadowMap = 1024});
    stage.Add("ground", {{{-300, 0, -300}, {0, 0, 600}, {600, 0, 0}}});
    Model& roof = stage.Add("roof", {{{-1, 2, -1}, {2, 0, 0}, {0, 0, 2}}});
    stage.camera->object.SetPlace({{0, 7, -7}, Euler(45, 0, 0)});
    stage.Take();    // which waits for the models
    for (const float away : {0.f, 120.f, 5.f}) {
        roof.object.SetPosition({away, 0, 0});
        lens.object.SetPlace({{away, 7, -7}, Euler(45, 0, 0)});
        for (int i = 0; i < 3; i++) Step();    // who has moved casts from the next picture on
        EXPECT_LT(Bright(Shown(lens, {away + 0.6f, 0, 0.4f})) * 1.4f, Bright(Shown(lens, {away - 2.5f, 0, 0}))) << away;
        const bool shaded = Bright(OnScreen({0.6f, 0, 0.4f})) * 1.4f < Bright(OnScreen({-2.5f, 0, 0}));
        EXPECT_EQ(shaded, away == 0) << away;
    }
}

TEST_F(Cameras, InTwoBuildingsSeeTheirRoomsAndNothingBehindWalls)
{
    std::vector<Interior*> interiors;
    std::vector<Model*> halls;
    for (const float x : {0.f, 40.f}) {
        Rooms rooms;
        rooms.rooms = {{"hall", {{{x, -0.1f, 0}, {x + 10, 4, 10}}}}};
        rooms.openings = {{{x + 2, 0, -0.12f}, {x + 8, 3, -0.08f}}};
        interiors.push_back(&stage.world.Add<Interior>());
        interiors.back()->rooms = Asset<Rooms>(rooms);
        const Colour paint = x > 0 ? Colour{0, 1, 0, 1} : Colour{1, 0, 0, 1};
        halls.push_back(&stage.Add(x > 0 ? "green" : "red", {{{x, 0, 9.9f}, {0, 4, 0}, {10, 0, 0}, paint}}));
    }
    Model& street = stage.Add("street", {{{-30, 0, 14}, {0, 9, 0}, {59, 0, 0}}});
    Model& bus = stage.Add("bus", {{{0, 0, 0}, {0, 0.5f, 0}, {8, 0, 0}}});
    stage.Take();
    bus.object.SetPosition({1, 0, 7});    // into the first hall
    const auto look = [&] {
        stage.Take();
        Step();
        return std::pair{Red(OnScreen({5, 1, 9.9f})), Green(Shown(lens, {45, 1, 9.9f}))};
    };
    lens.object.SetPlace({{45, 1, 4}, {}});
    struct { const char* name; Vec3 eye; bool first, hall, street; } cases[] = {
        {"from the first hall's door", {5, 1, 1}, true, true, false},
        {"from the street before it", {5, 1, -6}, true, true, true},
        {"past its corner", {-6, 1, -3}, true, false, true},
        {"once it has no rooms any more", {5, 1, 1}, false, true, true},
        {"and when it has them again", {5, 1, 1}, true, true, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        stage.camera->object.SetPlace({c.eye, {}});
        interiors[0]->SetEnabled(c.first);
        EXPECT_EQ(look(), (std::pair{c.hall, true}));
        EXPECT_EQ(halls[0]->Seen(), c.hall);
        EXPECT_EQ(bus.Seen(), c.hall);
        EXPECT_EQ(street.Seen(), c.street);
    }
}
