#include "game/devices/shell/device_page.h"
#include "game/devices/shell/formats.h"
#include "game/devices/shell/quick_switch.h"

/// Both sides of the shade as whole pages. On the phone their names open the shade itself, and the laptop has neither.
namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float Wide = 600;
constexpr Colour Quiet{0.82f, 0.88f, 0.94f, 1}, Pale{0.91f, 0.94f, 0.99f, 0.93f}, Glass{0.88f, 0.93f, 0.98f, 0.14f};
constexpr Colour Dark{0.07f, 0.09f, 0.13f, 1}, Grey{0.29f, 0.33f, 0.39f, 1}, Lit{0.14f, 0.46f, 0.92f, 1};

class ShadePage : public DevicePage {
public:
    using DevicePage::DevicePage;

    Ground On() const override { return Ground::DimWallpaper; }
    bool ShowsUploads() const override { return true; }

    void Draw(Ui::Box& on, float w, float) override
    {
        if (w > Wide) return;
        told = Now();
        DrawPage(on);
    }

    void Frame() override
    {
        if (!(Now() == told)) shell.Render();
    }

protected:
    virtual void DrawPage(Ui::Box& on) = 0;

    void To(Ui::Box& on, const char* name, const char* app, const char* icon, const DeviceUI::Place& place)
    {
        ui.Symbol(
            on, name, icon, place, [this, app] { state.OpenApp(app, true); }, White);
    }

    void Closing(Ui::Box& on, const char* name)
    {
        ui.Symbol(
            on, name, "chevron-down", {126, 532, 62, 34}, [this] { state.Back(); }, White);
    }

private:
    std::pair<bool, bool> Now() const { return {state.Calling(), life.Recording()}; }

    std::pair<bool, bool> told;
};

class NotificationsPage final : public ShadePage {
    using ShadePage::ShadePage;

    void DrawPage(Ui::Box& on) override
    {
        ui.Text(on, "Notifications", {22, 13, 230, 42}, {25, White, true});
        To(on, "Quick settings", "Quick", "settings", {267, 16, 32, 32});
        shell.LiveText(on, Today, {22, 59, 268, 28}, {15, Quiet});
        next = 111;
        const auto app = [this](const char* name) { return [this, name] { state.OpenApp(name, true); }; };
        if (state.Calling())
            Notice(on, "Phone", "mobile-phone", state.CallName() + " - " + state.CallStatus(), app("Call"));
        if (state.Uploading()) Notice(on, "VIzev", "app-vizev", "Upload in progress", app("Upload"));
        if (life.Recording()) Notice(on, "Camera", "mobile-camera", "Recording your vlog", app("Camera"));
        if (!data.clips.empty()) {
            const auto clip = data.clips.front();
            Notice(on, "Gallery", "mobile-gallery", clip->title, [this, clip] { life.Clips().View(clip, false); });
        }
        if (next == 111) ui.Text(on, "No notifications", {22, 240, 270, 44}, {20, White, false, Middle});
        Closing(on, "Close notifications");
    }

    void Notice(Ui::Box& on, const char* title, const char* icon, const std::string& text, DeviceUI::Action open)
    {
        Ui::Box& card = shell.TapPanel(on, title, {18, next, 278, 88}, Pale, std::move(open)).box;
        ui.Icon(card, icon, 13, 22, 36, White);
        ui.Text(card, title, {63, 10, 201, 28}, {17, Dark, true});
        ui.Text(card, text, {63, 39, 201, 39}, {14, Grey});
        next += 100;
    }

    float next = 0;    // where the next notice stands
};

class QuickPage final : public ShadePage {
    using ShadePage::ShadePage;

    void DrawPage(Ui::Box& on) override
    {
        To(on, "Notifications", "Notifications", "bell", {16, 12, 40, 36});
        ui.Text(on, "Quick settings", {65, 10, 195, 40}, {22, White, true});
        To(on, "Settings", "Settings", "settings", {265, 12, 36, 36});
        for (int i = 0; const QuickSwitch& tile : QuickSwitches) {
            Tile(on, tile, {18 + 144 * float(i % 2), 74 + 79 * float(i / 2), 136, 64});
            i++;
        }
        Ui::Box& levels = ui.Panel(on, "Display controls", {18, 236, 280, 126}, Glass, DeviceShell::Card).box;
        Level(levels, "Brightness", "sun", 18, data.brightness, DeviceSave::Darkest);
        Level(levels, "Device volume", "volume-2", 70, data.volume, 0);
        ui.Text(on, "Media output", {30, 383, 246, 29}, {16, White, true});
        Media(ui.Panel(on, "Media status", {18, 421, 280, 98}, Glass, DeviceShell::Card).box);
        Closing(on, "Close panel");
    }

    void Tile(Ui::Box& on, const QuickSwitch& tile, const DeviceUI::Place& place)
    {
        const auto toggle = [this, &tile] {
            tile.toggle(data);
            state.SettingsChanged();
            shell.Render();
        };
        Ui::Box& button = shell.TapPanel(on, tile.name, place, tile.on(data) ? Lit : Glass, toggle).box;
        ui.Icon(button, tile.icon, 14, 18, 27, White);
        ui.Text(button, tile.name, {49, 7, 83, 50}, {15, White, true});
    }

    void Level(Ui::Box& on, const char* name, const char* icon, float y, float& value, float least)
    {
        ui.Icon(on, icon, 13, y + 4, 23, White);
        ui.Slider(on, name, 50, y, 211, value, [&value, least](float to) { value = std::max(to, least); });
    }

    void Media(Ui::Box& on)
    {
        const bool calls = state.Calling();
        ui.Icon(on, calls ? "phone" : state.Uploading() ? "upload" : "video", 16, 31, 28, White);
        ui.Text(on,
                calls               ? state.CallName()
                : state.Uploading() ? "Uploading video"
                                    : "Tavren's Deveza",
                {65, 12, 200, 35}, {18, White, true});
        ui.Text(on, calls ? state.CallStatus() : Count(std::ssize(data.clips), "saved moments"), {65, 52, 200, 26},
                {14, Quiet});
    }
};

const DevicePage::Of<NotificationsPage> notifications("Notifications");
const DevicePage::Of<QuickPage> quick("Quick");

}

}
