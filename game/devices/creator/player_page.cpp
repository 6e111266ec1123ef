#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour UploadRed{0.86f, 0.09f, 0.13f, 1}, DeleteRed{0.68f, 0.15f, 0.2f, 1}, Quiet{0.35f, 0.39f, 0.44f, 1};

class PlayerPage final : public DevicePage {
public:
    explicit PlayerPage(DeviceShell& shell) : DevicePage(shell), clips(life.Clips()) {}

    void Draw(Ui::Box& on, float w, float h) override
    {
        const Shared<DeviceClip> clip = clips.Selected();
        const Engine::TextureRef& picture = clips.Picture();
        if (!clip || !picture) return;
        shell.Header(on, clip->photo ? "Photo" : "Video", w);
        const float aspect = float(picture->Width()) / float(std::max(picture->Height(), 1));
        const float high = std::min((w - 24) / aspect, h - 300), wide = aspect * high;
        shown = ui.Picture(on, picture, {(w - wide) / 2, 89, wide, high});
        ui.Text(on, clip->title, {20, high + 102, w - 40, 33}, {18, {}, true});
        if (!clip->photo) Controls(on, w, high);
        Deletion(on, h - 48);
        Frame();
    }

    void Frame() override
    {
        const Shared<DeviceClip>& clip = clips.Selected();
        if (!clip || !shown) return;
        shown->texture = clips.Picture();
        if (!time) return;
        time->text = DeviceShell::FormatTime(clips.Time()) + " / " + DeviceShell::FormatTime(clip->duration);
        seek->value = clip->duration > 0 ? clips.Time() / clip->duration : 0;
        sign->sprite = life.art->Icon(clips.Playing() ? "pause" : "play");
    }

private:
    void Controls(Ui::Box& on, float w, float high)
    {
        seek = ui.Slider(on, "Seek", 24, high + 142, w - 48, 0, [this](float share) { clips.Seek(share); });
        time = ui.Text(on, "", {76, high + 180, w - 160, 36}, {16, ui.Muted, false, {0.5f, 0.5f}});
        auto& play = ui.Button(
            on, "Play / Pause", {24, high + 180, 42, 36}, [this] { clips.TogglePlayback(); }, ui.Accent, "play");
        sign = play.object.Child("play")->Get<Ui::Picture>();
        if (!All().contains("Upload")) return;
        const auto upload = [this] {
            clips.toUpload = clips.Selected();
            state.OpenApp("Upload", true);
        };
        ui.Button(on, "Upload", {w - 66, high + 180, 42, 36}, upload, UploadRed, "upload");
    }

    void Deletion(Ui::Box& on, float y)
    {
        const auto ask = [this](bool asks) {
            clips.deleting = asks;
            shell.Render();
        };
        if (!clips.deleting) {
            ui.Button(
                on, "Delete", {20, y, 100, 35}, [ask] { ask(true); }, DeleteRed);
            return;
        }
        const auto remove = [this] {
            clips.deleting = false;
            state.DeleteClip(Shared<DeviceClip>(clips.Selected()));
        };
        ui.Button(on, "Confirm delete", {20, y, 160, 35}, remove, DeleteRed);
        ui.Button(
            on, "Cancel", {190, y, 100, 35}, [ask] { ask(false); }, Quiet);
    }

    ClipPlayer& clips;
    Ref<Ui::TextureView> shown;
    Ref<Ui::Label> time;
    Ref<Ui::Slider> seek;
    Ref<Ui::Picture> sign;    // on the button that plays
};

const DevicePage::Of<PlayerPage> page("Player");

}

}
