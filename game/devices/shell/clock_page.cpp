#include "game/devices/shell/device_page.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Colour Grey{0.35f, 0.4f, 0.47f, 1};

/// Shows the device's time, and a stopwatch that runs on while nobody looks.
class ClockPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float) override
    {
        const float a = w - 40;
        shell.Header(on, "Clock", w);
        shell.LiveText(on, [this] { return shell.Time(); }, {20, 100, a, 78}, {55, {}, false, Middle});
        shell.LiveText(on, Today, {20, 184, a, 35}, {18, ui.Muted, false, Middle});

        ui.Text(on, "Stopwatch", {20, 270, a, 33}, {22, {}, true, Middle});
        passed = ui.Text(on, "", {20, 320, a, 76}, {48, {}, false, Middle});
        ui.Button(on, started ? "Pause" : "Start", {w / 2 - 124, 427, 116, 44}, [this] { Turn(); });
        ui.Button(
            on, "Reset", {w / 2 + 8, 427, 116, 44}, [this] { Reset(); }, Grey);
        Frame();
    }

    void Frame() override { passed->text = DeviceShell::FormatTime(Passed()); }

    double Passed() const { return before + (started ? life.Clock().Unscaled() - *started : 0); }

    void Turn()
    {
        before = Passed();
        started = started ? std::nullopt : std::optional(life.Clock().Unscaled());
        shell.Render();
    }

    void Reset()
    {
        before = 0;
        started.reset();
        shell.Render();
    }

    Ref<Ui::Label> passed;
    double before = 0;    // seconds until the last pause
    std::optional<double> started;
};

const DevicePage::Of<ClockPage> page("Clock");

}

}
