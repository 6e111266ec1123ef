#include "engine/ui/groups.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/device_ui.h"
#include "tests/ui/fixture/drawing.h"
#include "tests/ui/fixture/screen_world.h"

using namespace Engine::Ui;
using namespace KelboGame;
using Engine::Key, Engine::Object, Engine::PointerStep, Engine::Texture, Engine::TextureRef;

TEST(ScrollView, MovesWithTheFingerAndGlidesOn)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& content = kit.Scroll(world.NewCanvas(), "List", {0, 0, 300, 200});
    auto& view = *content.Outer()->Outer()->Get<ScrollView>();
    int clicks = 0;
    for (int i = 0; i < 20; ++i) kit.Button(kit.Row(content, "Row", 300, 60), "Go", {0, 0, 200, 60}, [&] { ++clicks; });
    auto& slider = kit.Slider(kit.Row(content, "Sound", 300, 60), "Sound", 0, 0, 200, 0, {});
    EXPECT_EQ(view.Furthest(), 21 * 68 - 8 - 200);

    world.Press({100, 600});
    world.Move({100, 640});
    EXPECT_EQ(view.Place(), 40);    // all the way from the press, not from the threshold
    world.Lift({100, 640});
    EXPECT_EQ(clicks, 0);
    world.Next(300);
    EXPECT_GT(view.Place(), 45);
    const float rested = view.Place();
    world.Next();
    EXPECT_EQ(view.Place(), rested);

    world.Tap({100, 600});
    EXPECT_EQ(clicks, 1);
    world.input.FeedMouse({100, 600});
    world.input.FeedWheel(-1000);
    world.Next();
    EXPECT_EQ(view.Place(), view.Furthest());    // held at its end

    const Vec2 handle = world.Centre(slider.box);
    world.Press(handle);
    world.Move(handle + Vec2{40, 60});
    EXPECT_GT(slider.value, 0.6f);    // a slider keeps the finger, the list stands
    EXPECT_EQ(view.Place(), view.Furthest());
}

TEST(ScrollView, AQuickFlickGlidesAtAnyRate)
{
    const auto glide = [](double rate) {
        ScreenWorld world;
        DeviceUI kit(nullptr);
        Box& content = kit.Scroll(world.NewCanvas(), "List", {0, 0, 300, 200});
        for (int i = 0; i < 100; ++i) kit.Row(content, "Row", 300, 60);
        auto& view = *content.Outer()->Outer()->Get<ScrollView>();
        constexpr int Steps = 6;    // of the finger, 120 a second
        int step = 0;
        for (double end = 1 / rate; end < 4; end += 1 / rate) {
            for (; step <= Steps && step < end * 120; ++step) {
                const auto kind = step == 0 ? PointerStep::Kind::Pressed : step < Steps ? PointerStep::Kind::Moved : PointerStep::Kind::Lifted;
                world.input.FeedTouch(1, kind, {100, 540 + 30.f * float(std::min(step, Steps - 1))});
            }
            world.Step(1 / rate);
        }
        return view.Place();
    };
    const float usual = glide(60);
    EXPECT_GT(usual, 400);
    for (const double rate : {30, 20, 12}) EXPECT_NEAR(glide(rate) / usual, 1, 0.3) << rate << " frames a second";
}

TEST(Control, OnlyPlayersCallBack)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& root = world.NewCanvas();
    std::vector<float> heard;
    auto& slider = kit.Slider(root, "Sound", 0, 0, 222, 0.5f, [&](float v) { heard.push_back(v); });
    auto& toggle = kit.Toggle(root, "Light", 0, 100, 300, true, [&](bool on) { heard.push_back(on ? 1 : -1); });
    slider.value = 0.8f;
    toggle.on = false;
    EXPECT_TRUE(heard.empty());
    world.Next(12);
    EXPECT_FALSE(toggle.mark->IsEnabled());
    EXPECT_EQ(toggle.thumb.box->position, toggle.thumb.off);

    world.Tap({61, 705});    // anywhere in its box
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NEAR(heard[0], 0.25f, 0.001f);
    const Vec2 track = world.Centre(toggle.box);
    world.Tap(track);
    world.screens.focus.Set(&toggle);
    world.input.Feed(Key::Enter, true);
    world.Next();
    world.Next();    // held: no second press
    EXPECT_EQ(heard, (std::vector<float>{heard[0], 1, -1}));
    toggle.SetUsable(false);
    world.Tap(track);
    EXPECT_EQ(heard.size(), 3u);
}

