#include "engine/ui/one_size.h"
#include "game/devices/shell/device_shell.h"

#include <cstring>

/// Parts of pages that many of them have, and that change by themselves.
namespace KelboGame::Devices {

namespace {

constexpr float Beside = 3, Rim = 4;    // letters of room with each name; units

class EachSecondCall final : public Engine::Component {
public:
    std::function<void()> what;

    void Started() override { due = world.clock.Unscaled() + 1; }
    void Frame() override
    {
        if (world.clock.Unscaled() < due) return;
        due = world.clock.Unscaled() + 1;
        what();
    }

private:
    double due = 0;
};

}

void DeviceShell::EachSecond(Ui::Box& on, std::function<void()> what)
{
    what();
    on.Add<EachSecondCall>().what = std::move(what);
}

Ui::Label& DeviceShell::LiveText(Ui::Box& on, std::function<std::string()> text, const DeviceUI::Place& place,
                                 const DeviceUI::Look& look)
{
    auto& label = ui.Text(on, "", place, look);
    EachSecond(label.box, [&label, text = std::move(text)] { label.text = text(); });
    return label;
}

/// In a small phone's letters long names need more room than short ones.
void DeviceShell::BottomTabs(Ui::Box& page, float top, float w, Tabs tabs, bool tall)
{
    Ui::Box& on = ui.Rect(page, "Tabs", {0, top, w, tall ? 2 * TallTab : 58});
    on.Add<Ui::OneSize>();    // with each other, not with the page
    if (tall) return TallTabs(on, w, tabs);
    const auto share = [this](const BottomTab& tab) { return Held() ? Beside + float(std::strlen(tab.name)) : 1; };
    float all = 0, x = Held() ? Rim : 0;
    w -= 2 * x;
    for (const BottomTab& tab : tabs) all += share(tab);
    for (const BottomTab& tab : tabs) {
        const float wide = w * share(tab) / all;
        const Colour& colour = tab.selected ? ui.Ink : ui.Muted;
        ui.Symbol(on, tab.name, tab.icon, {x, 0, wide, 31}, tab.click, colour);
        ui.Text(on, tab.name, {x + 1, 30, wide - 2, 22}, {11, colour, tab.selected, {0.5f, 0.5f}});
        x += wide;
    }
}

void DeviceShell::TallTabs(Ui::Box& on, float w, Tabs tabs)
{
    const float wide = (w - 2 * Rim) / 2;
    for (int i = 0; const BottomTab& tab : tabs) {
        const DeviceUI::Place place{Rim + wide * float(i % 2), TallTab * float(i / 2), wide, TallTab};
        const Colour& colour = tab.selected ? ui.Ink : ui.Muted;
        Ui::Box& button = TapPanel(on, tab.name, place, {0, 0, 0, 0}, tab.click).box;
        ui.Icon(button, tab.icon, 3, (TallTab - 22) / 2, 22, colour);
        ui.Text(button, tab.name, {29, 0, wide - 29, TallTab}, {13, colour, tab.selected});
        i++;
    }
}

std::string DeviceShell::FormatTime(double seconds)
{
    const int whole = int(seconds);
    char text[24];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60, whole % 60);
    return text;
}

}
