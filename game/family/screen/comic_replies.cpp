#include "game/family/screen/comic_replies.h"

#include "game/family/screen/comic_motion.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Family {

using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr float RowStep = 64, FirstRow = 28, RowHeight = 56, StackHeight = 184, Depth = 6;
constexpr float EnlargedStep = 76, EnlargedRow = 70;    // a fingertip, and two lines of letters that must not shrink
constexpr Vec2 Symbol{44, 42}, FingerSymbol{70, 64};
constexpr float Sign = 22;
constexpr float Heading = 15, EnlargedHeading = 19;
constexpr float Letters = 21, MostZoom = 1.6f;
constexpr Colour White{1, 1, 1, 1}, Suggested{1, 0.92f, 0.72f, 1}, Selected{0.72f, 0.95f, 0.87f, 1};
constexpr Colour PlateColour{0.055f, 0.07f, 0.08f, 0.62f};
constexpr Colour SelectedBadge{0.18f, 0.59f, 0.45f, 1};

}

std::string ReplyHeading(std::string_view who, int suggested)
{
    std::string heading(who);
    if (suggested >= 0 && suggested < ComicReplies::Most) heading += " · Try reply " + std::to_string(suggested + 1);
    return heading;
}

void ComicReplies::Build(DeviceUI& kit, Ui::Box& parent, std::string_view title, std::function<void(int)> choose)
{
    who = title;
    box = parent.New("Replies of " + who).Pin({0, 0}, {}, {});
    box->pivot = Vec2{0.5f, 0.5f};
    fade = box->Add<Ui::Fade>();
    plate = kit.Panel(*box, "Heading plate", {}, PlateColour, 8).box;    // the picture behind may be white
    heading = kit.Text(*box, title, {2, 0, 380, 25}, {Heading, White, true, {0, 0.5f}, 11});
    heading->wraps = false;
    heading->spacing = 6;
    auto& shadow = heading->box.Add<Ui::DropShadow>();
    shadow.colour = Colour{0, 0, 0, 0.8f};
    shadow.offset = Vec2{0, -2};
    for (int i = 0; i < Most; i++) rows[std::size_t(i)] = BuildRow(kit, i, choose);
    chevron = DeviceArt::Packaged("chevron-right");
    check = DeviceArt::Packaged("check");
}

ComicReplies::Row ComicReplies::BuildRow(DeviceUI& kit, int i, const std::function<void(int)>& choose)
{
    Row made;
    const std::string number = std::to_string(i + 1);
    made.shadow = kit.Rect(*box, "Reply depth " + number, {});
    made.depth = made.shadow->Add<ComicReplyRibbon>();
    made.depth->outlineWidth = 0;
    made.depth->colour = Colour{0.015f, 0.025f, 0.03f, 0.6f};
    made.depth->touchable = false;
    made.shadowFade = made.shadow->Add<Ui::Fade>();
    made.shadowFade->blocks = false;

    made.box = kit.Rect(*box, "Reply " + number, {});
    made.ribbon = made.box->Add<ComicReplyRibbon>();
    made.ribbon->colour = ComicPaper;
    made.fade = made.box->Add<Ui::Fade>();
    made.button = made.box->Add<Ui::Button>();
    made.button->target = made.ribbon;
    made.button->offered = true;
    made.button->tints.highlighted = {1, 0.94f, 0.78f, 1};
    made.button->tints.pressed = {0.82f, 0.87f, 0.9f, 1};
    made.button->tints.disabled = {0.78f, 0.8f, 0.82f, 1};
    made.button->clicked = [&kit, choose, i] {
        if (kit.Click) kit.Click();
        choose(i);
    };
    made.box->Add<ComicReplyMotion>();

    made.answer = kit.Text(*made.box, "", {52, 3, 294, 50}, {Letters, ComicInk, false, {0, 0.5f}, 18});
    made.badge = kit.Panel(*made.box, "Reply number badge", {12, 13, 30, 30}, ReplyAccent, 8);
    made.number = kit.Text(made.badge->box, number, {0, 0, 30, 30}, {16, ComicInk, true, {0.5f, 0.5f}});
    made.sign = kit.Icon(*made.box, "chevron-right", 344, 18, 20, ComicInk);
    made.arrow = made.sign->box;
    return made;
}

float ComicReplies::Zoom() const { return ReadingZoom(*box, Letters, MostZoom); }

float ComicReplies::TopOf(int row) const { return (Zoom() > 1 ? EnlargedStep : RowStep) * float(row) + FirstRow; }

float ComicReplies::Height() const { return TopOf(Most) - 4; }