TEST(Focus, MovesByItsLinksAndEndsWithItsPage)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& page = world.NewCanvas().New("Page").Fill();
    std::string pressed;
    auto& upper = kit.Button(page, "Upper", {0, 0, 100, 40}, [&] { pressed += "upper "; });
    auto& lower = kit.Button(page, "Lower", {0, 50, 100, 40}, [&] { pressed += "lower "; });
    upper.down = &lower;
    lower.up = &upper;
    world.Tap(lower.box);    // a tap gives no focus: a jump must not press it again
    world.Type(Key::PadSouth);
    EXPECT_EQ(pressed, "lower ");
    world.screens.focus.Set(&upper);
    for (const Key key : {Key::PadSouth, Key::Down, Key::Enter, Key::Down, Key::PadUp, Key::PadSouth})
        world.Type(key);
    EXPECT_EQ(pressed, "lower upper lower upper ");
    world.input.FeedStick({0, -0.8f});
    world.Next(3);
    EXPECT_EQ(world.screens.focus.On(), &lower);
    EXPECT_TRUE(world.screens.focus.Below(page.object));
    page.object.SetActive(false);
    EXPECT_EQ(world.screens.focus.On(), nullptr);
}

TEST(Control, ShowsItsStateAtOnceWhenNewAndBlendsLater)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& group = world.NewCanvas().New("Group").Fill();
    auto& fade = group.Add<Fade>();
    fade.usable = false;
    auto& button = kit.Button(group, "Go", {0, 0, 100, 40}, {});
    const auto red = [&] { return button.target->Tinted().r; };
    world.Next();
    EXPECT_EQ(red(), button.tints.disabled.r);
    fade.usable = true;
    world.Next();
    EXPECT_GT(red(), button.tints.disabled.r);
    EXPECT_LT(red(), 1);
    world.Next(6);
    EXPECT_EQ(red(), 1);
}

TEST(Screens, ShowThePageThatAClickHasBuilt)
{
    DeviceUI kit(nullptr);
    const auto fill = [&](Box& page) {
        for (int i = 0; i < 100; ++i) {
            const Colour colour{0.1f, 0.5f, float(i) / 100, 1};
            kit.Button(page, "New " + std::to_string(i), {float(i % 4) * 80, float(i / 4) * 8, 76, 30}, {}, colour);
        }
    };
    ScreenWorld world({320, 200});
    Box& page = world.NewCanvas().New("Page").Fill();
    int clicks = 0;
    kit.Button(page, "Old", {0, 0, 300, 180}, [&, kept = std::string("long enough to be stored elsewhere")] {
        DeviceUI::Clear(page);
        fill(page);
        ++clicks;
        EXPECT_EQ(kept, "long enough to be stored elsewhere");
    });
    world.Tap({100, 100});
    const Drawing rebuilt(320, 200);
    world.Next();
    EXPECT_EQ(clicks, 1);

    Destroy(page.OnCanvas()->object);
    world.Next();
    EXPECT_EQ(Drawing(320, 200).White(), 0);
    fill(world.NewCanvas().New("Page").Fill());
    world.Next();
    EXPECT_EQ(Drawing(320, 200).pixels, rebuilt.pixels);    // nothing old in that same frame
}

TEST(DeviceUI, GivesWideButtonsTheIconOfTheirLabel)
{
    struct {
        const char* name;
        const char* label;
        float width;
        Colour colour;
        const char* icon;
        DeviceUI::Place text;
        float least;
    } cases[] = {{"too narrow", "Save", 89, {0, 0, 1, 1}, nullptr, {4, 0, 81, 40}, 0},
                 {"wide enough", "Save", 90, {0, 0, 1, 1}, "save", {42, 0, 40, 40}, 12},
                 {"no such command", "save", 200, {0, 0, 1, 1}, nullptr, {8, 0, 184, 40}, 0},
                 {"dark on a light panel, whatever the theme", "Reset", 120, {1, 0.8f, 0.3f, 1}, "rotate-ccw",
                  {42, 0, 70, 40}, 12}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        DeviceUI kit(nullptr);
        kit.Theme(true);
        Box& button = kit.Button(world.NewCanvas(), c.label, {0, 0, c.width, 40}, {}, c.colour).box;
        const auto& text = *button.object.Child(c.label)->Get<Label>();
        EXPECT_EQ(text.box.position(), (Vec2{c.text.x, -c.text.y}));
        EXPECT_EQ(text.box.Size(), (Vec2{c.text.w, c.text.h}));
        EXPECT_EQ(text.size, 17);
        EXPECT_EQ(text.least, c.least);
        EXPECT_EQ(text.wraps, !c.icon);
        EXPECT_EQ(text.colour, c.colour.r > 0.5f ? (Colour{0.09f, 0.11f, 0.14f, 1}) : Colour{});
        ASSERT_EQ(button.object.Children().size(), c.icon ? 2u : 1u);
        if (c.icon) {
            const Object& icon = *button.object.Child(c.icon);
            EXPECT_EQ(icon.Get<Box>()->position(), (Vec2{12, -9}));
            EXPECT_TRUE(icon.Get<Picture>()->sprite().value());
        }
    }
}

