#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "tests/ui/fixture/screen_world.h"
#include "tests/ui/fixture/drawing.h"

namespace Engine::Ui {

namespace {

constexpr int Width = 320, Height = 200;

/// Loose quads round a circle, as dials are built: each has four corners of its own.
class Dial final : public Graphic {
    void Fill(MeshMaker& mesh) override
    {
        for (int i = 0; i < 40; ++i) {
            const float a = float(i) * 0.1f, b = float(i + 1) * 0.1f;
            const Vec2 from{std::cos(a), std::sin(a)}, to{std::cos(b), std::sin(b)};
            const uint32_t first = mesh.Corner(from * 40, colour);
            for (const Vec2 at : {from * 70, to * 70, to * 40}) mesh.Corner(at, colour);
            if (i % 2) mesh.Triangle(first, first + 1, first + 2), mesh.Triangle(first + 2, first + 3, first);
            else mesh.Triangle(first + 2, first + 1, first), mesh.Triangle(first, first + 3, first + 2);
        }
    }
};

/// A plate whose inner rim shares its outline's corners.
class Plate final : public Graphic {
    void Fill(MeshMaker& mesh) override
    {
        const Area a = box.Local(), in = a.Shrunk(3);
        mesh.Quad(a, {}, colour);
        const uint32_t first = mesh.Corner(a.low, colour);
        for (const Vec2 at : {Vec2{a.high.x, a.low.y}, {in.high.x, in.low.y}, in.low}) mesh.Corner(at, colour);
        mesh.Triangle(first, first + 1, first + 2);
        mesh.Triangle(first, first + 2, first + 3);
    }
};

}

TEST(Picture, CoversExactlyItsShape)
{
    const double pi = std::numbers::pi;
    struct { const char* name; void (*make)(Box& group, Box& box); double area, slack; } cases[] = {
        {"plain box", [](Box&, Box& b) { b.Add<Picture>(); }, 100 * 60, 0.01},
        {"between pixels", [](Box&, Box& b) { b.Add<Picture>(), b.position = Vec2{10.3f, 7.6f}; }, 100 * 60, 30},
        {"turned", [](Box&, Box& b) { b.Add<Picture>(), b.turn = 33; }, 100 * 60, 30},
        {"round", [](Box&, Box& b) { b.extra = Vec2{100, 100}, b.Add<Picture>().radius = 50.f; }, pi * 2500, 30},
        {"none", [](Box&, Box& b) { b.Add<Picture>().sprite = SpriteRef(); }, 0, 0},
        {"three eighths", [](Box&, Box& b) {
             auto& picture = b.Add<Picture>();
             picture.way = Picture::Way::Radial;
             picture.share = 0.375f;
         }, 100 * 60 * 0.375, 15},
        {"faded twice", [](Box& g, Box& b) {
             b.Add<Picture>();
             g.Add<Fade>().alpha = b.Add<Fade>().alpha = 0.5f;
         }, 100 * 60 * 0.25, 20},
        {"faded alone", [](Box& g, Box& b) {
             b.Add<Picture>();
             auto& fade = b.Add<Fade>();
             g.Add<Fade>().alpha = fade.alpha = 0.5f;
             fade.alone = true;
         }, 100 * 60 * 0.5, 20},
        {"dial without seams", [](Box&, Box& b) { b.Add<Dial>(); }, 0.5 * 40 * std::sin(0.1) * (4900 - 1600), 12},
        {"rim on its own outline", [](Box&, Box& b) { b.Add<Plate>(), b.turn = 33; }, 100 * 60, 45},
        {"clipped", [](Box& g, Box& b) { b.Add<Picture>(), g.Pin({0.5f, 0.5f}, {}, {50, 50}).Add<Clip>(); }, 2500, 1},
        {"clipped to a disc in a disc", [](Box& g, Box& b) {
             g.Pin({0.5f, 0.5f}, {}, {60, 60}).Add<Clip>().radius = 30.f;
             b.Fill(10).Add<Clip>().radius = 20.f;
             b.New("Picture").Fill(-50).Add<Picture>();
         }, pi * 400, 12}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world({Width, Height});
        Box& group = world.NewCanvas().New("Group").Fill();
        c.make(group, group.New("Box").Pin({0.5f, 0.5f}, {}, {100, 60}));
        world.Next();
        const Drawing image(Width, Height);
        EXPECT_NEAR(image.White(), c.area, c.slack);
    }
}

TEST(Picture, StaysWhenOnlyItsPivotMoves)
{
    ScreenWorld world({Width, Height});
    Box& box = world.NewCanvas().New("Box").Pin({0, 0}, {20, 20}, {50, 30});
    box.Add<Picture>();
    world.Next();
    const Drawing before(Width, Height);
    box.pivot = Vec2{1, 1};
    box.position = Vec2{70, 50};
    world.Next();
    EXPECT_EQ(Drawing(Width, Height).pixels, before.pixels);
}

TEST(Picture, SlicesKeepTheirCorners)
{
    std::vector<uint8_t> frame;    // two pixels wide, round a hole
    for (int i = 0; i < 144; ++i) frame.push_back(i % 12 < 2 || i % 12 > 9 || i / 12 < 2 || i / 12 > 9 ? 255 : 0);
    const auto texture = std::make_shared<Texture>(Texture::Kind::Coverage, 12, 12, frame);
    const Sprite sprite{.texture = texture, .size = {12, 12}, .border = {{4, 4}, {4, 4}}};
    struct { const char* name; Picture::Way way; float finer; Vec2 size; double area; } cases[] = {
        {"sliced", Picture::Way::Sliced, 1, {90, 60}, 90 * 60 - 86 * 56},
        {"finer corners", Picture::Way::Sliced, 0.25f, {90, 60}, 90 * 60 - 74 * 44},
        {"too small for its corners", Picture::Way::Sliced, 0.25f, {10, 10}, 100 - 25},
        {"stretched", Picture::Way::Stretched, 1, {96, 96}, 96 * 96 - 64 * 64},
        {"keeps its proportions", Picture::Way::Whole, 1, {180, 96}, 96 * 96 - 64 * 64},
        {"tiled", Picture::Way::Tiled, 1, {24, 24}, 4 * (144 - 64)}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world({Width, Height});
        auto& picture = world.NewCanvas().New("Box").Pin({0, 0}, {20, 20}, c.size).Add<Picture>();
        picture.sprite = std::make_shared<Sprite>(sprite);
        picture.way = c.way;
        picture.finer = c.finer;
        world.Next();
        EXPECT_NEAR(Drawing(Width, Height).White(), c.area, 0.03 * c.area + 8);
    }
}

TEST(Picture, DrawsSignsInTheirOwnColours)
{
    const Colour white{1, 1, 1, 1}, blue{0.2f, 0.4f, 1, 1}, red{0.93f, 0.23f, 0.19f, 1}, none{0, 0, 0, 1};
    const struct { const char *sign, *where; Colour asked; Vec2 at; Colour seen; } cases[] = {
        {"drone-btn-rec", "the red dot", white, {0.5f, 0.5f}, red},
        {"drone-btn-rec", "the white ring around it", white, {0.5f, 0.06f}, white},
        {"drone-btn-rec", "the dot while pressed", {0.5f, 0.5f, 0.5f, 1}, {0.5f, 0.5f}, {0.465f, 0.115f, 0.095f, 1}},
        {"app-bank", "takes the colour that is asked for", blue, {0.5f, 0.245f}, blue},
        {"brake", "wider than high, so nothing above it", white, {0.5f, 0.88f}, none},
        {"brake", "its upper edge", white, {0.5f, 0.76f}, white}};
    const auto signs = std::make_shared<const Face>(Assets::folder + "/signs.ttf");
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.sign) + ": " + c.where);
        ScreenWorld world({Width, Height});
        auto& picture = world.NewCanvas().New("Box").Pin({0, 0}, {20, 20}, {100, 100}).Add<Picture>();
        picture.sprite = FindIcon(signs, c.sign);
        picture.colour = c.asked;
        world.Next();
        const Drawing image(Width, Height);
        const uint8_t* const seen = image.At(20 + int(c.at.x * 100), 20 + int(c.at.y * 100));
        const auto wanted = c.seen.Bytes();
        for (std::size_t i = 0; i < 3; i++) EXPECT_NEAR(seen[i], wanted[i], 3);
        EXPECT_EQ(Drawing::Draws(), 1);    // all layers lie with the letters
    }
}

TEST(Screens, KeepTheirLettersWhenTheAtlasGrows)
{
    ScreenWorld world({Width, Height});
    auto& quiet = world.NewCanvas().New("Quiet").Pin({0, 1}, {4, -4}, {300, 40}).Add<Label>();
    quiet.text = "वाह! Quiet text";
    world.Next();
    const Drawing before(Width, Height);
    const uint32_t layout = world.screens.atlas.Layout();
    Box& crowd = world.NewCanvas();
    for (float size = 20; size < 200; size += 4) {    // more than the largest atlas holds
        auto& label = crowd.New("Loud").Pin({0, 1}, {4, -60}, {9000, 300}).Add<Label>();
        label.text = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
        label.size = size;
        world.Next();
        Destroy(label.object);
        world.Next();
        ASSERT_EQ(Drawing(Width, Height).pixels, before.pixels) << size;
    }
    EXPECT_GT(world.screens.atlas.Layout(), layout + 4);
}

}
