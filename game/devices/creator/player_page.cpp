#include "game/devices/creator/playback_view.h"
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
        const DeviceUI::Place place{(w - wide) / 2, 89, wide, high};
        ui.Text(on, clip->title, {20, high + 102, w - 40, 33}, {18, {}, true});
        if (clip->photo) ui.Picture(on, picture, place);
        else Controls(on, w, place);
        Deletion(on, h - 48);
    }

    std::function<bool()> Bookmark() override { return clips.Bookmark(); }

private:
    void Controls(Ui::Box& on, float w, const DeviceUI::Place& picture)
    {
        const float y = picture.h + 180;
        PlaybackView::Add(on, shell, {picture, {24, y - 38, w - 48}, {76, y, w - 160, 36}, {24, y, 42, 36}});
        const auto upload = [this] { shell.Open("Upload", std::string(clips.Selected()->id)); };
        ui.Button(on, "Upload", {w - 66, y, 42, 36}, upload, UploadRed, "upload");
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
};

const DevicePage::Of<PlayerPage> page("Player");

}

}
