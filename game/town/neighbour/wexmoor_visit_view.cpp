#include "game/town/neighbour/wexmoor_visit_view.h"

#include "engine/data/asset.h"
#include "engine/ui/canvas.h"
#include "game/character/touch_disc.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/layers.h"
#include "game/ui/popup_button_feedback.h"

namespace KelboGame::Environment {

using namespace Engine;

namespace {

constexpr Colour Ink{0.045f, 0.055f, 0.075f, 0.98f}, Gold{1, 0.79f, 0.27f, 1}, Muted{0.76f, 0.8f, 0.85f, 1};
constexpr Colour White{1, 1, 1, 1}, Unseen{0, 0, 0, 0};

// canvas units
constexpr Vec2 Size{560, 180};
constexpr float Wide = 700;    // screens from here on have the map beside the card
constexpr float RadarEnds = 214, ButtonsBegin = 80, Beside = 294, BesideNarrow = 32;
constexpr float OnFoot = 24, Driving = 160, Narrow = 196, Above = 200;

constexpr float Comes = 0.38f, Goes = 0.22f, Slides = 0.24f, SlidesBy = 14;    // seconds; units

Ui::Graphic& Panel(Ui::Box& box, const Colour& colour, const Colour& edge, float corner = 10)
{
    auto& panel = box.Add<ArcadePanel>();
    panel.corner = corner, panel.colour = colour, panel.edge = edge;
    panel.touchable = false;
    return panel;
}

}

WexmoorVisitView::WexmoorVisitView(Object& owner, const std::string& portrait, Action call, Action dismiss)
    : kit(owner.world.First<DeviceArt>())
{
    auto& canvas = owner.world.Create("Wexmoor visit HUD", &owner).Add<Ui::Canvas>();
    canvas.order = Layer::Visit;
    canvas.fit = Ui::Fit::Match(1280, 720, 1);
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    card = safe->New("House contact card").Pin({0.5f, 1}, {0, Above}, Size);
    appearance = card->Add<Ui::Fade>();
    appearance->alpha = 0;

    Panel(kit.Rect(*card, "Contact shadow", {-2, 6, 564, 180}), {0, 0, 0, 0.3f}, Unseen);
    Panel(kit.Rect(*card, "Contact surface", {0, 0, 560, 180}), Ink, {0.57f, 0.67f, 0.8f, 0.28f});
    Panel(kit.Rect(*card, "Portrait inset", {8, 8, 148, 164}), {0.12f, 0.18f, 0.26f, 1}, {0.38f, 0.56f, 0.75f, 0.2f});
    kit.Panel(*card, "Gold accent", {8, 24, 3, 132}, Gold);
    auto& picture = kit.Panel(*card, "Wexmoor portrait PNG", {-2, 8, 170, 164}, White);
    picture.way = Ui::Picture::Way::Whole;
    Log::Guarded(portrait, [&] {
        const auto text = Files::Read(Assets::Find(portrait, ".png"));
        if (!text) throw BadData("there is no such picture");
        const auto photo = std::make_shared<const Texture>(Texture::Decode(*text));
        const Vec2 size{float(photo->Width()), float(photo->Height())};
        picture.sprite = std::make_shared<const Ui::Sprite>(Ui::Sprite{.texture = photo, .size = size});
    });

    BuildOffer(call);
    BuildNotice(dismiss);
    closeButton = Button(*card, "Dismiss visit", {512, 3, 44, 44}, Unseen, dismiss);
    kit.Icon(closeButton->box, "x", 13, 13, 18, Muted);
    callButton->up = gotIt->up = closeButton;
    closeButton->down = callButton;
    card->object.SetActive(false);
}

WexmoorVisitView::Box& WexmoorVisitView::Group(const char* name)
{
    return kit.Rect(*card, name, {0, 0, Size.x, Size.y});
}

void WexmoorVisitView::Tag(Box& parent, const char* text)
{
    kit.Text(parent, text, {178, 16, 315, 20}, {12, Gold}).spacing = 1.3f;
}

Ui::Button& WexmoorVisitView::Button(Box& parent, const char* name, const Place& place, const Colour& colour,
                                     const Action& click)
{
    Box& box = kit.Rect(parent, name, place);
    auto& panel = Panel(box, colour, Unseen, 8);
    panel.touchable = true;
    auto& button = box.Add<Ui::Button>();
    button.target = panel;
    button.clicked = click;
    button.tints.highlighted = button.tints.selected = {1, 1, 0.9f, 1};
    button.tints.pressed = {0.78f, 0.79f, 0.78f, 1};
    box.Add<PopupButtonFeedback>();
    return button;
}

void WexmoorVisitView::BuildOffer(const Action& call)
{
    offer = Group("Call offer");
    Tag(*offer, "WEXMOOR HOUSE");
    kit.Text(*offer, "Wexmoor", {177, 39, 325, 37}, {28, White, true});
    kit.Text(*offer, "Coming in a future update", {178, 79, 344, 23}, {15, Muted});
    callButton = Button(*offer, "Call Wexmoor", {178, 113, 358, 49}, Gold, call);
    kit.Icon(callButton->box, "phone", 16, 13, 24, Ink);
    kit.Text(callButton->box, "Call Wexmoor", {50, 0, 290, 49}, {20, Ink, true, {0.5f, 0.5f}});
}

void WexmoorVisitView::BuildNotice(const Action& dismiss)
{
    development = Group("Development notice");
    Tag(*development, "IN DEVELOPMENT");
    kit.Text(*development, "Wexmoor is coming", {177, 40, 344, 32}, {24, White, true});
    kit.Text(*development, "This feature is currently in development.", {178, 78, 354, 39}, {15, Muted});
    kit.Text(*development, "Stay tuned for a future update.", {178, 132, 222, 25}, {13, Muted});
    gotIt = Button(*development, "Got it", {414, 122, 122, 44}, Gold, dismiss);
    kit.Text(gotIt->box, "Got it", {0, 0, 122, 44}, {17, Ink, true, {0.5f, 0.5f}});
    development->object.SetActive(false);
}

void WexmoorVisitView::Present(bool visible, bool notice)
{
    if (visible && std::exchange(isNotice, notice) != notice) {
        contentTime = 0;
        offer->object.SetActive(!notice);
        development->object.SetActive(notice);
        closeButton->down = notice ? gotIt : callButton;
    }
    if (visible) card->object.SetActive(true);
    target = visible;
    Catch();
}

void WexmoorVisitView::Catch() { appearance->usable = appearance->blocks = target; }

void WexmoorVisitView::Tick(float seconds, bool driving)
{
    if (!target && reveal == 0) return;
    Fit(driving);
    reveal = Towards(reveal, target ? 1 : 0, seconds / (target ? Comes : Goes));
    appearance->alpha = Smooth(reveal);
    const float left = 1 - reveal;
    card->position = Vec2{horizontalOffset, Above - (Above + topOffset) * (1 - left * left * left)};
    if (isNotice) {
        contentTime = std::min(contentTime + seconds, Slides);
        development->position = Vec2{(1 - Smooth(contentTime / Slides)) * SlidesBy, 0};
    }
    if (reveal == 0) card->object.SetActive(false);
}

/// Between the round map and the buttons in the other corner.
void WexmoorVisitView::Fit(bool driving)
{
    const float width = std::max(safe->Size().x, 1.f);
    const bool wide = width >= Wide;
    const float scale = std::min((width - (wide ? Beside : BesideNarrow)) / Size.x, 1.f);
    const float middle = width / 2, half = Size.x / 2 * scale;
    horizontalOffset = 0;
    if (wide && middle < half + RadarEnds) horizontalOffset = half + RadarEnds - middle;
    else if (wide && middle > width - ButtonsBegin - half) horizontalOffset = width - ButtonsBegin - half - middle;
    topOffset = !wide ? Narrow : driving ? Driving : OnFoot;
    if (card->scale() != Vec2{scale, scale}) card->scale = Vec2{scale, scale};
}

void WexmoorVisitView::HideImmediately()
{
    target = false, reveal = 0;
    appearance->alpha = 0;
    Catch();
    card->object.SetActive(false);
}

}
