#include "game/devices/shell/device_desktop.h"

#include "engine/data/dates.h"
#include "engine/ui/groups.h"
#include "engine/ui/one_size.h"
#include "game/character/laptop_station.h"
#include "game/character/player_controls.h"
#include "game/character/touch_disc.h"
#include "game/devices/digital_life.h"
#include "game/devices/shell/apps.h"
#include "game/devices/shell/device_shell.h"
#include "game/ui/layers.h"
#include "game/ui/reading_zoom.h"

/// The laptop's screen in the room, and what stays on it whatever runs.
namespace KelboGame::Devices {

namespace {

constexpr Colour Unseen{0, 0, 0, 0}, Dusk{0.02f, 0.035f, 0.07f, 0.2f};
constexpr Colour Bar{0.94f, 0.96f, 0.98f, 0.98f}, BarInk{0.09f, 0.11f, 0.14f, 1}, Running{0.05f, 0.4f, 0.85f, 1};
constexpr float Width = 1080, Height = 790, ContentHeight = 740;
constexpr float ReadHeight = 837;                 // units of the whole view while he reads the screen
constexpr float Finer = 1.5f;                     // than those pixels, since letters lie between them
constexpr float Letters = 17, MostZoom = 1.5f;    // of the buttons, on a small phone
constexpr float BelowScreen = 64;                 // units up to the laptop's screen, also while he reads it
constexpr int OnTaskbar = 4;

}

void DeviceDesktop::Build(Character::LaptopStation& at)
{
    station = at;
    auto& display = shell.life.world.Create("Laptop working display", &shell.life.object);
    board = display.Add<Engine::Render::Board>();
    canvas = display.Add<Ui::Canvas>();
    at.Cover(*board);
    canvas->fit = Ui::Fit::Match(1536, ReadHeight / Finer, 1);
    canvas->finer = Finer;
    canvas->LieOn(*board, {Width, Height});

    DeviceUI& ui = shell.ui;
    desktop = canvas->box.New("Desktop").Fill();
    desktop->Add<Ui::Handheld>();
    auto& wallpaper = ui.Picture(*desktop, shell.life.art->Wallpaper(), {0, 0, Width, Height});
    wallpaper.touchable = true;    // whatever lies behind the screen is none of its business
    ui.Panel(*desktop, "Wallpaper tone", {0, 0, Width, Height}, Dusk);
    content = ui.Rect(*desktop, "Desktop content", {0, 0, Width, ContentHeight});
    content->Add<Ui::OneSize>();
    BuildTaskbar();
    dim = ui.Panel(*desktop, "Display brightness", {0, 0, Width, Height}, Unseen);
    BuildControls();
}

void DeviceDesktop::BuildTaskbar()
{
    DeviceUI& ui = shell.ui;
    Ui::Box& bar = ui.Panel(*desktop, "Taskbar", {0, ContentHeight, Width, Height - ContentHeight}, Bar).box;
    const auto start = [this] {
        showStart = !showStart;
        Redraw();
    };
    ui.AppIcon(bar, "Start", "desk-start", 340, 6, 38, start);
    float x = 394;
    for (const App* pinned : App::On(true)) {
        if (pinned->laptop > OnTaskbar) break;
        const std::string app = pinned->id;
        ui.AppIcon(bar, DeviceShell::AppName(app, true), DeviceShell::AppArtwork(app, true), x, 6, 38,
                   [this, app] { OpenApp(app); });
        indicators[app] = ui.Panel(bar, app + " active", {x + 10, 45, 18, 3}, Running, 1.5f);
        x += 54;
    }
    const auto show = [this] {
        minimized = false;
        Redraw();
    };
    restore = ui.Button(bar, "Restore window", {610, 6, 40, 38}, show, Colour{0.2f, 0.26f, 0.33f, 1}, "maximize-2");
    clock = ui.Text(bar, "", {926, 3, 138, 44}, {14, BarInk, false, {1, 0.5f}});
}

/// Over the game's whole picture. Whatever its shape, the taskbar is empty there.
void DeviceDesktop::BuildControls()
{
    constexpr Colour Glass{0.1f, 0.12f, 0.15f, 0.96f};
    DeviceUI& ui = shell.ui;
    controls = shell.Safe().New("Laptop controls").Pin({}, {24, 32}, {320, 40});
    controls->Add<Ui::OneSize>();
    auto& focus = ui.Button(
        *controls, "Focus screen", {0, 0, 172, 40}, [this] { TurnView(); }, Glass);
    auto& leave = ui.Button(
        *controls, "Stand up", {184, 0, 136, 40}, [this] { shell.life.LeaveLaptop(); }, Glass);
    focus.offered = leave.offered = true;
    focusLabel = DeviceUI::LabelOf(focus);
}

void DeviceDesktop::Show(bool on)
{
    if (on && !canvas) Build(*shell.life.laptop);
    if (!canvas) return;
    canvas->SetEnabled(on);
    board->hidden = !on;
    if (station && station->screen) station->screen->hidden = on;    // nobody pays for what lies behind
    if (controls) controls->object.SetActive(on);
}

void DeviceDesktop::TurnView() { station->SetFocused(!station->IsFocused()); }

void DeviceDesktop::Redraw() { shell.Render(); }

void DeviceDesktop::OpenApp(const std::string& app)
{
    showStart = minimized = false;
    shell.life.State().OpenApp(std::string(app), true);
}

void DeviceDesktop::Frame()
{
    const std::string& app = shell.life.State().CurrentApp();
    const float zoom = ReadingZoom(*controls, Letters, MostZoom);
    controls->scale = Vec2{1, 1} * zoom;
    controls->position = Vec2{24, std::max(4.f, BelowScreen - 40 * zoom)};
    focusLabel->text = station->IsFocused() ? "Room view" : "Focus screen";
    restore->SetUsable(app != "Home");
    for (const auto& [name, mark] : indicators) mark->object.SetActive(name == app);
    dim->colour = Colour{0, 0, 0, 0.6f * (1 - shell.life.Library().data.brightness)};
    if (shownTime == shell.Time()) return;
    shownTime = shell.Time();
    clock->text = shownTime + "\n" + Engine::Dates::Show(Engine::Dates::Local(), "dd MMM yyyy");
}

}
