#include "engine/ui/one_size.h"
#include "game/devices/shell/device_shell.h"

#include <cstring>

/// Parts of pages that many of them have, and that change by themselves.
namespace KelboGame::Devices {

namespace {

constexpr float Beside = 3;               // letters of room with each name
constexpr float Rim = 4, TabSign = 22;    // units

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
        AddTab(on, tab, {x, 0, wide, 52}, {(wide - TabSign) / 2, 4.5f}, {1, 30, wide - 2, 22},
               {.size = 11, .align = {0.5f, 0.5f}});
        x += wide;
    }
}

void DeviceShell::TallTabs(Ui::Box& on, float w, Tabs tabs)
{
    const float wide = (w - 2 * Rim) / 2;
    for (int i = 0; const BottomTab& tab : tabs) {
        const DeviceUI::Place place{Rim + wide * float(i % 2), TallTab * float(i / 2), wide, TallTab};
        AddTab(on, tab, place, {3, (TallTab - TabSign) / 2}, {29, 0, wide - 29, TallTab}, {.size = 13});
        i++;
    }
}

/// Sign and name are one button. The gamepad's rim goes round the sign.
void DeviceShell::AddTab(Ui::Box& on, const BottomTab& tab, const DeviceUI::Place& place, Vec2 sign,
                         const DeviceUI::Place& name, DeviceUI::Look look)
{
    look.colour = tab.selected ? ui.Ink : ui.Muted;
    look.bold = tab.selected;
    Ui::Button& button = TapPanel(on, tab.name, place, {0, 0, 0, 0}, tab.click);
    button.target = ui.Icon(button.box, tab.icon, sign.x, sign.y, TabSign, look.colour);
    ui.Text(button.box, tab.name, name, look);
}

std::string DeviceShell::FormatTime(double seconds)
{
    const int whole = int(seconds);
    char text[24];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60, whole % 60);
    return text;
}

}
