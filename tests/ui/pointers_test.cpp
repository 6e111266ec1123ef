#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "tests/ui/fixture/screen_world.h"

namespace Engine::Ui {

namespace {

std::string told;

struct Notes : Component {
    void Note(const char* what) const { told += (told.empty() ? "" : " ") + object.name + "." + what; }
};
struct Hovered final : Notes, HoverHandler {
    void Entered(const Pointer&) override { Note("Entered"); }
    void Left(const Pointer&) override { Note("Left"); }
};
struct Pedal final : Notes, PressHandler, SlideHandler {
    Ref<Object> next;
    bool SlidesTo(const Object& to) const override { return next.Get() == &to; }
    void Pressed(const Pointer&) override { Note("Pressed"); }
    void Released(const Pointer&) override { Note("Released"); }
    void Cancelled(const Pointer&) override { Note("Cancelled"); }
    void Disabled() override { Note("Disabled"); }
};
struct Stick final : Component, PressHandler, HoldHandler {
    float pushed = -1;    // pixels to the right; none: nobody has it
    bool inherits = true;
    void Holds(const Pointer& finger) override { pushed = finger.at.x - finger.pressedAt.x; }
    bool Inherits() const override { return inherits; }
    void Released(const Pointer&) override { pushed = -1; }
    void Cancelled(const Pointer&) override { pushed = -1; }
};
struct Clicks final : Notes, ClickHandler {
    void Clicked(const Pointer&) override { Note("Clicked"); }
};
struct Pad final : Notes, DragHandler {
    bool atOnce = false, wants = true;
    bool Drags(const Pointer&) const override { return wants; }
    void MayDrag(Pointer& pointer) override { pointer.threshold = !atOnce; }
    void DragBegan(const Pointer&) override { Note("DragBegan"); }
    void DragEnded(const Pointer&) override { Note("DragEnded"); }
};

Box& Panel(Box& parent, std::string_view name, Vec2 at, Vec2 size)
{
    Box& box = parent.New(name).Pin({0, 0}, at, size);
    box.Add<Picture>();
    return box;
}

}

TEST(Pointers, TellAFingersStoryInOrder)
{
    // A tile that takes everything lies on a sheet that drags; a button on the sheet only takes presses and clicks.
    struct { const char* name; bool atOnce; std::vector<Vec2> way; const char* heard; } cases[] = {
        {"tap", false, {{50, 50}, {50, 50}}, "tile.Entered tile.Pressed tile.Released tile.Clicked tile.Left"},
        {"a little way is still a tap", false, {{50, 50}, {57.9f, 50}},
         "tile.Entered tile.Pressed tile.Released tile.Clicked tile.Left"},
        {"without a threshold", true, {{50, 50}, {51, 50}},
         "tile.Entered tile.Pressed tile.DragBegan tile.Released tile.Clicked tile.DragEnded tile.Left"},
        {"drag within the tile", false, {{50, 50}, {80, 50}},
         "tile.Entered tile.Pressed tile.DragBegan tile.Released tile.Clicked tile.DragEnded tile.Left"},
        {"slide off", false, {{50, 50}, {500, 500}},
         "tile.Entered tile.Pressed tile.Left tile.DragBegan tile.Released tile.DragEnded"},
        {"the sheet takes the finger over", false, {{150, 50}, {170, 50}},
         "button.Pressed button.Cancelled sheet.DragBegan sheet.DragEnded"},
        {"the sheet leaves a tap alone", false, {{150, 50}, {155, 50}},
         "button.Pressed button.Released button.Clicked"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& sheet = Panel(world.NewCanvas(), "sheet", {}, {300, 100});
        sheet.Add<Pad>();
        Box& tile = Panel(sheet, "tile", {}, {100, 100});
        tile.Add<Hovered>(), tile.Add<Pedal>(), tile.Add<Clicks>();
        tile.Add<Pad>().atOnce = c.atOnce;
        Box& button = Panel(sheet, "button", {100, 0}, {100, 100});
        button.Add<Pedal>(), button.Add<Clicks>();
        told.clear();
        world.Press(c.way[0]);
        if (!(c.way[1] == c.way[0])) world.Move(c.way[1]);
        world.Lift(c.way[1]);
        EXPECT_EQ(told, c.heard);
    }
}

TEST(Pointers, ALoneButtonLeavesASlidingFingerToWhatLiesBehind)
{
    struct { const char* name; Vec2 to; void (*change)(Box& panel, Pad& pad); const char* heard; } cases[] = {
        {"a hurried tap", {365, 350}, nullptr, "button.Pressed button.Released button.Clicked"},
        {"a swipe that ends on it", {390, 350}, nullptr, "button.Pressed button.Cancelled pad.DragBegan pad.DragEnded"},
        {"its panel is in front of the pad", {390, 350},
         [](Box& panel, Pad&) { panel.Add<Picture>(); }, "button.Pressed button.Released button.Clicked"},
        {"the pad doesn't want it", {390, 350},
         [](Box&, Pad& pad) { pad.wants = false; }, "button.Pressed button.Released button.Clicked"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        auto& pad = Panel(world.NewCanvas(), "pad", {}, {1280, 720}).Add<Pad>();
        Box& panel = world.NewCanvas(Fit::Pixels(1), 1).New("panel").Pin({0, 0}, {300, 300}, {200, 100});
        Box& button = Panel(panel, "button", {}, {100, 100});
        button.Add<Pedal>(), button.Add<Clicks>();
        if (c.change) c.change(panel, pad);
        told.clear();
        world.Press({350, 350});
        world.Move(c.to);
        world.Lift(c.to);
        EXPECT_EQ(told, c.heard);
    }
}

TEST(Pointers, AFingerSlidesFromKeyToKeyWhereTheyPassItOn)
{
    ScreenWorld world;
    Box& root = world.NewCanvas();
    auto& left = Panel(root, "left", {}, {100, 100}).Add<Pedal>();
    auto& right = Panel(root, "right", {150, 0}, {100, 100}).Add<Pedal>();
    left.next = right.object, right.next = left.object;
    Panel(root, "other", {300, 0}, {100, 100}).Add<Pedal>();
    struct { const char* name; void (*play)(ScreenWorld&); const char* heard; } cases[] = {
        {"over the gap, back, and away",
         [](ScreenWorld& w) {
             w.Press({50, 50});
             for (const float x : {125.f, 200.f, 50.f, 350.f, 500.f}) w.Move({x, 50});
             w.Lift({500, 50});
         },
         "left.Pressed left.Released right.Pressed right.Released left.Pressed left.Released"},
        {"another finger is there, until it lifts",
         [](ScreenWorld& w) {
             w.Press({50, 50}, 1), w.Press({200, 50}, 2);
             w.Move({190, 50}, 1);
             w.Lift({200, 50}, 2);
             w.Move({191, 50}, 1), w.Lift({191, 50}, 1);
         },
         "left.Pressed right.Pressed right.Released left.Released right.Pressed right.Released"},
        {"the one it has left is free",
         [](ScreenWorld& w) {
             w.Press({50, 50}, 1), w.Move({200, 50}, 1);
             w.Press({50, 50}, 2), w.Lift({50, 50}, 2);
             w.Lift({200, 50}, 1);
         },
         "left.Pressed left.Released right.Pressed left.Pressed left.Released right.Released"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        told.clear();
        c.play(world);
        EXPECT_EQ(told, c.heard);
    }
}

TEST(Pointers, AStickHasTheFingerThatLiesOnItAsSoonAsItCan)
{
    constexpr int Mouse = PointerStep::MouseLeft;
    struct { const char* name; int finger; void (*before)(Object& stick, Object& front); void (*after)(Object& stick, Object& front); float pushed; } cases[] = {
        {"it comes later", 1, [](Object& stick, Object&) { stick.SetActive(false); }, [](Object& stick, Object&) { stick.SetActive(true); }, 20},
        {"a page goes that lay in front", 1, [](Object&, Object& front) { front.SetActive(true); }, [](Object&, Object& front) { front.SetActive(false); }, 20},
        {"a button goes that he had pressed", 1, [](Object&, Object& front) { front.SetActive(true), front.Add<Button>(); }, [](Object&, Object& front) { front.SetActive(false); }, -1},
        {"it was away for a while", 1, nullptr, [](Object& stick, Object&) { stick.SetActive(false), stick.SetActive(true); }, 20},
        {"another one has taken its place", 1, nullptr, [](Object& stick, Object& front) { front.Add<Stick>(), front.SetActive(true), stick.SetActive(false); }, 0},
        {"a pedal has taken its place", 1, nullptr, [](Object& stick, Object& front) { front.Add<Stick>().inherits = false, front.SetActive(true), stick.SetActive(false); }, -1},
        {"all was let go", 1, nullptr, [](Object& stick, Object&) { stick.world.Use<Input>().LetGo(); }, -1},
        {"a mouse that turns the view", Mouse, [](Object& stick, Object&) { stick.SetActive(false); }, [](Object& stick, Object&) { stick.SetActive(true); }, -1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& root = world.NewCanvas();
        Object &stick = Panel(root, "stick", {}, {300, 100}).object, &front = Panel(root, "front", {}, {300, 100}).object;
        stick.Add<Stick>();
        front.SetActive(false);
        if (c.before) c.before(stick, front);
        world.Next();
        if (c.finger == Mouse) world.input.FeedMouse({50, 50}), world.input.FeedMouse(Mouse, true), world.Next(), world.input.FeedMouse({70, 50});
        else world.Press({50, 50}), world.Move({70, 50});
        c.after(stick, front);
        world.Next(2);
        const Stick* has = front.IsActive() ? front.Get<Stick>() : stick.Get<Stick>();
        EXPECT_EQ(has->pushed, c.pushed);
        if (c.finger != Mouse) world.Lift({70, 50});
        EXPECT_EQ(stick.Get<Stick>()->pushed, -1);
    }
}

TEST(Pointers, CancelWhatVanishesUnderAFinger)
{
    struct { const char* name; void (*end)(ScreenWorld&, Object& canvas); const char* heard; } cases[] = {
        {"canvas switched off", [](ScreenWorld&, Object& o) { o.SetActive(false); },
         "pedal.Pressed pedal.Cancelled pedal.Disabled"},
        {"canvas destroyed", [](ScreenWorld&, Object& o) { Destroy(o); },
         "pedal.Pressed pedal.Cancelled pedal.Disabled"},
        {"canvas no longer shown", [](ScreenWorld&, Object& o) { o.Get<Canvas>()->SetEnabled(false); },
         "pedal.Pressed pedal.Cancelled"},
        {"focus lost", [](ScreenWorld& w, Object&) { w.input.LoseFocus(); }, "pedal.Pressed pedal.Cancelled"},
        {"pressed elsewhere, and never lifted", [](ScreenWorld& w, Object&) { w.Press({500, 500}); }, "pedal.Pressed pedal.Cancelled"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& root = world.NewCanvas();
        Panel(root, "pedal", {}, {100, 100}).Add<Pedal>();
        told.clear();
        world.Press({50, 50});
        c.end(world, root.object);
        world.Next();
        world.Move({60, 60});
        world.Lift({60, 60});
        EXPECT_EQ(told, c.heard);
    }
}

TEST(Pointers, EachControlFollowsItsOwnFinger)
{
    ScreenWorld world;
    Box& root = world.NewCanvas();
    Panel(root, "pedal", {}, {100, 100}).Add<Pedal>();
    Panel(root, "wheel", {200, 0}, {100, 100}).Add<Pedal>();
    told.clear();
    world.Press({50, 50}, 1);
    world.Press({250, 50}, 2);
    world.Press({60, 60}, 3);    // a second finger on the pedal
    world.Lift({60, 60}, 3);
    world.Move({600, 600}, 1);
    world.Lift({250, 50}, 2);
    world.Lift({600, 600}, 1);    // far away, yet the pedal comes up
    EXPECT_EQ(told, "pedal.Pressed wheel.Pressed wheel.Released pedal.Released");
}

TEST(Pointers, ReachWhatIsInFront)
{
    struct { const char* name; void (*change)(Box& group, Picture& veil); bool pedalHears; } cases[] = {
        {"an invisible veil still catches", [](Box&, Picture& v) { v.colour = Colour{0, 0, 0, 0}; }, false},
        {"a faded one too", [](Box&, Picture& v) { v.box.Add<Fade>().alpha = 0.f; }, false},
        {"a picture of none too", [](Box&, Picture& v) { v.sprite = SpriteRef(); }, false},
        {"not touchable", [](Box&, Picture& v) { v.touchable = false; }, true},
        {"open group", [](Box& g, Picture&) { g.Add<Fade>().blocks = false; }, true},
        {"component off", [](Box&, Picture& v) { v.SetEnabled(false); }, true},
        {"object off", [](Box& g, Picture&) { g.object.SetActive(false); }, true},
        {"canvas not touchable", [](Box& g, Picture&) { g.OnCanvas()->touchable = false; }, true},
        {"canvas moved behind", [](Box& g, Picture&) { g.OnCanvas()->order = 5; }, true},
        {"clipped away", [](Box& g, Picture&) { g.Pin({1, 1}, {}, {10, 10}).Add<Clip>(); }, true},
        {"cut corner", [](Box& g, Picture&) { g.Pin({0, 0}, {}, {400, 400}).Add<Clip>().radius = 200.f; }, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Panel(world.NewCanvas(Fit::Pixels(1), 36), "pedal", {}, {100, 100}).Add<Pedal>();
        Box& group = world.NewCanvas(Fit::Pixels(1), 190).New("Group").Fill();
        auto& veil = group.New("Veil").Pin({0, 0}, {}, {900, 700}).Add<Picture>();
        c.change(group, veil);
        told.clear();
        world.Press({20, 20});
        EXPECT_EQ(told == "pedal.Pressed", c.pedalHears) << told;
        EXPECT_TRUE(world.screens.pointers.Over(1));
    }
}

TEST(Pointers, LetTheMouseHoverAndClickWithItsLeftButton)
{
    ScreenWorld world;
    int clicks = 0;
    Box& go = Panel(world.NewCanvas(), "go", {0, 680}, {100, 40});
    go.Add<Button>().clicked = [&] { clicks++; };
    go.Add<Hovered>();
    told.clear();
    world.input.FeedMouse({50, 700});
    world.Next();
    EXPECT_EQ(told, "go.Entered");
    for (const int side : {PointerStep::MouseRight, PointerStep::MouseMiddle, PointerStep::MouseLeft}) {
        EXPECT_EQ(clicks, 0);
        world.input.FeedMouse(side, true);
        world.input.FeedMouse(side, false);    // within one frame
        world.Next();
    }
    EXPECT_EQ(clicks, 1);
    world.input.FeedMouse({500, 100});
    world.Next();
    EXPECT_EQ(told, "go.Entered go.Left");
}

TEST(Pointers, AListLeavesToOthersWhatItCantScroll)
{
    struct { const char* name; float content; Vec2 to; const char* heard; } cases[] = {
        {"up through a long list", 300, {50, 90}, ""},
        {"down from its top", 300, {50, 10}, "sheet.DragBegan sheet.DragEnded"},
        {"aside", 300, {90, 50}, "sheet.DragBegan sheet.DragEnded"},
        {"up over a short one", 80, {50, 90}, "sheet.DragBegan sheet.DragEnded"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& sheet = Panel(world.NewCanvas(), "sheet", {}, {100, 100});
        sheet.Add<Pad>();
        Box& list = Panel(sheet, "list", {}, {100, 100});
        list.Add<ScrollView>().content = &list.New("Content").Pin({0, 1}, {}, {100, c.content});
        told.clear();
        world.Press({50, 50});
        world.Move(c.to);
        world.Lift(c.to);
        EXPECT_EQ(told, c.heard);
    }
}

TEST(Pointers, OnAHandheldScreenAFingerNeedNotHitExactly)
{
    struct { const char* name; int id; Vec2 at; const char* pressed; } cases[] = {
        {"between two keys, nearer to the left one", 1, {55, 20}, "left"},
        {"nearer to the right one", 1, {66, 20}, "right"},
        {"too far below both", 1, {20, 60}, ""},
        {"a mouse is exact", PointerStep::MouseLeft, {55, 20}, ""},
        {"what has gestures of its own", 1, {20, 95}, "row.Clicked"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& screen = Panel(world.NewCanvas(), "screen", {}, {120, 100});
        screen.Add<Handheld>();
        told.clear();
        for (const char* name : {"left", "right"})
            Panel(screen, name, {*name == 'l' ? 0.f : 70.f, 0}, {50, 40}).Add<Button>().clicked = [name] { told += name; };
        Panel(screen, "row", {0, 90}, {120, 10}).Add<Clicks>();
        if (c.id > 0) world.Tap(c.at);
        else {
            world.input.FeedMouse(c.at);
            for (const bool down : {true, false}) world.input.FeedMouse(c.id, down), world.Next();
        }
        EXPECT_EQ(told, c.pressed);
    }
}

TEST(Pointers, OnAHandheldScreenNoThumbLosesItsButton)
{
    struct { const char *name, *instead, *pressed; bool handheld; } cases[] = {
        {"the page is drawn anew", "right", "left right ", true},
        {"another one comes", "other", "left ", true},
        {"a window that isn't used in passing", "right", "left ", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Box& screen = Panel(world.NewCanvas(), "screen", {}, {300, 100});
        if (c.handheld) screen.Add<Handheld>();
        std::string pressed;
        std::function<void(const char*)> draw = [&](const char* right) {
            while (!screen.object.Children().empty()) Destroy(*screen.object.Children().back());
            for (const char* name : {"left", right})
                Panel(screen, name, {name == right ? 200.f : 0.f, 0}, {100, 100}).Add<Button>().clicked = [&, name] {
                    pressed += name + std::string(" ");
                    draw(c.instead);
                };
        };
        draw("right");
        world.Press({50, 50}, 1);
        world.Press({250, 50}, 2);
        world.Lift({50, 50}, 1);
        world.Lift({250, 50}, 2);
        EXPECT_EQ(pressed, c.pressed);
    }
}

TEST(Pointers, AFingerFindsWhatIsSmallerThanItself)
{
    // A small button lies on a pad for thumbs, at the edge of a key that no finger misses.
    constexpr float Millimetre = 10;
    struct { const char* name; float millimetre; int id; Vec2 at; const char* pressed; } cases[] = {
        {"beside it, on the pad", Millimetre, 1, {222, 210}, "small"},
        {"a fingertip away", Millimetre, 1, {250, 210}, "pad.Pressed pad.Released"},
        {"beside it, on the key", Millimetre, 1, {192, 210}, "key"},
        {"at a desk", 0, 1, {222, 210}, "pad.Pressed pad.Released"},
        {"a mouse is exact", Millimetre, PointerStep::MouseLeft, {222, 210}, "pad.Pressed pad.Released"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        world.screens.millimetre = c.millimetre;
        Panel(world.NewCanvas(Fit::Pixels(1), 1), "pad", {}, {1000, 700}).Add<Pedal>();
        Box& above = world.NewCanvas(Fit::Pixels(1), 2);
        for (const char* name : {"key", "small"})
            Panel(above, name, {*name == 'k' ? 100.f : 200.f, 200}, {*name == 'k' ? 96.f : 20.f, *name == 'k' ? 96.f : 20.f})
                .Add<Button>()
                .clicked = [name] { told += name; };
        told.clear();
        if (c.id > 0) world.Tap(c.at);
        else {
            world.input.FeedMouse(c.at);
            for (const bool down : {true, false}) world.input.FeedMouse(c.id, down), world.Next();
        }
        EXPECT_EQ(told, c.pressed);
    }
}

TEST(Focus, TheCrossGoesOverAHandheldScreenAndStays)
{
    ScreenWorld world;
    Box& screen = Panel(world.NewCanvas(), "screen", {}, {300, 300});
    screen.Add<Handheld>();
    const auto draw = [&] {
        while (!screen.object.Children().empty()) Destroy(*screen.object.Children().back());
        for (const char* key : {"1", "2", "3", "4"})
            Panel(screen, key, {*key % 2 ? 0.f : 150.f, *key < '3' ? 150.f : 0.f}, {100, 100}).Add<Button>();
    };
    draw();
    const auto on = [&] { return world.screens.focus.On() ? world.screens.focus.On()->object.name : ""; };
    struct { Key key; const char* now; } steps[] = {{Key::PadDown, "1"}, {Key::PadRight, "2"}, {Key::PadRight, "2"},
                                                    {Key::PadDown, "4"}, {Key::PadLeft, "3"},  {Key::PadSouth, "3"}};
    for (const auto& step : steps) {
        world.Type(step.key);
        EXPECT_EQ(on(), step.now);
    }
    draw();
    world.Next();
    EXPECT_EQ(on(), "3") << "the page was drawn anew";
}

TEST(Focus, ArrowsAndStickGoToAllSidesOfAWindow)
{
    ScreenWorld world;
    Box& window = Panel(world.NewCanvas(), "window", {}, {300, 300});
    window.Add<Spread>();
    std::string pressed;
    for (const char* key : {"1", "2", "3", "4"})
        Panel(window, key, {*key % 2 ? 0.f : 150.f, *key < '3' ? 150.f : 0.f}, {100, 100}).Add<Button>().clicked = [&, key] { pressed += key; };
    world.Next();
    world.screens.focus.Set(window.object.Child("1")->Get<Button>());
    for (const Key key : {Key::Right, Key::Enter, Key::PadDown, Key::PadSouth, Key::Right, Key::Left, Key::Enter}) world.Type(key);
    EXPECT_EQ(pressed, "243");
}

/// As in the settings: a slider in the middle, a switch at the right edge, and a button at the left one.
TEST(Focus, GoesFromRowToRowAndMovesSliders)
{
    ScreenWorld world;
    Box& window = Panel(world.NewCanvas(), "window", {}, {600, 300});
    window.Add<Spread>().rows = true;
    auto& tab = Panel(window, "tab", {0, 250}, {100, 50}).Add<Button>();
    auto& slider = Panel(window, "slider", {200, 180}, {200, 40}).Add<Slider>();
    slider.value = 0.5f;
    slider.changed = [](float) {};
    Panel(window, "switch", {550, 120}, {50, 40}).Add<Button>();
    Panel(window, "reset", {0, 0}, {100, 50}).Add<Button>();
    world.Next();
    world.screens.focus.Set(&tab);
    for (const char* next : {"slider", "switch", "reset"}) {
        world.Type(Key::PadDown);
        EXPECT_EQ(world.screens.focus.On()->object.name, next);
    }
    world.screens.focus.Set(&slider);
    world.Type(Key::PadRight);
    EXPECT_EQ(world.screens.focus.On(), &slider);
    EXPECT_GT(slider.value, 0.5f);
}

TEST(Focus, TheCrossSkipsWhatIsCoveredAndScrollsToWhatIsNot)
{
    ScreenWorld world;
    Box& screen = Panel(world.NewCanvas(), "screen", {}, {300, 300});
    screen.Add<Handheld>();
    Panel(screen, "first", {0, 250}, {100, 50}).Add<Button>();
    Panel(screen, "covered", {100, 250}, {100, 50}).Add<Button>();
    Panel(screen, "last", {200, 250}, {100, 50}).Add<Button>();
    Panel(screen, "window", {100, 200}, {100, 100});
    Box& list = Panel(screen, "list", {0, 0}, {300, 100});
    list.Add<Clip>();
    Box& content = list.New("content").Pin({0, 1}, {}, {300, 200});
    Panel(content, "row", {0, 100}, {300, 100}).Add<Button>();
    Panel(content, "hidden", {0, 0}, {300, 100}).Add<Button>();
    auto& scroll = list.Add<ScrollView>();
    scroll.content = content;
    struct { Key key; const char* now; float place; } steps[] = {{Key::PadDown, "first", 0}, {Key::PadRight, "last", 0},
                                                                 {Key::PadDown, "row", 0},   {Key::PadDown, "hidden", 100}};
    for (const auto& step : steps) {
        world.Type(step.key);
        ASSERT_TRUE(world.screens.focus.On());
        EXPECT_EQ(world.screens.focus.On()->object.name, step.now);
        EXPECT_EQ(scroll.Place(), step.place);
    }
}

/// A prompt that opens a window, and the window's own first choice.
TEST(Focus, StaysWhereAPressedButtonHasLedIt)
{
    ScreenWorld world;
    Box& canvas = world.NewCanvas();
    auto& prompt = Panel(canvas, "prompt", {0, 0}, {100, 100}).Add<Button>();
    auto& choice = Panel(canvas, "choice", {200, 0}, {100, 100}).Add<Button>();
    prompt.offered = true;
    prompt.clicked = [&] { world.screens.focus.Set(&choice); };
    world.Next();
    world.Type(Key::PadDown);
    ASSERT_EQ(world.screens.focus.On(), &prompt);
    world.Type(Key::PadSouth);
    EXPECT_EQ(world.screens.focus.On(), &choice);
}

TEST(Focus, TheCrossFindsNothingOnAScreenThatIsOff)
{
    ScreenWorld world;
    Box &off = world.NewCanvas(), &on = world.NewCanvas();
    Panel(off, "off", {0, 200}, {100, 100}).Add<Button>().offered = true;
    Panel(on, "on", {0, 0}, {100, 100}).Add<Button>().offered = true;
    off.OnCanvas()->SetEnabled(false);
    world.Next();
    world.Type(Key::PadDown);
    ASSERT_TRUE(world.screens.focus.On());
    EXPECT_EQ(world.screens.focus.On()->object.name, "on");
}

TEST(Focus, WhatComesBackIsNoLongerMarked)
{
    ScreenWorld world;
    Box& sheet = world.NewCanvas().New("sheet").Fill();
    auto& button = Panel(sheet, "button", {0, 0}, {100, 100}).Add<Button>();
    button.target = *button.object.Get<Picture>();
    button.offered = true;
    world.Next();
    world.screens.focus.Set(&button);
    const auto rim = [&] { return button.object.Get<Outline>()->colour->a; };
    EXPECT_GT(rim(), 0);
    sheet.object.SetActive(false);
    sheet.object.SetActive(true);
    EXPECT_FALSE(world.screens.focus.On());
    EXPECT_EQ(rim(), 0);
}

}