void ComicReplies::PlaceSymbol(Ui::Button& symbol, float right, float down) const
{
    const Vec2 size = Zoom() > 1 ? FingerSymbol : Symbol;
    PlaceIn(symbol.box, right - size.x, down, size.x - 2, size.y);
    PlaceIn(symbol.target->box, (size.x - 2 - Sign) / 2, (Symbol.y - Sign) / 2, Sign, Sign);    // above the text
}

/// In the upper right corner of a bubble.
float ComicReplies::PlaceSymbols(Ui::Button& close, float width) const
{
    for (Ui::Button* button : {&close, drive.Get()}) {
        PlaceSymbol(*button, width, 2);
        width -= Zoom() > 1 ? FingerSymbol.x : Symbol.x;
    }
    return width;
}

void ComicReplies::Layout(float width, float curve)
{
    box->extra = Vec2{width, Tall()};
    heading->size = Zoom() > 1 ? EnlargedHeading : Heading;
    PlaceHeading();
    // Badge, answer and arrow follow the bent edges of the whole stack: how far left and right come in at their heights.
    const auto left = [&](float depth) { return curve * depth * depth; };
    const auto right = [&](float depth) { return 0.65f * curve * (1 - (1 - depth) * (1 - depth)); };
    const float tall = Zoom() > 1 ? EnlargedRow : RowHeight, badge = tall / 2 - 15;
    for (int i = 0; i < Most; i++) {
        const Row& row = rows[std::size_t(i)];
        const float high = (RowStep * float(i) + FirstRow) / StackHeight, middle = high + RowHeight / 2 / StackHeight;
        row.ribbon->Configure(i, curve);
        row.depth->Configure(i, curve);
        PlaceIn(*row.box, 0, TopOf(i), width, tall);
        PlaceIn(*row.shadow, 0, TopOf(i) + Depth, width, tall);
        PlaceIn(row.badge->box, left(high) + 12, badge, 30, 30);
        PlaceIn(row.answer->box, left(middle) + 52, 1, width - 86 - left(middle) - right(middle), tall - 2);
        PlaceIn(*row.arrow, width - 29 - right(high), tall / 2 - 10, 20, 20);
    }
}

/// Over the first answer that is there: Pibo may leave the upper ones out.
void ComicReplies::PlaceHeading()
{
    const auto first = std::ranges::find_if(rows, [](const Row& row) { return row.box->object.IsActive(); });
    const float width = box->extra->x, top = first == rows.end() ? 0 : TopOf(int(first - rows.begin())) - FirstRow;
    PlaceIn(heading->box, 2, top, width - 4, 25);
    PlaceIn(*plate, -8, top + 1, heading->Wanted(width).x + 20, 24);
}

void ComicReplies::SetAnswer(int i, std::string_view answer)
{
    const Row& row = rows[std::size_t(i)];
    row.answer->text = answer;
    if (row.box->object.IsActive() != answer.empty()) return;
    row.box->object.SetActive(!answer.empty());
    row.shadow->object.SetActive(!answer.empty());
    PlaceHeading();
}

void ComicReplies::Offer(int mask, int chosen, int suggested)
{
    drive->last = true;
    drive->offered = mask;    // whoever presses the cross too early means an answer
    if (!mask) Ui::Screens::Of(box->world).focus.Leaving(drive->object);
    heading->text = ReplyHeading(who, suggested);
    for (int i = 0; i < Most; i++) {
        const Row& row = rows[std::size_t(i)];
        const bool selected = i == chosen;
        row.button->SetUsable(mask >> i & 1);
        row.ribbon->colour = selected ? Selected : i == suggested ? Suggested : ComicPaper;
        row.badge->colour = selected ? SelectedBadge : ReplyAccent;
        row.number->colour = selected ? White : ComicInk;
        row.sign->sprite = selected ? check : chevron;
    }
}

void ComicReplies::Press(int i)
{
    const Row& row = rows[std::size_t(i)];
    if (row.IsOpen()) row.button->Submit();
}

/// Who knows no cross yet presses what answers everywhere else.
void ComicReplies::MarkFirst() const
{
    Ui::Focus& focus = Ui::Screens::Of(box->world).focus;
    const auto first = std::ranges::find_if(rows, &Row::IsOpen);
    if (first != rows.end() && !focus.On() && box->world.Use<Engine::Input>().Take(Engine::Key::PadSouth))
        focus.Set(first->button.Get());
}

void ComicReplies::Block()
{
    fade->blocks = false;
    for (const Row& row : rows) row.fade->blocks = false;
}

void ComicReplies::Place(int i, float alpha, float down, bool touchable)
{
    const Row& row = rows[std::size_t(i)];
    row.fade->alpha = row.shadowFade->alpha = alpha;
    row.fade->blocks = touchable;
    row.box->position = Vec2{0, -TopOf(i) - down};
    row.shadow->position = Vec2{0, -TopOf(i) - down - Depth};
}

}
