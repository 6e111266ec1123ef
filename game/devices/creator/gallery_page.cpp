#include "game/devices/shell/device_page.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr float Wide = 600;
constexpr Vec2 Middle{0.5f, 0.5f};

class GalleryPage final : public DevicePage {
    using DevicePage::DevicePage;

    bool ShowsUploads() const override { return true; }

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Gallery", w);
        const float pitch = w > Wide ? 58 : 78;
        const int fitting = int((h - 179) / pitch);    // fewer inside the browser
        const int count = int(data.clips.size()), rows = std::clamp(fitting, 1, w > Wide ? 5 : 4);
        ui.Text(on, Count(count, "items"), {20, 90, w - 40, 24}, {15, ui.Muted});
        at = std::clamp(at, 0, std::max(0, (count - 1) / rows));
        for (int i = 0; i < rows && at * rows + i < count; i++)
            Entry(on, data.clips[std::size_t(at * rows + i)], {16, 128 + pitch * float(i), w - 32, pitch - 6});
        if (count == 0) {
            ui.Icon(on, "images", w / 2 - 28, 206, 56, ui.Muted);
            ui.Text(on, "No photos or videos", {22, 278, w - 44, 44}, {19, ui.Muted, false, Middle});
        }
        if (count > rows) Pages(on, w, h - 51, (count + rows - 1) / rows);
    }

    void Entry(Ui::Box& on, const Shared<DeviceClip>& clip, const DeviceUI::Place& place)
    {
        auto& button = shell.TapPanel(
            on, clip->title, place, ui.Surface, [this, clip] { life.Clips().View(clip, false); }, DeviceUI::Rounded);
        ui.PictureFit(button.box, life.Clips().Thumbnail(*clip), {7, 6, 88, place.h > 60 ? 60.f : 40.f});
        const std::string what = clip->photo ? "Photo" : DeviceShell::FormatTime(clip->duration);
        ui.Text(button.box, clip->title, {107, 3, place.w - 128, 30}, {16, {}, true, {0, 0.5f}, 13});
        ui.Text(button.box, what + "  /  " + clip->lens, {107, 33, place.w - 128, 23}, {13, ui.Muted});
    }

    void Pages(Ui::Box& on, float w, float y, int pages)
    {
        const auto turn = [&](const char* name, const char* icon, float x, int by) {
            auto& button = ui.Button(
                on, name, {x, y, 40, 36}, [this, by] { at += by, shell.Render(); }, ui.Accent, icon);
            button.SetUsable(at + by >= 0 && at + by < pages);
        };
        turn("Previous page", "chevron-left", 20, -1);
        turn("Next page", "chevron-right", w - 60, 1);
        ui.Text(on, std::to_string(at + 1) + " / " + std::to_string(pages), {w / 2 - 45, y, 90, 36},
                {16, ui.Muted, false, Middle});
    }

    int at = 0;    // page of the list
};

const DevicePage::Of<GalleryPage> page("Gallery");

}

}
