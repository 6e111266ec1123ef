#include "game/devices/shell/device_page.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr float Wide = 600;

class SettingsPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        const float width = std::min(w - 40, 540.f);
        shell.Header(on, "Settings", w);
        ui.Symbol(
            on, "Asset credits", "info", {w - 104, 20, 38, 38}, [this] { state.OpenApp("Credits", true); }, ui.Ink);
        ui.Text(on, w > Wide ? "Tavren's PC" : "Tavren's Deveza", {20, 88, width, 34}, {22, {}, true});
        Switches(on, width);
        Levels(on, width);
        if (w > Wide) Storage(on, width + 54, w - width - 78, 136, 206);
        else Storage(on, 20, width, 438, h - 57);
    }

    void Switches(Ui::Box& on, float width)
    {
        const auto add = [&](const char* name, float y, bool& value) {
            ui.Toggle(on, name, 20, y, width, value, [this, &value](bool to) {
                value = to;
                state.SettingsChanged();
                shell.Render();
            });
        };
        add("Wi-Fi", 136, data.wifi);
        add("Flight mode", 182, data.airplane);
        add("Dark mode", 228, data.dark);
    }

    void Levels(Ui::Box& on, float width)
    {
        ui.Text(on, "Display brightness", {20, 284, width, 27}, {17});
        ui.Slider(on, "Brightness", 20, 318, width, data.brightness,
                  [this](float to) { data.brightness = std::max(to, DeviceSave::Darkest); });
        ui.Text(on, "Device volume", {20, 355, width, 27}, {17});
        ui.Slider(on, "Volume", 20, 390, width, data.volume, [this](float to) { data.volume = to; });
    }

    void Storage(Ui::Box& on, float x, float width, float textY, float buttonY)
    {
        const std::string used = "Storage  " + Megabytes(life.Library().UsedBytes()) + " / 128 MB";
        ui.Text(on, used, {x, textY, width, 50}, {16, ui.Muted});
        ui.Button(on, "Save settings", {x, buttonY, width, 40}, [this] {
            if (state.SaveSettings()) state.Notify("Settings saved");
        });
    }
};

const DevicePage::Of<SettingsPage> page("Settings");

}

}
