#include "game/family/comic_conversation.h"

namespace KelboGame::Family {

using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr float CompactBelow = 1200, NarrowBelow = 980;    // widths of the safe area
constexpr float ReplyHeight = 216, RowStep = 64, RibbonHeight = 56, StackHeight = 184;
constexpr float LettersPerSecond = 52;

float Ease(float t)
{
    const float left = 1 - std::clamp(t, 0.f, 1.f);
    return 1 - left * left * left;
}

float Pop(float t)    // starts small, overshoots and settles at 1
{
    t = std::clamp(t, 0.f, 1.f);
    return t < 0.65f ? 0.92f + 0.115f * Ease(t / 0.65f) : 1.035f - 0.035f * Ease((t - 0.65f) / 0.35f);
}

void Place(Ui::Box& box, float x, float y, float w, float h)    // from the parent's top-left corner
{
    box.position = Vec2{x, -y};
    box.extra = Vec2{w, h};
}

void SetScale(Ui::Box& box, float scale) { box.scale = Vec2{scale, scale}; }

}

void ComicConversation::Build(Devices::DeviceUI& kit, Ui::Box& safeArea)
{
    safe = &safeArea;
    overlay = &safeArea.New("Bottom comic conversation").Pin({0, 0}, {}, {1536, 380});
    shade = &overlay->New("Dialogue legibility shade").Pin({0, 0}, {}, {1536, 320});
    shade->Add<ComicBottomShade>().touchable = false;
    shadeFade = &shade->Add<Ui::Fade>();
    member = BuildDock("Speaking family half-body");
    player = BuildDock("Tavren half-body");
    member.portrait->Show(Portrait::Dadi);
    player.portrait->Show(Portrait::Tavren);
    BuildBubble(kit);
    BuildReplies(kit);
    overlay->object.SetActive(false);
}

ComicConversation::Dock ComicConversation::BuildDock(std::string_view title)
{
    Ui::Box& frame = overlay->New(title).Pin({0, 0}, {}, {230, 340});
    frame.Add<Ui::Clip>();
    auto& fade = frame.Add<Ui::Fade>();
    fade.blocks = false;
    auto& portrait = frame.New("Half-body portrait").Fill().Add<Portrait>();
    portrait.touchable = false;
    auto& rim = portrait.box.Add<Ui::Outline>();
    rim.colour = Colour{1, 1, 1, 0.95f};
    rim.offset = Vec2{2, 2};
    return {&frame, &portrait, &fade};
}

void ComicConversation::BuildBubble(Devices::DeviceUI& kit)
{
    bubbleShadow = &kit.Rect(*overlay, "Speech bubble shadow", {0, 0, 600, 132});
    auto& depth = bubbleShadow->Add<ComicSpeechBubble>();
    depth.outlineWidth = 0;
    depth.colour = Colour{0, 0, 0, 0.26f};
    depth.touchable = false;
    bubbleShadowFade = &bubbleShadow->Add<Ui::Fade>();
    bubble = &kit.Rect(*overlay, "Comic speech bubble", {0, 0, 600, 132});
    for (const auto& box : {bubbleShadow, bubble}) box->anchorLow = box->anchorHigh = Vec2{0, 0};
    bubble->Add<ComicSpeechBubble>().colour = ComicPaper;
    bubbleFade = &bubble->Add<Ui::Fade>();
    bubble->Add<Ui::Button>().clicked = [this] { ShowWholeLine(); };

    name = &kit.Text(*bubble, "", {24, 12, 360, 25}, {16, ComicInk, true, {0, 0.5f}, 14});
    name->wraps = false;
    kit.Panel(*bubble, "Speaker accent", {24, 42, 36, 3}, ReplyAccent);
    question = &kit.Text(*bubble, "", {24, 57, 550, 48}, {24, ComicInk, false, {0, 1}, 21});
    question->shortens = false;
    close = &kit.Symbol(*bubble, "Close", "x", {544, 2, 42, 42}, {}, ComicInk).box;
    drive = &kit.Symbol(*bubble, "Go for long drive", "car-front", {500, 2, 42, 42}, {}, ComicInk).box;
}

