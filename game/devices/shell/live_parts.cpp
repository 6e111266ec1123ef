#include "game/devices/shell/device_shell.h"

/// Parts of pages that many of them have, and that change by themselves.
namespace KelboGame::Devices {

namespace {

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

void DeviceShell::BottomTab(Ui::Box& on, std::string_view name, const std::string& icon, float x, float y, float w,
                            bool selected, DeviceUI::Action click)
{
    const Colour& colour = selected ? ui.Ink : ui.Muted;
    ui.Symbol(on, name, icon, {x, y, w, 31}, std::move(click), colour);
    ui.Text(on, name, {x + 1, y + 30, w - 2, 22}, {11, colour, selected, {0.5f, 0.5f}});
}

std::string DeviceShell::FormatTime(double seconds)
{
    const int whole = int(seconds);
    char text[24];
    std::snprintf(text, sizeof text, "%02d:%02d", whole / 60, whole % 60);
    return text;
}

}
