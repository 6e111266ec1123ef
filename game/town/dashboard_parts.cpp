#include "game/town/dashboard_parts.h"

#include "game/ui/device_ui.h"

namespace KelboGame::Town {

using namespace Engine;

Ui::Picture& Plate(Ui::Box& parent, std::string_view name, Vec2 anchor, Vec2 at, Vec2 size)
{
    auto& plate = Centred(parent, name, anchor, at, size).Add<Ui::Picture>();
    plate.colour = Colour{0.025f, 0.028f, 0.033f, 0.78f};
    plate.radius = 16;
    return plate;
}

Ui::Label& Words(Ui::Box& parent, std::string_view name, Vec2 at, Vec2 size, float letters, bool bold)
{
    auto& label = Centred(parent, name, Middle, at, size).Add<Ui::Label>();
    label.size = letters;
    label.bold = bold;
    label.align = Middle;
    label.wraps = false;
    label.touchable = false;
    label.box.Add<Ui::DropShadow>().colour = Colour{0, 0, 0, 0.85f};
    return label;
}

void Explain(Ui::Box& button, std::string_view what, Ui::Label& hint)
{
    auto& tells = button.Add<DeviceHint>();
    tells.text = what;
    tells.show = [hint = Ref(hint)](std::string_view text) { hint->text = std::string(text); };
}

Ui::Picture& Sign(Ui::Box& parent, const std::string& icon, Vec2 at, Vec2 size, const Colour& colour)
{
    auto& sign = Centred(parent, "Icon", Middle, at, size).Add<Ui::Picture>();
    sign.sprite = DeviceArt::Packaged(icon);
    sign.way = Ui::Picture::Way::Whole;
    sign.colour = colour;
    sign.touchable = false;
    return sign;
}

ChargedButton ChargedButton::Build(Ui::Box& safe, const std::string& name, const std::string& icon,
                                   const Colour& colour, std::function<void()> clicked)
{
    auto& back = Centred(safe, name, {1, 0}, {-202, 246}, {78, 78}).Add<Ui::Picture>();
    back.colour = {0.035f, 0.042f, 0.05f, 0.88f};
    back.radius = 20;
    Ui::Picture& ring = Sign(back.box, "pop-recharge-ring", {}, {74, 74}, colour);
    ring.way = Ui::Picture::Way::Radial;
    Sign(back.box, icon, {0, 9}, {48, 38});
    Words(back.box, "Label", {0, -18}, {52, 20}, 14).text = name;
    auto& button = back.box.Add<Ui::Button>();
    button.target = back;
    button.offered = true;
    button.clicked = std::move(clicked);
    return {button, ring};
}

}
