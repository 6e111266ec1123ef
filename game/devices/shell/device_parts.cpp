#include "game/devices/shell/apps.h"
#include "game/devices/shell/device_page.h"
#include "game/ui/reading_zoom.h"

/// What pages have in common.
namespace KelboGame::Devices {

namespace {

constexpr Colour Line{0.5f, 0.55f, 0.6f, 0.2f};
constexpr float PlateRadius = 14;
constexpr float MostZoom = 1.75f;    // of letters

}

std::string DeviceShell::AppName(const std::string& id, bool laptop)
{
    const App* app = App::Of(id);
    return !app ? id : laptop ? app->laptopName : app->name;
}

std::string DeviceShell::AppArtwork(const std::string& id, bool laptop)
{
    const App* app = App::Of(id);
    if (!app) return "";
    const std::string sign = laptop ? app->laptopSign : app->sign;
    return sign.starts_with("app-") ? sign : (laptop ? "desk-" : "mobile-") + sign;
}

void DeviceShell::Header(Ui::Box& on, std::string_view title, float w, std::optional<Colour> colour)
{
    ui.Text(on, title, {20, 16, w - 40, 46}, {w > 600 ? 27.f : 29.f, colour, true});
    ui.Panel(on, "Divider", {20, 73, w - 40, 1}, Line);
}

Ui::Picture* DeviceShell::AppPlate(Ui::Box& on, const std::string& id, float x, float y, float size)
{
    const App* app = App::Of(id);
    if (!app || app->plate.colour.a == 0) return nullptr;
    const float unit = size / 56, side = app->plate.size * unit, inset = (size - side) / 2;
    const DeviceUI::Place place{x + inset, y + inset + 2 * unit, side, side};
    return &ui.Panel(on, "Icon backing", place, app->plate.colour, PlateRadius * unit);
}

void DeviceShell::AppPicture(Ui::Box& on, const std::string& app, float x, float y, float size, bool laptop)
{
    AppPlate(on, app, x, y, size);
    ui.AppSign(on, AppArtwork(app, laptop), x, y, size);
}

void DeviceShell::AppTile(Ui::Box& on, const std::string& app, float x, float y, const Colour& label, bool laptop,
                          float nameWidth)
{
    Ui::Picture* const plate = AppPlate(on, app, x + 6, y + 3, 56);
    const std::string name = AppName(app, laptop);
    const auto open = [this, app, laptop] { laptop ? desktop.OpenApp(app) : life.State().OpenApp(app, true); };
    Ui::Button& tile = ui.AppIcon(on, name, AppArtwork(app, laptop), x + 3, y, 62, open);
    if (plate) tile.target = plate;    // on it one wouldn't see the gamepad's rim
    const DeviceUI::Place below{31 - nameWidth / 2, 62, nameWidth, 32};
    ui.Text(tile.box, name, below, {13, label, false, {0.5f, 1}}).touchable = true;
}

float DeviceShell::HeightFor(Ui::Label& text, float w)
{
    const float zoom = ReadingZoom(text.box, text.size, MostZoom);
    return text.Wanted(w / zoom).y * zoom + 2;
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
