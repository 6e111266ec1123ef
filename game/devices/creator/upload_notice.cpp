#include "game/devices/creator/upload_notice.h"

#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1}, Green{0.06f, 0.13f, 0.12f, 1}, Mint{0.4f, 1, 0.72f, 1};
constexpr float Lasts = 2.6f, FadesIn = 0.3f, SlidesIn = 0.25f;          // seconds
constexpr float Slide = 24, Height = 94, Margin = 21, OnLaptop = 360;    // units

}

void UploadNotice::Show(DeviceShell& shell)
{
    constexpr const char* Name = "Upload completed";
    Ui::Box& display = shell.Display();
    if (Engine::Object* earlier = display.object.Child(Name)) Destroy(*earlier);
    if (!shell.life.PhoneOpen() && !shell.life.LaptopOpen()) return;

    DeviceUI& ui = shell.ui;
    const float w = shell.life.LaptopOpen() ? OnLaptop : display.extra->x - 2 * Margin;
    Ui::Box& banner = ui.Panel(display, Name, {}, Green, DeviceShell::Card).box;
    banner.Pin({0.5f, 1}, {0, -Slide}, {w, Height});
    ui.Icon(banner, "check", 16, 31, 30, Mint);
    ui.Text(banner, "Video Uploaded Successfully", {58, 13, w - 72, 62}, {18, White, true});
    banner.Add<Ui::Fade>().blocks = false;
    banner.Add<UploadNotice>();
}

void UploadNotice::Frame()
{
    const float t = float(world.clock.Unscaled() - begun), u = Engine::Hold01(t / SlidesIn);
    if (t >= Lasts) return Destroy(object);
    object.Get<Ui::Fade>()->alpha = Engine::Hold01((Lasts - t) / FadesIn);
    object.Get<Ui::Box>()->position = Vec2{0, -Slide - Slide * u * u * (3 - 2 * u)};
}

}