void ComicConversation::BuildReplies(Devices::DeviceUI& kit)
{
    group = &overlay->New("Tavren reply buttons").Pin({0, 0}, {}, {380, ReplyHeight});
    group->pivot = Vec2{0.5f, 0.5f};
    groupFade = &group->Add<Ui::Fade>();
    auto& heading = kit.Text(*group, "TAVREN", {2, 0, 380, 25}, {15, Colour{}, true, {0, 0.5f}, 11});
    heading.wraps = false;
    auto& shadow = heading.box.Add<Ui::DropShadow>();
    shadow.colour = Colour{0, 0, 0, 0.8f};
    shadow.offset = Vec2{0, -2};
    for (int i = 0; i < Replies; ++i) BuildRow(kit, i);
}

void ComicConversation::BuildRow(Devices::DeviceUI& kit, int i)
{
    Row& made = rows[i];
    const float top = RowStep * float(i) + 28;
    made.shadow = &kit.Rect(*group, "Reply depth " + std::to_string(i), {0, top + 6, 380, RibbonHeight});
    made.depth = &made.shadow->Add<ComicReplyRibbon>();
    made.depth->outlineWidth = 0;
    made.depth->colour = Colour{0.015f, 0.025f, 0.03f, 0.6f};
    made.depth->touchable = false;
    made.shadowFade = &made.shadow->Add<Ui::Fade>();

    made.row = &kit.Rect(*group, "Reply " + std::to_string(i + 1), {0, top, 380, RibbonHeight});
    made.ribbon = &made.row->Add<ComicReplyRibbon>();
    made.ribbon->colour = ComicPaper;
    made.fade = &made.row->Add<Ui::Fade>();
    auto& button = made.row->Add<Ui::Button>();
    button.target = made.ribbon;
    button.tints.highlighted = {1, 0.94f, 0.78f, 1};
    button.tints.pressed = {0.82f, 0.87f, 0.9f, 1};
    button.tints.disabled = {0.78f, 0.8f, 0.82f, 1};
    made.row->Add<ComicReplyMotion>();

    made.label = &kit.Text(*made.row, "", {52, 4, 294, 48}, {21, ComicInk, false, {0, 0.5f}, 18});
    auto& badge = kit.Panel(*made.row, "Reply number badge", {12, 13, 30, 30}, ReplyAccent, 8);
    made.badge = &badge.box;
    kit.Text(*made.badge, std::to_string(i + 1), {0, 0, 30, 30}, {16, ComicInk, true, {0.5f, 0.5f}});
    made.arrow = &kit.Icon(*made.row, "chevron-right", 344, 18, 20, ComicInk).box;
}

void ComicConversation::Ask(std::string_view speaker, std::string_view line, std::span<const std::string_view> answers)
{
    overlay->object.SetActive(true);
    name->text = speaker;
    question->text = line;
    question->visible = 0;
    for (size_t i = 0; i < Replies; ++i) {
        rows[i].row->object.SetActive(i < answers.size());
        rows[i].shadow->object.SetActive(i < answers.size());
        if (i < answers.size()) rows[i].label->text = answers[i];
    }
    lastWidth = -1;
    asked = world.clock.Unscaled();
}

void ComicConversation::Frame()
{
    if (!overlay || !overlay->object.IsActive()) return;
    Layout(safe->Size().x);
    Animate(float(world.clock.Unscaled() - asked));
}

void ComicConversation::Layout(float width)
{
    if (width == lastWidth) return;
    lastWidth = width;
    const bool compact = width < CompactBelow, narrow = width < NarrowBelow;
    const Vec2 frame = compact ? Vec2{186, 296} : Vec2{264, 366}, other{compact ? 174.f : 244.f, frame.y - 14};
    const float left = frame.x - 8;    // the bubble overlaps the portrait a little
    const float replyWidth = narrow ? width - frame.x - 32 : std::clamp(0.27f * width, 292.f, 460.f);
    const float replyX = narrow ? frame.x + 14 : width - other.x - replyWidth - 24;
    const float most = narrow ? width - left - 20 : replyX - left - 24;

    const float base = narrow ? ReplyHeight + 32 : 22;    // the bubble stands on the replies, or beside them
    LayoutBubble(left, base, most);

    group->position = Vec2{replyX + replyWidth / 2, ReplyHeight / 2 + 18};
    group->extra = Vec2{replyWidth, ReplyHeight};
    for (int i = 0; i < Replies; ++i) LayoutRow(i, replyWidth, compact ? 20 : 34);

    shade->extra = Vec2{safe->Outer()->Size().x, 320};    // as wide as the canvas: also beside a notch
    shade->position = Vec2{-safe->Corners()[0].x / safe->OnCanvas()->Scale(), 0};
    overlay->extra = Vec2{width, std::max({frame.y, bubbleRest.y + 8, ReplyHeight + 18})};
    member.frame->extra = frame;
    player.frame->extra = other;
    player.frame->object.SetActive(!narrow);
    playerLeft = width - other.x - 4;
}

