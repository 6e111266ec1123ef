#include "engine/data/dates.h"
#include "game/devices/shell/device_gesture.h"
#include "game/devices/shell/device_page.h"
#include "game/devices/shell/quick_switch.h"

/// What the shade shows.
namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1}, Quiet{0.77f, 0.82f, 0.89f, 1}, Unseen{0, 0, 0, 0};
constexpr Colour On{0.15f, 0.43f, 0.9f, 1}, Off{0.21f, 0.24f, 0.29f, 1}, Card{0.17f, 0.195f, 0.23f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};

}

DeviceShade::Facts DeviceShade::Now() const
{
    DeviceState& state = shell.life.State();
    const auto& clips = shell.life.Library().data.clips;
    return {state.Calling(), shell.life.Recording(), state.Uploading(), state.Creator.Available(state.wallet) > 0,
            clips.empty() ? "" : clips.front()->id};
}

void DeviceShade::Render()
{
    DeviceUI::Clear(*content);
    shell.ui.Hint("");    // to what was there
    told = Now();
    const Vec2 size = sheet->extra;
    Head(size.x);
    if (quick) QuickSettings(size.x, size.y);
    else Notifications(size.x, size.y);

    auto& grip = shell.ui.Panel(*content, "Swipe up to dismiss", {size.x / 2 - 44, size.y - 34, 88, 26}, Unseen);
    grip.touchable = true;
    shell.ui.Panel(grip.box, "Handle", {26, 12, 36, 4}, {0.65f, 0.69f, 0.76f, 1}, 2);
    auto& swipes = grip.box.Add<DeviceSystemGesture>();
    swipes.up = swipes.tap = [this] { Dismiss(); };
}

void DeviceShade::Head(float w)
{
    DeviceUI& ui = shell.ui;
    const auto today = [] { return Engine::Dates::Show(Engine::Dates::Local(), "ddd, d MMM"); };
    shell.LiveText(*content, [this] { return shell.Time(); }, {18, 4, 120, 49}, {32, White, true});
    shell.LiveText(*content, today, {18, 50, w - 104, 26}, {14, Quiet});
    ui.Symbol(
        *content, quick ? "Show notifications" : "Show quick settings", quick ? "bell" : "layout-grid",
        {w - 98, 15, 36, 36}, [this] { Open(!quick); }, White);
    ui.Symbol(
        *content, "Phone settings", "settings", {w - 54, 15, 36, 36}, [this] { ShowApp("Settings"); }, White);
}

void DeviceShade::ShowApp(const std::string& app)
{
    const std::string opened = app;    // a redraw may destroy who asks
    Reset();
    shell.life.State().OpenApp(opened, true);
}

void DeviceShade::QuickSettings(float w, float h)
{
    Tiles(w);
    const bool tall = h > 390;
    Levels(w, tall);
    if (!tall) return;
    DeviceState& state = shell.life.State();
    shell.ui.Text(*content, "Media output", {22, 380, w - 44, 30}, {18, White, true});
    shell.ui.Text(*content,
                  shell.life.Recording() ? "Recording your vlog"
                  : state.Uploading()    ? "Uploading video"
                                         : "Tavren's Deveza",
                  {22, 418, w - 44, 35}, {16, Quiet});
}

void DeviceShade::Tiles(float w)
{
    DeviceSave& data = shell.life.Library().data;
    const int columns = w > 400 ? 4 : 2;
    const float width = (w - 36 - 8 * float(columns - 1)) / float(columns);
    for (int i = 0; const QuickSwitch& tile : QuickSwitches) {
        const DeviceUI::Place place{18 + (width + 8) * float(i % columns), 92 + 75 * float(i / columns), width, 67};
        const auto toggle = [this, change = tile.toggle] {
            change(shell.life.Library().data);
            shell.life.State().SettingsChanged();
            shell.Render();    // the page below may show it, too
            Render();
        };
        Ui::Box& on = shell.TapPanel(*content, tile.name, place, tile.on(data) ? On : Off, toggle).box;
        shell.ui.Icon(on, tile.icon, 12, 9, 25, White);
        shell.ui.Text(on, tile.name, {12, 36, width - 20, 26}, {13, White, true});
        i++;
    }
}

void DeviceShade::Levels(float w, bool tall)
{
    DeviceSave& data = shell.life.Library().data;
    const float top = w > 400 ? 177 : 252;
    const auto add = [&](const char* name, const char* icon, float y, float& value, float least) {
        shell.ui.Icon(*content, icon, 21, y + 3, 24, White);
        auto& slider = shell.ui.Slider(*content, name, 62, y, w - 84, value,
                                       [&value, least](float to) { value = std::max(to, least); });
        slider.object.Add<DeviceCommitOnRelease>().commit = [this] {
            shell.life.State().SaveSettings();
            shell.Render();
        };
    };
    add("Brightness", "sun", top + 5, data.brightness, DeviceSave::Darkest);
    if (tall) add("Device volume", "volume-2", top + 57, data.volume, 0);
}

std::vector<DeviceShade::Notice> DeviceShade::Notices()
{
    const DeviceState& state = shell.life.State();
    const auto app = [this](const char* name) { return [this, name] { ShowApp(name); }; };
    std::vector<Notice> all;
    if (told.calling)
        all.push_back({"Phone", "mobile-phone", state.CallName() + " - " + state.CallStatus(), app("Call")});
    if (told.recording) all.push_back({"Camera", "mobile-camera", "Recording your vlog", app("Camera")});
    if (told.uploading) all.push_back({"VIzev", "app-vizev", "Upload in progress", app("Upload")});
    if (told.earned) all.push_back({"Creator Studio", "app-studio", "New earnings ready in Bank", app("Studio")});
    if (!told.newestClip.empty() && told.newestClip != dismissedClip) {
        const auto clip = shell.life.Library().data.clips.front();
        all.push_back({"Gallery", "mobile-gallery", clip->title, [this, clip] {
                           Reset();
                           shell.life.Clips().View(clip, false);
                       }});
    }
    return all;
}

void DeviceShade::Notifications(float w, float h)
{
    DeviceUI& ui = shell.ui;
    const std::vector<Notice> notices = Notices();
    Ui::Box& list = ui.Scroll(*content, "Notification list", {16, 94, w - 32, h - 148});
    const float width = w - 32;
    for (const Notice& notice : notices) {
        Ui::Box& row = ui.Row(list, notice.title, width, 91);
        Ui::Box& on = shell.TapPanel(row, notice.title, {0, 0, width, 87}, Card, notice.open).box;
        ui.Icon(on, notice.icon, 12, 15, 32, White);
        ui.Text(on, notice.title, {57, 9, width - 70, 27}, {16, White, true});
        ui.Text(on, notice.text, {57, 37, width - 70, 44}, {13, Quiet});
    }
    if (notices.empty()) ui.Text(*content, "No notifications", {18, 180, w - 36, 48}, {19, Quiet, false, Middle});
    ui.Symbol(
        *content, "Clear notifications", "trash-2", {w - 58, h - 45, 36, 34},
        [this] {
            dismissedClip = Now().newestClip;
            Render();
        },
        Quiet);
}

}
