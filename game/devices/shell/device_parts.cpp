#include "engine/data/text.h"
#include "game/devices/shell/device_page.h"

/// What pages have in common.
namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1}, Line{0.5f, 0.55f, 0.6f, 0.2f};
constexpr Colour BankPlate{0.08f, 0.48f, 0.34f, 1}, WeatherPlate{0.14f, 0.42f, 0.76f, 1};
constexpr float PlateRadius = 14;

}

std::string DeviceShell::AppName(const std::string& app, bool laptop)
{
    if (app == "Studio") return "VI Studio";
    if (app == "Dialer") return "Phone";
    if (app == "Browser") return laptop ? "Browser" : "Internet";
    if (app == "Explorer" || (laptop && app == "Gallery")) return "File Explorer";
    if (laptop && app == "Notes") return "Notebook";
    return app;
}

std::string DeviceShell::AppArtwork(const std::string& app, bool laptop)
{
    if (app == "Weather") return "sun";
    for (const char* own : {"Drone", "Code", "VIzev", "Studio", "Bank"})
        if (app == own) return "app-" + Engine::Text::Lower(app);
    const std::string name = app == "Dialer"                                     ? "phone"
                             : app == "Explorer" || (laptop && app == "Gallery") ? "files"
                                                                                 : Engine::Text::Lower(app);
    return (laptop ? "desk-" : "mobile-") + name;
}

void DeviceShell::Header(Ui::Box& on, std::string_view title, float w, std::optional<Colour> colour)
{
    ui.Text(on, title, {20, 16, w - 40, 46}, {w > 600 ? 27.f : 29.f, colour, true});
    ui.Panel(on, "Divider", {20, 73, w - 40, 1}, Line);
}

/// Three apps have a sign alone, and get its plate here.
void DeviceShell::AppPlate(Ui::Box& on, const std::string& app, float x, float y, float size)
{
    const Colour* plate = app == "Studio"    ? &White
                          : app == "Bank"    ? &BankPlate
                          : app == "Weather" ? &WeatherPlate
                                             : nullptr;
    if (!plate) return;
    const float unit = size / 56, inset = app == "Weather" ? 0 : 2 * unit, side = size - 2 * inset;
    ui.Panel(on, "Icon backing", {x + inset, y + inset + 2 * unit, side, side}, *plate, PlateRadius * unit);
}

void DeviceShell::AppPicture(Ui::Box& on, const std::string& app, float x, float y, float size, bool laptop)
{
    AppPlate(on, app, x, y, size);
    const float grown = app == "VIzev" ? size / 4 : 0;    // this one's picture has a wider margin than the others'
    ui.Icon(on, app == "Weather" ? "app-sun" : AppArtwork(app, laptop), x - grown / 2, y - grown / 2, size + grown,
            White);
}

void DeviceShell::AppTile(Ui::Box& on, const std::string& app, float x, float y, const Colour& label, bool laptop)
{
    AppPlate(on, app, x + 6, y + 3, 56);
    const std::string name = AppName(app, laptop);
    const auto open = [this, app, laptop] { laptop ? desktop.OpenApp(app) : life.State().OpenApp(app, true); };
    ui.AppIcon(on, name, AppArtwork(app, laptop), x + 3, y, 62, open);
    ui.Text(on, name, {x - 7, y + 62, 82, 32}, {13, label, false, {0.5f, 1}});
}

Ui::Button& DeviceShell::TapPanel(Ui::Box& on, std::string_view name, const DeviceUI::Place& place,
                                  const Colour& colour, DeviceUI::Action click, float radius)
{
    auto& button = ui.Button(on, name, place, std::move(click), colour);
    DeviceUI::Clear(button.box);    // its label
    button.box.Get<Ui::Picture>()->radius = radius;
    return button;
}

Ui::Field& DeviceShell::Input(Ui::Box& on, std::string_view name, std::string_view value, const DeviceUI::Place& place,
                              std::function<void(const std::string&)> changed, bool manyLines)
{
    if (!life.Library().data.dark) {    // white on paper is lost there
        const auto [x, y, w, h] = place;
        ui.Panel(on, "Hairline", {x - 1, y - 1, w + 2, h + 2}, Engine::Faded(ui.Muted, 0.25f), DeviceUI::Rounded + 1);
    }
    return ui.Input(on, name, value, place, std::move(changed), manyLines);
}

}
