#include "game/devices/creator/recording_badge.h"

#include "game/devices/creator/vlog_camera.h"
#include "game/devices/shell/device_shell.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Glass{0.08f, 0.02f, 0.025f, 0.85f}, Red{1, 0.16f, 0.2f, 1}, White{1, 1, 1, 1};
constexpr double Pulse = 3.2;    // half turns in pi seconds
constexpr float Dimmest = 0.45f;

}

void RecordingBadge::Build(DeviceUI& ui, Ui::Box& on, float x, float y)
{
    badge = ui.Panel(on, "Recording indicator", {x, y, Width, 30}, Glass, DeviceUI::Rounded);
    light = ui.Panel(badge->box, "Red recording light", {12, 10, 10, 10}, Red, 5);
    time = ui.Text(badge->box, "REC  00:00", {29, 0, 98, 30}, {14, White, true});
    badge->object.SetActive(false);
}

void RecordingBadge::Show(const VlogCamera& camera)
{
    if (!badge) return;
    badge->object.SetActive(camera.Recording());
    if (!camera.Recording()) return;
    const float bright = float(std::fabs(std::cos(Pulse * camera.Clock().Unscaled())));
    light->colour = Engine::Faded(Red, Dimmest + (1 - Dimmest) * bright);
    time->text = "REC  " + DeviceShell::FormatTime(camera.Elapsed());
}

}
