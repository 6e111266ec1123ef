#include "game/town/panel_parts.h"

#include "engine/ui/picture.h"

namespace KelboGame::Town::PanelParts {

using namespace Engine;

Ui::Box& Rect(Ui::Box& parent, std::string_view name, const Area& at)
{
    Ui::Box& box = parent.New(name).Fill();
    box.anchorLow = at.low;
    box.anchorHigh = at.high;
    return box;
}

Ui::Box& Dim(Ui::Box& parent, float alpha)
{
    constexpr float Notch = 300;    // units round the safe area that may still be screen
    Ui::Box& dimming = Rect(parent, "Dimming", {{0, 0}, {1, 1}});
    dimming.SetOffsets({-Notch, -Notch}, {Notch, Notch});
    dimming.Add<Ui::Picture>().colour = Colour{0, 0, 0, alpha};
    return dimming;
}

Ui::Label& Text(Ui::Box& parent, std::string_view name, const Area& at, const Look& look)
{
    constexpr float Least = 12;    // canvas units
    auto& label = Rect(parent, name, at).Add<Ui::Label>();
    label.size = look.size;
    label.least = std::min(Least, look.size);
    label.colour = look.colour;
    label.align = Vec2{look.align, 0.5f};
    label.bold = look.bold;
    label.spacing = look.spacing;
    label.touchable = false;
    return label;
}

}
