#include "game/ads/ad_card.h"

#include "engine/ui/picture.h"
#include "game/character/touch_disc.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/device_art.h"
#include "game/ui/layers.h"
#include "game/ui/popup_button_feedback.h"

#include <numbers>

namespace KelboGame::Ads {

using namespace Engine;

namespace {

constexpr Colour Paper{0.075f, 0.13f, 0.17f, 1}, Ink{0.08f, 0.09f, 0.11f, 1}, White{1, 1, 1, 1}, Unseen{0, 0, 0, 0};
constexpr Colour Title{1, 0.79f, 0.17f, 1}, Gold{1, 0.79f, 0.27f, 1}, Plain{0.69f, 0.82f, 0.84f, 1};
constexpr Colour Quiet{0.2f, 0.23f, 0.25f, 1}, Disc{0.87f, 0.94f, 0.94f, 1}, Cross{0.08f, 0.13f, 0.17f, 1};
constexpr Colour Dark{0, 0, 0, 0.5f}, Shade{0, 0, 0, 0.35f};
constexpr Vec2 Middle{0.5f, 0.5f}, Top{0.5f, 1};

// canvas units
constexpr Vec2 LineSize{432, 28}, OptionSize{424, 60}, CancelSize{130, 32}, CancelAt{0, -53};
constexpr float Cut = 24, BelowTop = 24, Apart = 68, CrossSize = 52, CrossIn = 4, SignSize = 26, SpinnerAt = -240;
constexpr float Least = 12;    // letters

constexpr float Comes = 0.22f, Turns = -180;    // seconds; degrees in one

Ui::Label& Words(Ui::Box& box, const std::string& text, float size, const Colour& colour)
{
    auto& label = box.New("Label").Fill().Add<Ui::Label>();
    label.text = text;
    label.size = size;
    label.least = std::min(Least, size);
    label.colour = colour;
    label.align = Middle;
    label.touchable = false;
    return label;
}

Ui::Picture& Sign(Ui::Box& parent, const char* id, Vec2 at, const Colour& colour)
{
    auto& sign = parent.New(id).Pin(Middle, at, {SignSize, SignSize}).Add<Ui::Picture>();
    sign.sprite = DeviceArt::Packaged(id);
    sign.way = Ui::Picture::Way::Whole;
    sign.colour = colour;
    sign.touchable = false;
    return sign;
}

}

/// Heights are measured from its middle.
struct AdCard::Look {
    Vec2 size;
    float title, line, status, options;
    float titleSize, margin;
    bool inside;    // in the middle of the darkened game; else at its upper edge
};
const AdCard::Look AdCard::looks[] = {{{548, 150}, 48, 17, -16, 0, 16, 32, false},
                                      {{548, 304}, 94, 53, 12, -56, 22, 84, true},
                                      {{548, 370}, 146, 108, 74, 16, 22, 84, true}};

AdCard::AdCard(Component& owner, Kind kind, const char* title, const std::string& line,
               const std::vector<Option>& options, const Action& close)
    : look(looks[int(kind)]),
      root(owner.world.Create("Rewarded ad loading", &owner.object)),
      before(Ui::Screens::Of(owner.world).focus.On())
{
    auto& canvas = root->Add<Ui::Canvas>();
    canvas.order = Layer::Advertisement;
    fade = canvas.box.Add<Ui::Fade>();
    canvas.box.New("Shield").Fill().Add<Ui::Picture>().colour = look.inside ? Dark : Unseen;
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();

    const Vec2 edge = look.inside ? Middle : Top;
    card = safe->New("Ad status").Pin(edge, {0, look.inside ? 0 : -BelowTop}, look.size);
    auto& paper = card->Add<ArcadePanel>();
    paper.corner = Cut;
    paper.colour = Paper;
    card->Add<Ui::Spread>();
    Line(title, look.title, look.titleSize, Title).bold = !look.inside;
    Line(line, look.line, 20, White);
    status = Line("", look.status, 16, White);
    if (!look.inside) spinner = Sign(*card, "rotate-ccw", {SpinnerAt, 0}, Title).box;

    Ref<Ui::Control> first;    // where keys and gamepad begin
    if (kind != Kind::Offer) first = Undecided();
    float height = look.options;
    for (const Option& option : options) {
        Button& button = AddOption(option, std::exchange(height, height - Apart));
        if (!first) first = button;
    }
    if (close) {
        Button& way = AddWayOut(close);
        wayOut = way.box;
        if (!first) first = way;
    }
    Ui::Screens::Of(owner.world).focus.Set(first.Get());
    Frame();
}

AdCard::~AdCard()
{
    if (!root) return;
    Ui::Screens::Of(root->world).focus.Set(before.Get());
    Destroy(root);
}

Ui::Label& AdCard::Line(const std::string& text, float height, float size, const Colour& colour)
{
    return Words(card->New("Line").Pin(Middle, {0, height}, LineSize), text, size, colour);
}

AdCard::Button& AdCard::AddButton(const char* name, Vec2 at, Vec2 size, const Action& press)
{
    auto& button = card->New(name).Pin(Middle, at, size).Add<Button>();
    button.clicked = press;
    return button;
}

AdCard::Button& AdCard::AddOption(const Option& option, float height)
{
    Button& button = AddButton(option.name, {0, height}, OptionSize, option.choose);
    const bool only = look.options < 0;
    auto& panel = button.box.Add<ArcadePanel>();
    panel.colour = only ? Gold : Plain;
    button.target = panel;
    button.box.Add<PopupButtonFeedback>().pulse = only;
    Words(button.box, option.name, 25, Ink);
    return button;
}

/// A cross that is as easy to hit as the offer beside it.
AdCard::Button& AdCard::AddWayOut(const Action& press)
{
    if (!look.inside) {
        Button& cancel = AddButton("Cancel", CancelAt, CancelSize, press);
        auto& panel = cancel.box.Add<ArcadePanel>();
        panel.colour = Quiet;
        cancel.target = panel;
        Words(cancel.box, "Cancel", 20, White);
        return cancel;
    }
    const Vec2 corner = look.size * 0.5f - Vec2{CrossIn, CrossIn};
    Button& cross = AddButton("Close offer", corner, {CrossSize, CrossSize}, press);
    auto& disc = cross.box.Add<Ui::Picture>();
    disc.radius = CrossSize / 2;
    disc.colour = Disc;
    cross.target = disc;
    auto& shadow = cross.box.Add<Ui::DropShadow>();
    shadow.colour = Shade;
    shadow.offset = Vec2{0, -3};
    cross.box.Add<PopupButtonFeedback>();
    Sign(cross.box, "x", {}, Cross);
    return cross;
}

/// Keys and gamepad begin above the answers, so that none is chosen beforehand, nor by a second press on the card before.
Ui::Control& AdCard::Undecided()
{
    Button& nothing = AddButton("Undecided", {0, look.title}, LineSize, {});
    nothing.SetUsable(false);
    return nothing;
}

void AdCard::Frame()
{
    if (!root) return;
    const float seconds = root->world.clock.UnscaledDelta();
    const float fitted = std::min((safe->Size().x - look.margin) / look.size.x, 1.f);
    const float t = look.inside ? Hold01((elapsed += seconds) / Comes) : 1, left = 1 - t;
    const float comes = 1 - 0.1f * left * left * left + 0.025f * std::sin(std::numbers::pi_v<float> * t);
    fade->alpha = Hold01(2 * t);
    card->scale = Vec2{1, 1} * (fitted * comes);
    if (spinner) spinner->turn = std::fmod(spinner->turn() + Turns * seconds, 360.f);
    rim.Follow(*root);
}

}
