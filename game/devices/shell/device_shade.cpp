#include "game/devices/shell/device_shade.h"

#include "engine/ui/one_size.h"
#include "game/devices/shell/device_gesture.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Unseen{0, 0, 0, 0};
constexpr float StatusRow = 36, Navigation = 44;
constexpr float WholePull = 180, EnoughPull = 42;    // units of the phone
constexpr float Speed = 5;                           // times its height a second
constexpr float NotificationsShare = 0.66f;          // of the status row; the rest brings the quick settings
constexpr double Checks = 0.5;                       // seconds

}

void DeviceShade::Build(Ui::Box& display)
{
    DeviceUI& ui = shell.ui;
    const float w = display.extra->x, h = display.extra->y;
    pulled = false;
    reveal = target = 0;
    veil = ui.Panel(display, "Shade", {0, 0, w, h}, Unseen);
    auto& panel = ui.Panel(display, "System shade", {0, StatusRow, w, h - StatusRow - Navigation}, Sheet);
    panel.touchable = true;
    sheet = panel.box;
    sheet->Add<Ui::Clip>();
    sheet->Add<Ui::Handheld>();
    fade = sheet->Add<Ui::Fade>();
    content = sheet->New("Shade contents").Fill();
    content->Add<Ui::OneSize>();
    auto& swipes = sheet->Add<DeviceSystemGesture>();
    swipes.up = [this] { Dismiss(); };
    swipes.sideways = [this] { Open(!quick); };
    Place();

    const auto zone = [&](const char* name, float x, float width, bool quickSettings) {
        auto& row = ui.Panel(display, name, {x, 0, width, StatusRow}, Unseen);
        row.touchable = true;
        auto& pull = row.box.Add<DeviceSystemGesture>();
        pull.dragged = [this, quickSettings](Vec2 way) { Pull(way, quickSettings); };
        pull.ended = [this](Vec2 way) { LetGo(way); };
    };
    zone("Pull down notifications", 0, NotificationsShare * w, false);
    zone("Pull down Quick panel", NotificationsShare * w, (1 - NotificationsShare) * w, true);
}

void DeviceShade::Pull(Vec2 way, bool quickSettings)
{
    if (way.y >= 0 || std::abs(way.x) > -way.y) return;
    if (!IsOpen() || quick != quickSettings) {
        quick = quickSettings;
        Render();
    }
    pulled = true;
    reveal = target = Engine::Hold01(-way.y / WholePull);
}

void DeviceShade::LetGo(Vec2 way)
{
    if (std::exchange(pulled, false)) target = way.y < -EnoughPull && std::abs(way.x) < -way.y ? 1 : 0;
}

void DeviceShade::Open(bool quickSettings)
{
    if (!shell.life.PhoneOpen()) return;
    quick = quickSettings;
    pulled = false;
    target = 1;
    Render();
}

void DeviceShade::Dismiss()
{
    pulled = false;
    target = 0;
}

void DeviceShade::Reset()
{
    Dismiss();
    reveal = 0;
    Place();
}

void DeviceShade::Place()
{
    if (!sheet) return;    // the world ends
    sheet->object.SetActive(reveal > 0);
    sheet->position = Vec2{0, (1 - reveal) * (sheet->extra->y + StatusRow) - StatusRow};
    fade->alpha = reveal;
    fade->blocks = reveal > 0.01f;
    veil->colour = Engine::Faded(Sheet, reveal);
}

void DeviceShade::Frame()
{
    if (!shell.life.PhoneOpen()) return Reset();
    if (!pulled) reveal = Engine::Towards(reveal, target, Speed * shell.life.Clock().UnscaledDelta());
    Place();
    const double now = shell.life.Clock().Unscaled();
    if (!IsOpen() || pulled || now < nextCheck) return;
    nextCheck = now + Checks;
    if (!(Now() == told)) Render();
}

}