TEST(DeviceUI, TellsWhatTheMouseIsOver)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& root = world.NewCanvas();
    std::string told;
    kit.Symbol(root, "Search", "search", {0, 0, 40, 40}, [&] { told += "clicked "; }, {});
    kit.Hint = [&](std::string_view text) { told += "<" + std::string(text) + "> "; };    // set after building
    kit.Click = [&] { told += "click "; };
    world.input.FeedMouse({20, 700});
    world.input.FeedMouse(PointerStep::MouseLeft, true);
    world.input.FeedMouse(PointerStep::MouseLeft, false);
    world.input.FeedMouse({200, 200});
    world.Next();
    EXPECT_EQ(told, "<Search> click clicked <> ");
}

TEST(DeviceUI, FitsPicturesIntoTheirPlace)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    Box& root = world.NewCanvas();
    const auto wide = std::make_shared<Texture>(Texture::Kind::Coverage, 8, 4);
    struct {
        const char* name;
        TextureRef texture;
        Vec2 at, size;
    } cases[] = {{"twice as wide as high", wide, {10, -45}, {100, 50}}, {"none", nullptr, {10, -20}, {100, 100}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Box& picture = kit.PictureFit(root, c.texture, {10, 20, 100, 100}).box;
        EXPECT_EQ(picture.position(), c.at);
        EXPECT_EQ(picture.Size(), c.size);
    }
}

TEST(DeviceUI, LooksForAMissingIconOnce)
{
    ScreenWorld world;
    auto& art = world.Add<DeviceArt>();
    EXPECT_TRUE(art.Icon("home"));
    EXPECT_TRUE(art.Icon("house"));
    EXPECT_FALSE(art.Icon("no-such-icon"));
    DeviceUI kit(art);
    auto& icon = kit.Icon(world.NewCanvas(), "no-such-icon", 0, 0, 300);
    icon.colour = Colour{};
    world.Next();
    EXPECT_EQ(Drawing(320, 720).White(), 0);    // no white square in its place
}

TEST(ArcadePanel, CutsItsCorners)
{
    struct {
        const char* name;
        Vec2 size;
        float cut;
    } cases[] = {{"large", {200, 100}, 12}, {"low", {200, 40}, 8}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        auto& panel = world.NewCanvas().New("Panel").Pin({0, 0}, {10, 10}, c.size).Add<ArcadePanel>();
        panel.edge = Colour{1, 1, 1, 0};
        world.Next();
        EXPECT_NEAR(Drawing(320, 200).White(), c.size.x * c.size.y - 2 * c.cut * c.cut, 4);
        panel.colour = Colour{0, 0, 0, 1};
        panel.edge = Colour{};
        world.Next();
        const float slope = c.cut * std::numbers::sqrt2_v<float>;
        const float around = 2 * (c.size.x + c.size.y - 4 * c.cut) + 4 * slope;
        EXPECT_NEAR(Drawing(320, 200).White(), 1.5f * around, 25);    // a thin rim
    }
}

TEST(DeviceCommitOnRelease, KeepsOnlyTheLastValue)
{
    ScreenWorld world;
    DeviceUI kit(nullptr);
    float shown = 0, saved = 0;
    int saves = 0;
    auto& slider = kit.Slider(world.NewCanvas(), "Volume", 0, 0, 222, 0, [&](float value) { shown = value; });
    slider.box.Add<DeviceCommitOnRelease>().commit = [&] { saved = shown, saves++; };
    world.Press({61, 705});
    world.Move({111, 705});
    EXPECT_NEAR(shown, 0.5f, 0.001f);
    EXPECT_EQ(saves, 0);
    world.Lift({111, 705});
    EXPECT_EQ(saves, 1);
    EXPECT_EQ(saved, shown);
}
