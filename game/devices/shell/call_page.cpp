#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Colour Red{0.9f, 0.12f, 0.2f, 1};

class CallPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Phone", w);
        ui.Icon(on, "user-round", (w - 80) / 2, 118, 80, Legible(ui.Accent));
        ui.Text(on, state.CallName(), {20, 221, w - 40, 50}, {30, {}, true, Middle, 18}).wraps = false;
        status = ui.Text(on, "", {20, 284, w - 40, 60}, {19, ui.Muted, false, Middle});
        const auto mute = [this] {
            state.MuteCall();
            shell.Render();
        };
        ui.Button(on, state.MicrophoneMuted() ? "Unmute" : "Mute", {w / 2 - 70, 382, 140, 40}, mute);
        ui.Button(
            on, "End call", {w / 2 - 36, h - 113, 72, 62}, [this] { state.EndCall(); }, Red, "phone-off");
        Frame();
    }

    std::function<bool()> Bookmark() override
    {
        return [this] { return state.Calling(); };
    }

    void Frame() override
    {
        const int seconds = state.CallSeconds();
        status->text = state.CallStatus() + ("\n" + (seconds ? DeviceShell::FormatTime(seconds) : ""));
    }

    Ref<Ui::Label> status;
};

const DevicePage::Of<CallPage> page("Call");

}

}
