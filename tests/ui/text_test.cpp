#include "engine/ui/label.h"
#include "engine/ui/one_size.h"
#include "tests/ui/fixture/screen_world.h"
#include "tests/ui/fixture/drawing.h"

namespace Engine::Ui {

namespace {

TextLayout Set(std::string_view text, TextStyle style, Vec2 room)
{
    static Typesetter typesetter;
    TextLayout layout;
    style.font = Font::Packaged("fonts/default").get();
    typesetter.Set(text, style, room, layout);
    return layout;
}

Label& NewLabel(ScreenWorld& world, std::string_view text, Vec2 size)
{
    auto& label = world.NewCanvas().New("Text").Pin({0, 1}, {10, -10}, size).Add<Label>();
    label.text = text;
    label.align = Vec2{0, 1};
    return label;
}

}

TEST(Text, CountsCharactersAsReadersDo)
{
    struct { const char* text; int characters; } cases[] = {
        {"", 0}, {"chai", 4}, {"वाह, मज़ा आ गया!", 12}, {"कि", 1}, {"किताब", 3}, {"a\nb", 3}, {"\xff\xfe", 2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(Set(c.text, {}, {1000, 1000}).characters, c.characters);
    }
}

TEST(Text, LetsNobodyHeapMarksOverOtherLines)
{
    const auto highest = [](std::string text, const char* mark, int marks) {
        for (int i = 0; i < marks; i++) text += mark;
        float highest = 0;
        for (const TextLayout::Letter& letter : Set(text, {}, {1000, 1000}).letters)
            highest = std::max(highest, std::fabs(letter.at.y) / letter.size);
        return highest;
    };
    for (const char* mark : {"\u0301", "\u0308", "\u0323"}) EXPECT_LT(highest("a", mark, 60), 2) << mark;
}

TEST(Text, BreaksWhereReadersExpectIt)
{
    struct { const char* name; const char* text; float width; TextStyle style; size_t lines; } cases[] = {
        {"fits", "Chal, pehle rasoi dekhenge", 1000, {}, 1},
        {"at a space", "Chal, pehle rasoi dekhenge", 160, {}, 2},
        {"spaces may hang over the end", "rasoi      ", 50, {}, 1},
        {"in Devanagari", "चल, पहले रसोई देखेंगे", 110, {}, 2},
        {"never when told so", "Chal, pehle rasoi dekhenge", 100, {.wraps = false}, 1},
        {"by its own signs", "Chal\n\npehle", 1000, {}, 3},
        {"inside a word that is too long", "Vasudhaivakutumbakam", 120, {}, 2},
        {"shrinks before it breaks", "Chal, pehle rasoi", 125, {.least = 10, .mostLines = 1}, 1},
        {"most lines", "one two three four five six seven", 60, {.mostLines = 2}, 2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const TextLayout layout = Set(c.text, c.style, {c.width, 1000});
        EXPECT_EQ(layout.lines.size(), c.lines);
        if (c.style.wraps) { EXPECT_LE(layout.size.x, c.width + 0.02f); }
    }
}

TEST(Text, CutsLongWordsOnlyBetweenCharacters)
{
    const char* const text = "ज़िंदगीज़िंदगीज़िंदगीज़िंदगी";
    for (float width = 20; width < 200; width += 7) {
        const TextLayout layout = Set(text, {}, {width, 1000});
        for (const TextLayout::Line& line : layout.lines)
            if (const uint32_t first = line.first) {
                EXPECT_NE(layout.letters[first].character, layout.letters[first - 1].character) << width;
            }
    }
}

TEST(Text, FitsTheBoxThatItMeasured)
{
    const char* const texts[] = {"Beta, mera chashma kahin dikha tujhe?", "x", "Vasudhaivakutumbakam, beta",
                                 "बेटा, मेरा चश्मा कहीं दिखा तुझे? सुबह से ढूँढ रही हूँ।"};
    for (const char* text : texts)
        for (float wrap = 90; wrap < 400; wrap += 13) {
            SCOPED_TRACE(text);
            ScreenWorld world;
            Label& label = NewLabel(world, text, {});
            const Vec2 size = label.Measure(text, wrap);
            const TextStyle style{.size = 18, .least = 9, .shortens = true};
            const TextLayout layout = Set(text, style, size), wanted = Set(text, {}, {wrap, 10000});
            EXPECT_EQ(layout.lines.size(), wanted.lines.size()) << wrap;
            EXPECT_EQ(layout.letters.size(), wanted.letters.size()) << wrap;
            EXPECT_EQ(layout.letters[0].size, 18) << wrap;
        }
}

TEST(Text, ShortensWithDotsInsideItsBox)
{
    struct { const char* name; const char* text; bool wraps; Vec2 room; size_t lines; } cases[] = {
        {"one line", "Saat baje ki train thi, saat paanch pe aayi", false, {150, 24}, 1},
        {"two lines", "Saat baje ki train thi, saat paanch pe aayi", true, {150, 50}, 2},
        {"Devanagari", "अकेले-अकेले किससे बातें करता है", false, {100, 24}, 1},
        {"hardly any room", "Saat", false, {12, 24}, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const TextLayout layout = Set(c.text, {.wraps = c.wraps, .shortens = true}, c.room);
        const auto dots = Font::Packaged("fonts/default")->Shape("…", false).letters[0].glyph;
        EXPECT_EQ(layout.lines.size(), c.lines);
        EXPECT_EQ(layout.letters.back().glyph, dots);
        if (c.room.x > 20) { EXPECT_LE(layout.letters.back().end, c.room.x + 0.02f); }
    }
}

TEST(Text, ReadsMarkupOnlyWhenAsked)
{
    const auto letters = [](const char* text, bool markup) { return Set(text, {.markup = markup}, {1000, 100}); };
    EXPECT_EQ(letters("<b>a</b>", false).letters.size(), 8u);
    const TextLayout bold = letters("<b>a</b>", true);
    ASSERT_EQ(bold.letters.size(), 1u);
    EXPECT_NE(bold.letters[0].face, letters("a", false).letters[0].face);
    EXPECT_EQ(letters("<size=50%>a</size>b", true).letters[0].size, 9);
    EXPECT_EQ(letters("<size=11>a</size>b", true).letters[0].size, 11);
    EXPECT_EQ(letters("1 < 2 <i> <size=x>", true).letters.size(), 18u);    // unknown signs stay
}

TEST(Label, TypesWithoutMovingAnything)
{
    ScreenWorld world;
    Label& label = NewLabel(world, "वाह, मज़ा आ गया!", {400, 40});
    const auto ink = [&](int visible) {    // columns with any ink, from the left
        label.visible = visible;
        world.Next();
        const Drawing image(1280, 720);
        std::vector<int> columns;
        for (int x = 0; x < 400; ++x)
            for (int y = 660; y < 715; ++y)
                if (image.At(x, y)[0] > 40) { columns.push_back(x); break; }
        return columns;
    };
    const auto all = ink(-1), six = ink(6), five = ink(5);
    EXPECT_EQ(ink(0).size(), 0u);
    EXPECT_EQ(ink(12), all);
    EXPECT_TRUE(std::equal(six.begin(), six.end(), all.begin()));    // what is shown stands where it will stay
    EXPECT_GT(six.size(), five.size() + 10);    // the whole "ज़ा" at once
}

TEST(Label, GrowsOnASmallScreenAsFarAsItsBoxAllows)
{
    struct { const char* name; float millimetre, width, size; } cases[] = {
        {"at a desk", 0, 400, 20},        {"large enough already", 8, 400, 20},
        {"a little small", 11, 400, 20.9f}, {"tiny", 30, 400, 35},
        {"no room", 30, 0, 20}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        ScreenWorld world;
        Label& label = NewLabel(world, "17:42", {400, 40});
        label.size = 20.f;
        if (c.width <= 0) label.box.extra = label.Wanted(400);
        world.screens.millimetre = c.millimetre;
        EXPECT_NEAR(label.Smallest(), c.size, 0.01f);
        EXPECT_FALSE(label.Cut());
    }
}

TEST(Label, IsAsLargeAsItsNeighbours)
{
    ScreenWorld world;
    world.screens.millimetre = 30;
    Box& row = world.NewCanvas().New("Row").Pin({0, 1}, {}, {600, 40});
    row.Add<OneSize>();
    const auto add = [&](const char* text, float width, float size) -> Label& {
        Label& label = row.New(text).Pin({0, 1}, {}, {width, 40}).Add<Label>();
        label.text = text;
        label.size = size;
        label.least = 10;
        label.wraps = false;
        return label;
    };
    Label &all = add("All", 200, 20), &family = add("Family", 52, 20), &heading = add("Kept", 200, 30);
    EXPECT_LT(family.Smallest(), 20);
    EXPECT_EQ(all.Smallest(), family.Smallest());
    EXPECT_NEAR(heading.Smallest(), 52.5f, 0.01f);
    family.box.extra = Vec2{200, 40};
    EXPECT_NEAR(all.Smallest(), 35, 0.01f);
    heading.box.extra = Vec2{72, 40};
    EXPECT_NEAR(all.Smallest(), heading.Smallest(), 0.01f) << "smaller ones never outgrow it";

    const auto ink = [&] {
        world.Next(2);
        return Drawing(1280, 720).White();
    };
    heading.text = "";
    family.text = "";
    const double large = ink();
    family.text = "A text that has no room unless it shrinks";
    family.visible = 0;
    EXPECT_LT(ink(), large * 0.7) << "all are drawn anew when one of them changes";
    family.text = "";
    EXPECT_EQ(ink(), large);
}

TEST(Label, ThatIsTooLongForASmallScreenCanAsWellBeRead)
{
    ScreenWorld world;
    Label& label = NewLabel(world, "Pibo ne naachna seekh liya, aur phir yeh hua", {400, 30});
    label.size = 20.f;
    label.least = 12;
    label.wraps = false;
    label.shortens = true;
    label.box.extra = Vec2{200, 30};
    EXPECT_EQ(label.Smallest(), 12);
    world.screens.millimetre = 15;
    EXPECT_NEAR(label.Smallest(), 22.8f, 0.01f);
    EXPECT_TRUE(label.Cut());
    label.wraps = true;
    label.box.extra = Vec2{200, 160};
    EXPECT_NEAR(label.Smallest(), 28.5f, 0.5f) << "its box has room for more lines";
    EXPECT_FALSE(label.Cut());
}

TEST(Label, CostsNothingWhileItsTextStays)
{
    ScreenWorld world;
    Label& label = NewLabel(world, "17:42", {400, 40});
    world.Next();
    const Drawing before(1280, 720);
    label.text = std::string_view("17:42");
    label.size = 18.f;
    world.Next();
    EXPECT_EQ(Drawing(1280, 720).pixels, before.pixels);
    label.text = "17:43";
    world.Next();
    EXPECT_NE(Drawing(1280, 720).pixels, before.pixels);
}

}
