#include "game/town/town_prompt.h"

#include "game/ui/device_ui.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Back{0.045f, 0.065f, 0.075f, 0.94f}, Rim{0.65f, 0.84f, 0.79f, 0.35f}, Ink{0.92f, 0.94f, 0.93f, 1};
constexpr Vec2 Size{280, 64}, Sign{36, 36}, Photo{62, 48}, NextRow{0, 76};
// On foot over the thumb that jumps, like the buttons of the house; in a vehicle between the upper buttons, which reach
// farther in from the left.
constexpr Vec2 OnFoot{1, 0.5f}, OnFootAt{-20, -114}, Driving{0.5f, 1}, DrivingAt{44, -64};
constexpr float BelowButtons = -84;
constexpr Vec2 OverTalk{0, 116};

}

void TownPrompt::Build(Ui::Box& screen, std::string_view name, std::function<void()> press, int row)
{
    this->row = row;
    auto& back = screen.New(name).Add<Ui::Picture>();
    back.colour = Back;
    back.radius = DeviceUI::Rounded;
    auto& rim = back.box.Add<Ui::Outline>();
    rim.colour = Rim;
    sign = back.box.New("Action icon").Pin({0, 0.5f}, {14, 0}, {36, 36}).Add<Ui::Picture>();
    sign->way = Ui::Picture::Way::Whole;
    label = back.box.New("Label").Fill().Add<Ui::Label>();
    label->box.SetOffsets({62, 4}, {-14, -4});
    label->size = 20;
    label->least = 14;
    label->bold = true;
    sign->colour = label->colour = Ink;
    sign->touchable = label->touchable = false;
    button = back.box.Add<Ui::Button>();
    button->target = back;
    button->clicked = std::move(press);
    button->offered = true;
    Hide();
}

void TownPrompt::Show(std::string_view text, const std::string& icon, bool driving)
{
    if (!button) return;
    label->text = std::string(text);
    if (shown != icon) sign->sprite = DeviceArt::Packaged(icon);
    shown = icon;
    Place(false, driving);
}

void TownPrompt::Show(std::string_view text, const Ui::SpriteRef& badge)
{
    if (!button) return;
    label->text = std::string(text);
    sign->sprite = badge;
    shown.clear();
    Place(true, false);
}

void TownPrompt::Place(bool photo, bool driving)
{
    sign->colour = photo ? Colour{1, 1, 1, 1} : Ink;
    sign->box.Pin({0, 0.5f}, {photo ? 8.f : 14.f, 0}, photo ? Photo : Sign);
    label->box.SetOffsets({photo ? 78.f : 62.f, 4}, {-14, -4});
    if (driving) button->box.Pin(Driving, covered > 0 ? Vec2{-covered / 2, BelowButtons} : DrivingAt, Size);
    else button->box.Pin(OnFoot, OnFootAt + NextRow * float(row) + (talks ? OverTalk : Vec2{}), Size);
    button->object.SetActive(true);
}

void TownPrompt::StandBeside(std::optional<float> phoneLeft)
{
    if (!button) return;
    Ui::Box& screen = *button->box.Outer();
    Vec2 edge;
    covered = phoneLeft && screen.ToLocal({*phoneLeft, 0}, edge) ? screen.Local().high.x - edge.x : 0;
}

void TownPrompt::Hide()
{
    if (button) button->object.SetActive(false);
}

}
