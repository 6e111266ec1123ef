#include "engine/data/text.h"
#include "engine/ui/column.h"
#include "game/devices/shell/apps.h"
#include "game/devices/shell/device_page.h"
#include "game/devices/shell/formats.h"

/// Where one starts from: home and lock screen, recent apps, all apps.
namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Colour Quiet{0.83f, 0.88f, 0.94f, 1};    // on the wallpaper

class HomePage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float, float) override
    {
        shell.LiveText(on, [this] { return shell.Time(); }, {24, 30, 270, 76}, {57, White});
        shell.LiveText(on, Today, {28, 112, 270, 26}, {16, White});
        VlogWidget(on);
        const auto apps = App::On(false);
        for (std::size_t i = 0; i < 8; i++)
            shell.AppTile(on, apps[i]->id, 12 + 77 * float(i % 4), 262 + 104 * float(i / 4), White);
        ui.Icon(on, "circle", 153, 483, 7, White);
        Dock(on);
    }
    Ground On() const override { return Ground::Wallpaper; }

    void VlogWidget(Ui::Box& on)
    {
        ui.Panel(on, "Vlog widget", {22, 160, 270, 70}, {0.1f, 0.16f, 0.24f, 0.62f}, DeviceShell::Card);
        ui.Icon(on, "video", 38, 183, 26, White);
        ui.Text(on, "Your next story", {80, 171, 195, 24}, {18, White, true});
        const std::string moments = Count(std::ssize(data.clips), "moments") + " saved";
        ui.Text(on, moments, {80, 199, 195, 23}, {14, Quiet});
    }

    void Dock(Ui::Box& on)
    {
        float x = 18;
        for (const char* app : {"Dialer", "Browser", "Camera"}) {
            ui.AppIcon(on, DeviceShell::AppName(app), DeviceShell::AppArtwork(app), x, 514, 58,
                       [this, app] { state.OpenApp(app, true); });
            x += 74;
        }
        ui.Button(
            on, "All apps", {242, 522, 52, 42}, [this] { state.OpenApp("Apps", true); },
            Colour{0.16f, 0.2f, 0.28f, 0.7f}, "layout-grid");
    }
};

class LockPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float, float) override
    {
        shell.LiveText(on, [this] { return shell.Time(); }, {30, 60, 254, 96}, {64, White, false, Middle});
        shell.LiveText(on, Today, {20, 158, 274, 30}, {18, White, false, Middle});
        ui.Button(
            on, "Unlock", {119, 457, 76, 64}, [this] { state.Home(); }, Colour{0.15f, 0.25f, 0.33f, 0.9f},
            "lock-keyhole");
    }
    Ground On() const override { return Ground::Wallpaper; }
};

class RecentPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float) override
    {
        shell.Header(on, "Recent apps", w, White);
        if (state.RecentApps().empty()) ui.Text(on, "No recent apps", {20, 104, 274, 40}, {18, Quiet});
        float y = 90;
        for (const std::string& app : state.RecentApps()) {
            const std::string name = DeviceShell::AppName(app);
            const auto open = [this, app] { state.OpenApp(std::string(app), true); };
            Ui::Box& row = shell.TapPanel(on, name, {20, y, 274, 54}, {0.26f, 0.3f, 0.37f, 1}, open).box;
            shell.AppPicture(row, app, 8, 7, 40);
            ui.Text(row, name, {56, 0, 162, 54}, {17, White, true, Middle});
            y += 62;
        }
        ui.Button(on, "Close all", {76, 501, 162, 44}, [this] { state.ClearRecent(); });
    }
    Ground On() const override { return Ground::DimWallpaper; }
};

class DrawerPage final : public DevicePage {
    using DevicePage::DevicePage;

    struct Grid {
        int columns;
        float left, top;
        Vec2 pitch;
        float names;    // width
    };
    static constexpr Grid Usual{4, 12, 12, {77, 110}, 82}, Wide{3, 21, 2, {102, 93}, 110};    // for large letters

    void Draw(Ui::Box& on, float w, float) override
    {
        const float top = 18 + Tiles().top;
        results = ui.Scroll(on, "App results", {0, top, w, 500 - top});
        results->Get<Ui::Column>()->spacing = 0;
        ui.Input(on, "Search apps", "", {18, 516, 278, 44}, [this](const std::string& query) { Find(query); });
        Find("");
    }
    Ground On() const override { return Ground::DimWallpaper; }

    const Grid& Tiles() const { return shell.LargeLetters() ? Wide : Usual; }

    void Find(const std::string& query)
    {
        DeviceUI::Clear(*results);
        const std::string wanted = Engine::Text::Lower(query);
        const Grid& grid = Tiles();
        Ui::Box* row = nullptr;
        int found = 0;
        for (const App* app : App::On(false)) {
            if (Engine::Text::Lower(app->name).find(wanted) == std::string::npos) continue;
            const int column = found++ % grid.columns;
            if (!column) row = &ui.Row(*results, "Apps", results->Size().x, grid.pitch.y);
            shell.AppTile(*row, app->id, grid.left + grid.pitch.x * float(column), 0, White, false, grid.names);
        }
        if (!found)
            ui.Text(ui.Row(*results, "None", results->Size().x, 64), "No apps found", {24, 12, 266, 40}, {18, Quiet});
    }

    Ref<Ui::Box> results;
};

const DevicePage::Of<HomePage> home("Home");
const DevicePage::Of<LockPage> lock("Lock");
const DevicePage::Of<RecentPage> recent("Recent");
const DevicePage::Of<DrawerPage> drawer("Apps");

}

}
