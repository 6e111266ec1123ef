#include "game/base/mobile_play_update.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr const char *Install = "Tap Open Store to install Codewren.",
                     *Dial = "Copy an 8-digit code. In the in-game Phone, tap Paste and then Call.",
                     *Patience = "If the store says the app is unavailable, check back later.";
constexpr Colour Line{0.5f, 0.55f, 0.6f, 0.25f}, Mint{0.82f, 0.95f, 0.9f, 1};
constexpr Colour Pine{0.045f, 0.32f, 0.28f, 1}, Store{0.045f, 0.36f, 0.31f, 1};

/// How one comes by the codes that bring vehicles.
class CodePage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        const float width = w - 32;
        ui.Text(on, "Access codes", {16, 5, width, 47}, {29, {}, true});
        auto& picture = ui.Panel(on, "Phone and code ticket", {16, 55, width, 142}, White);
        picture.sprite = life.art->Icon("code-guide");
        picture.way = Ui::Picture::Way::Whole;

        Step(on, 216, width, "download", "1. Install our code app", Install);
        ui.Panel(on, "Step divider", {16, 326, width, 1}, Line);
        Step(on, 341, width, "clipboard-paste", "2. Dial your code", Dial);

        ui.Text(on, Patience, {16, h - 116, width, 40}, {14, ui.Muted, false, {0.5f, 0.5f}});
        const auto open = [this] { MobilePlayUpdate::OpenCodewrenStore(life.world); };
        Ui::Box& button = ui.Button(on, "Open Store", {16, h - 66, width, 50}, open, Store).box;
        ui.Icon(button, "arrow-up-right", width - 32, 16, 18, White);
    }

    void Step(Ui::Box& on, float y, float width, const char* icon, const char* title, const char* text)
    {
        Ui::Box& plate = ui.Panel(on, icon, {16, y + 3, 38, 38}, Mint, DeviceUI::Rounded).box;
        ui.Icon(plate, icon, 8, 8, 22, Pine);
        ui.Text(on, title, {66, y, width - 50, 29}, {19, {}, true});
        ui.Text(on, text, {66, y + 32, width - 50, 70}, {16, ui.Muted, false, {0, 1}});
    }
};

const DevicePage::Of<CodePage> page("Code");

}

}
