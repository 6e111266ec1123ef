#include "engine/ui/field.h"
#include "engine/ui/groups.h"
#include "engine/ui/picture.h"
#include "tests/ui/fixture/screen_world.h"

namespace Engine::Ui {

namespace {

using Kind = TypingStep::Kind;

struct FieldWorld : ScreenWorld {
    Box& root = NewCanvas();
    Field& field = NewField(300);
    int changes = 0, submits = 0;

    FieldWorld()
    {
        field.changed = [this](const std::string&) { changes++; };
        field.submitted = [this] { submits++; };
    }
    Field& NewField(float width)
    {
        Box& panel = root.New("Field").Pin({0, 1}, {}, {width, 60});
        panel.Add<Picture>();
        panel.Add<Clip>();
        auto& made = panel.Add<Field>();
        auto& label = panel.New("Text").Pin({0, 1}, {}, {width, 60}).Add<Label>();
        label.wraps = false;
        label.touchable = false;
        made.label = &label;
        return made;
    }
    void Write(std::initializer_list<TypingStep> steps)
    {
        for (const TypingStep& step : steps) input.FeedTyping(step);
        Next();
    }
};

}

TEST(Field, TakesWhatIsTyped)
{
    struct { const char* name; const char* before; std::vector<TypingStep> typed; const char* after; int changes; } cases[] = {
        {"letters", "", {{Kind::Letters, "ch"}, {Kind::Letters, "ai"}}, "chai", 2},
        {"characters as readers see them", "मज़ा", {{Kind::Back}}, "म", 1},
        {"in the middle", "chi", {{Kind::Left}, {Kind::Letters, "a"}, {Kind::Home}, {Kind::Delete}, {Kind::End}, {Kind::Letters, "!"}},
         "hai!", 3},
        {"a sign that joins the letter before", "कत", {{Kind::Left}, {Kind::Letters, "ि"}, {Kind::Letters, "x"}}, "किxत", 2},
        {"no more than fits", "0123456", {{Kind::Letters, "789"}, {Kind::Letters, "x"}}, "01234567", 1},
        {"nothing to erase", "", {{Kind::Back}, {Kind::Delete}, {Kind::Left}, {Kind::Right}}, "", 0},
        {"no lines in one line", "a", {{Kind::Letters, "\nb\t"}}, "ab", 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        FieldWorld world;
        world.field.limit = 8;
        world.field.text = std::string(c.before);
        EXPECT_EQ(world.changes, 0);    // written by code
        world.screens.focus.Set(&world.field);
        for (const TypingStep& step : c.typed) world.Write({step});
        EXPECT_EQ(world.field.text(), c.after);
        EXPECT_EQ(world.field.label->text(), c.after);
        EXPECT_EQ(world.changes, c.changes);
    }
}

TEST(Field, LetsOnlyWholeNumbersBeTyped)
{
    FieldWorld world;
    world.field.wholeNumber = true;
    world.screens.focus.Set(&world.field);
    world.Write({{Kind::Letters, "-"}, {Kind::Letters, "4a2"}, {Kind::Letters, "-"}, {Kind::Letters, "*"}});
    EXPECT_EQ(world.field.text(), "-42");
    world.field.text = std::string("*100#");    // a phone code
    EXPECT_EQ(world.field.text(), "*100#");
}

TEST(Field, KeepsTheKeysForItselfWhileItIsWritten)
{
    FieldWorld world;
    Box& other = world.root.New("Other").Pin({0, 0}, {}, {100, 100});
    other.Add<Picture>();
    const auto hold = [&](Key key) {
        world.input.Feed(key, true);
        world.Next();
        return world.input.Held(key);
    };
    EXPECT_TRUE(hold(Key::L));
    world.Tap(world.field.box);
    EXPECT_TRUE(world.field.Editing());
    world.Next();
    EXPECT_FALSE(hold(Key::L));
    EXPECT_TRUE(hold(Key::Escape));
    world.Write({{Kind::Enter}});
    EXPECT_EQ(world.submits, 1);
    world.Tap(other);
    EXPECT_FALSE(world.field.Editing());
    world.Write({{Kind::Letters, "x"}});
    EXPECT_EQ(world.field.text(), "");
    EXPECT_TRUE(hold(Key::L));
    world.Tap(world.field.box);
    Destroy(world.field.object);
    world.Next(2);
    EXPECT_FALSE(world.input.editing);
}

TEST(Field, ShowsTheCaretWhereTheFingerWasAndWhereItWrites)
{
    FieldWorld world;
    world.field.text = std::string("one two three four five six seven eight nine ten eleven");
    Label& label = *world.field.label;
    const float whole = label.Measure(label.text()).x;
    ASSERT_GT(whole, 320);
    world.Tap({2, 700});
    world.Next();
    EXPECT_EQ(label.box.position->x, 0);
    world.Write({{Kind::End}});
    world.Next();
    EXPECT_NEAR(label.box.position->x, 300 - whole, 4);    // its end has come into view
    world.Write({{Kind::Home}, {Kind::Letters, "x"}});
    world.Next();
    EXPECT_EQ(label.box.position->x, 0);
    EXPECT_TRUE(world.field.text().starts_with("xone"));
}

TEST(Label, KnowsWhereEachCharacterBegins)
{
    FieldWorld world;
    Label& label = *world.field.label;
    label.wraps = true;
    label.align = Vec2{0, 1};
    label.text = std::string("ab\n\nवाह cd");
    const float line = label.size * Font::Line;
    const struct { int character, line; } cases[] = {{0, 0}, {2, 0}, {3, 1}, {4, 2}, {5, 2}, {6, 2}, {9, 2}};
    float last = -1;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.character);
        const Area caret = label.Caret(c.character);
        EXPECT_NEAR(caret.high.y, label.box.Local().high.y - line * float(c.line), 1);
        EXPECT_EQ(label.CharacterAt(caret.Centre()), c.character);
        if (c.line != 2) continue;
        EXPECT_GT(caret.low.x, last);
        last = caret.low.x;
    }
}

TEST(Field, ReplacesWhatTheFirstTapHasMarked)
{
    struct { const char* name; int taps; TypingStep typed; const char* after; } cases[] = {
        {"letters", 1, {Kind::Letters, "b"}, "b"}, {"erased", 1, {Kind::Back}, ""},
        {"kept by a key that moves", 1, {Kind::End}, "old"}, {"a second tap sets the caret", 2, {Kind::Letters, "b"}, "bold"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        FieldWorld world;
        world.field.selects = true;
        world.field.text = std::string("old");
        const auto corners = world.field.box.Corners();
        for (int i = 0; i < c.taps; i++) world.Tap(corners[1] + Vec2{1, -30});
        world.Write({c.typed});
        EXPECT_EQ(world.field.text(), c.after);
    }
}

}
