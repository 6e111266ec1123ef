#include "game/devices/creator/playback_view.h"

#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"

namespace KelboGame::Devices {

void PlaybackView::Add(Ui::Box& on, DeviceShell& shell, const Places& places)
{
    DeviceUI& ui = shell.ui;
    auto& clips = shell.life.Clips();
    auto& picture = ui.PictureFit(on, clips.Picture(), places.picture);
    auto& view = picture.box.Add<PlaybackView>();    // gone with the page, which `on` is not
    view.clips = &clips;
    view.ui = &ui;
    view.picture = picture;
    view.seek = ui.Slider(on, "Seek", places.seek.x, places.seek.y, places.seek.w, 0,
                          [&clips](float share) { clips.Seek(share); });
    view.time = ui.Text(on, "", places.time, {15, ui.Muted, false, {0.5f, 0.5f}});
    auto& button = ui.Button(
        on, "Play / Pause", places.button, [&clips] { clips.TogglePlayback(); }, ui.Accent, "play");
    view.sign = button.box.object.Child("play")->Get<Ui::Picture>();
    view.Frame();
}

void PlaybackView::Frame()
{
    const auto& clip = clips->Selected();
    if (!clip) return;
    picture->texture = clips->Picture();
    seek->value = clip->duration > 0 ? clips->Time() / clip->duration : 0;
    time->text = DeviceShell::FormatTime(clips->Time()) + " / " + DeviceShell::FormatTime(clip->duration);
    if (playing == clips->Playing()) return;
    playing = clips->Playing();
    sign->sprite = ui->Art->Icon(playing ? "pause" : "play");
}

}