void ComicConversation::LayoutBubble(float left, float bottom, float most)
{
    const float wanted = question->Measure(question->text(), std::min(most, 680.f) - 48).x + 52;
    const float width = std::min(most, std::max(std::min(most, 360.f), wanted));
    const float height = std::clamp(question->Measure(question->text(), width - 48).y + 78, 118.f, 320.f);
    bubbleRest = {left, bottom + height};
    bubble->extra = bubbleShadow->extra = Vec2{width, height};
    Place(name->box, 24, 12, width - 132, 26);
    Place(question->box, 24, 56, width - 48, height - 72);
    Place(*close, width - 44, 2, 42, 42);
    Place(*drive, width - 88, 2, 42, 42);
}

void ComicConversation::LayoutRow(int i, float width, float curve)
{
    // Badge, text and arrow follow the bent edges of the whole stack: how far left and right come in at their heights.
    const float top = RowStep * float(i) + 28, high = top / StackHeight, middle = (top + 28) / StackHeight;
    const auto left = [&](float depth) { return curve * depth * depth; };
    const auto right = [&](float depth) { return 0.65f * curve * (1 - (1 - depth) * (1 - depth)); };
    const Row& row = rows[i];
    row.ribbon->Configure(i, curve);
    row.depth->Configure(i, curve);
    Place(*row.row, 0, top, width, RibbonHeight);
    Place(*row.shadow, 0, top + 6, width, RibbonHeight);
    Place(*row.badge, left(high) + 12, 13, 30, 30);
    Place(row.label->box, left(middle) + 52, 4, width - 86 - left(middle) - right(middle), 48);
    Place(*row.arrow, width - 29 - right(high), 18, 20, 20);
}

void ComicConversation::Animate(float t)
{
    const auto rise = [](const Dock& dock, float since, float x) {
        dock.fade->alpha = Ease(since / 0.24f);
        dock.frame->position = Vec2{x, (Ease(since / 0.32f) - 1) * dock.frame->extra->y};
        SetScale(dock.portrait->box, Pop(since / 0.36f));
    };
    rise(member, t, 4);
    rise(player, t - 0.08f, playerLeft);

    const float shown = Ease((t - 0.17f) / 0.2f);
    bubbleFade->alpha = bubbleShadowFade->alpha = shown;
    bubble->position = bubbleRest - Vec2{0, 14 * (1 - shown)};
    bubbleShadow->position = bubble->position() - Vec2{0, 7};
    for (const auto& box : {bubble, bubbleShadow}) SetScale(*box, Pop((t - 0.17f) / 0.26f));
    if (question->visible >= 0) {
        const int letters = int(std::max(0.f, t - 0.29f) * LettersPerSecond);
        question->visible = letters < question->Characters() ? letters : -1;
    }

    const float replies = t - 0.3f;
    groupFade->alpha = Ease(replies / 0.16f);
    SetScale(*group, Pop(replies / 0.36f));
    for (int i = 0; i < Replies; ++i) {
        const float alpha = Ease((replies - 0.04f * float(i)) / 0.22f);
        const float down = RowStep * float(i) + 28 + 10 * (1 - alpha);
        rows[i].fade->alpha = rows[i].shadowFade->alpha = alpha;
        rows[i].row->position = Vec2{0, -down};
        rows[i].shadow->position = Vec2{0, -down - 6};
    }
    shadeFade->alpha = std::max<float>(member.fade->alpha, groupFade->alpha);
}

}
