#include "engine/data/text.h"
#include "engine/maths/colour_product.h"
#include "engine/ui/groups.h"
#include "engine/ui/one_size.h"
#include "game/devices/digital_life.h"
#include "game/devices/shell/apps.h"
#include "game/devices/shell/device_page.h"
#include "game/devices/shell/window_drag.h"

/// What changes on the desktop: its icons, the window, the start menu.
namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1};
constexpr float Width = 1080, Height = 740;    // above the taskbar
constexpr Vec2 Restored{914, 650};
constexpr float Corner = 10, TitleBar = 42, Content = 44;
constexpr float StartCorner = 12;

/// Pages that show what lies in a folder wear its sign.
std::string Shown(const std::string& app)
{
    if (app == "Watch") return DeviceState::VideoApp;
    return app == "Player" || app == "Upload" ? "Gallery" : app;
}

}

bool DeviceDesktop::Render(DevicePage* page)
{
    DeviceUI::Clear(*content);
    DrawIcons();
    const bool open = page && !minimized && shell.life.State().CurrentApp() != "Home";
    if (open) DrawWindow(page);
    if (showStart) DrawStart();
    return open;
}

void DeviceDesktop::DrawIcons()
{
    for (int i = 0; const App* app : App::On(true)) {
        shell.AppTile(*content, app->id, 20 + 94 * float(i / 7), 16 + 94 * float(i % 7), White, true);
        i++;
    }
}

void DeviceDesktop::DrawWindow(DevicePage* page)
{
    DeviceUI& ui = shell.ui;
    const Vec2 size = maximized ? Vec2{Width, Height} : Restored, at = maximized ? Vec2{} : windowPosition;
    const std::string name = shell.life.State().CurrentApp() + " window";
    auto& panel = ui.Panel(*content, name, {at.x, -at.y, size.x, size.y}, ui.Paper, maximized ? 0 : Corner);
    panel.touchable = true;
    panel.box.Add<Ui::Clip>().radius = maximized ? 0 : Corner;
    DrawTitle(panel.box, size.x);
    Ui::Box& body = ui.Rect(panel.box, "Window content", {0, Content, size.x, size.y - Content});
    body.Add<Ui::OneSize>();
    page->Draw(body, size.x, size.y - Content);
}

void DeviceDesktop::DrawTitle(Ui::Box& window, float w)
{
    DeviceUI& ui = shell.ui;
    auto& bar = ui.Panel(window, "Title bar", {0, 0, w, TitleBar}, ui.Surface);
    if (!maximized) {
        bar.touchable = true;
        auto& drag = bar.box.Add<DeviceWindowDrag>();
        drag.window = window;
        drag.moved = [this](Vec2 to) { windowPosition = to; };
    }
    const std::string& app = shell.life.State().CurrentApp();
    shell.AppPicture(bar.box, Shown(app), 14, 10, 22, true);
    const std::string& titled = app == "Watch" ? Shown(app) : app;
    ui.Text(bar.box, DeviceShell::AppName(titled, true), {45, 0, w - 180, TitleBar}, {16});
    const auto add = [&](const char* name, const char* icon, float x, DeviceUI::Action click) {
        ui.Symbol(bar.box, name, icon, {x, 0, 44, TitleBar}, std::move(click), ui.Ink);
    };
    add("Minimize", "minus", w - 132, [this] { minimized = true, Redraw(); });
    add("Maximize", "maximize-2", w - 88, [this] { maximized = !maximized, Redraw(); });
    add("Close window", "x", w - 44, [this] { shell.life.State().Home(); });
}

void DeviceDesktop::DrawStart()
{
    DeviceUI& ui = shell.ui;
    const auto dismiss = [this] { showStart = false, Redraw(); };
    shell.TapPanel(*content, "Dismiss Start", {0, 0, Width, Height}, {0, 0, 0, 0.08f}, dismiss, 0);
    ui.Panel(*content, "Start shadow", {286, 199, 508, 540}, {0, 0, 0, 0.22f}, StartCorner);
    ui.Panel(*content, "Start border", {289, 196, 502, 540}, Times(ui.Muted, 0.6f), StartCorner);
    auto& menu = ui.Panel(*content, "Start menu", {290, 197, 500, 538}, ui.Paper, StartCorner);
    menu.touchable = true;

    results = ui.Rect(menu.box, "Start results", {28, 92, 444, 359});
    shell.Input(menu.box, "Search apps", "", {24, 24, 452, 44},
                [this](const std::string& query) { DrawResults(query); });
    DrawResults("");
    ui.Panel(menu.box, "Account divider", {0, 460, 500, 1}, Times(ui.Muted, 0.3f));
    ui.Text(menu.box, "Tavren Kelbo", {28, 476, 310, 42}, {18, {}, true});
    const auto leave = [this] {
        showStart = false;
        shell.life.LeaveLaptop();
    };
    ui.Button(menu.box, "Shut down", {430, 480, 42, 36}, leave, Colour{0.32f, 0.37f, 0.44f, 1}, "power");
}

/// The name that one reads decides, not the app's own.
void DeviceDesktop::DrawResults(const std::string& query)
{
    DeviceUI& ui = shell.ui;
    DeviceUI::Clear(*results);
    ui.Text(*results, query.empty() ? "Pinned" : "Search results", {0, 0, 440, 30}, {19, {}, true});
    const std::string wanted = Engine::Text::Lower(query);
    int found = 0;
    for (const App* app : App::On(true)) {
        if (Engine::Text::Lower(app->laptopName).find(wanted) == std::string::npos) continue;
        shell.AppTile(*results, app->id, 16 + 110 * float(found % 4), 49 + 110 * float(found / 4), ui.Ink, true);
        found++;
    }
    if (!found) ui.Text(*results, "No apps found", {0, 48, 440, 40}, {18, ui.Muted});
}

}
