#include "game/base/advertisements.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Colour Red{0.85f, 0.09f, 0.13f, 1};

/// Gives a recording its title and brings it to the video site.
class UploadPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Show(const std::string& id) override
    {
        const auto found =
            std::ranges::find(data.clips, id, [](const auto& clip) -> const std::string& { return clip->id; });
        Choose(found == data.clips.end() ? nullptr : *found);
    }

    void Choose(Shared<DeviceClip> other)
    {
        clip = std::move(other);
        title = clip ? clip->title : "";
    }

    std::vector<Shared<DeviceClip>> Videos() const
    {
        auto videos = data.clips;
        std::erase_if(videos, [](const auto& other) { return other->photo; });
        return videos;
    }

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Upload video", w);
        const float a = w - 40, b = std::min(std::min(a, 390.f) * 9 / 16, h - 350);
        const auto videos = Videos();
        if (std::ranges::count(videos, clip) == 0) {
            const auto next = std::ranges::find(videos, false, [](const auto& other) { return other->published; });
            Choose(next != videos.end() ? *next : videos.empty() ? nullptr : videos.front());
        }
        if (!clip) {
            ui.Text(on, "No videos in Gallery", {20, 170, a, 42}, {20, ui.Muted, false, Middle});
            return;
        }
        ui.PictureFit(on, life.Clips().Thumbnail(*clip), {20, 92, b * 16 / 9, b});
        ui.Text(on, clip->title, {20, b + 98, w - 84, 36}, {16, {}, true, {0, 0.5f}, 12});
        ui.Button(
            on, "Next video", {w - 60, b + 98, 40, 34}, [this] { Next(); }, ui.Accent, "chevron-right");
        shell.Input(on, "Video title", title, {20, b + 144, a, 45}, [this](const std::string& text) { title = text; });
        ui.Text(on, "Visibility: Public  /  In-game channel", {20, b + 198, a, 32},
                {14, ui.Muted, false, {0, 0.5f}, 12});
        status = ui.Text(on, "", {20, b + 239, a, 35}, {17, {}, true});
        rail = ui.Panel(on, "Rail", {20, b + 278, a, 6}, Engine::Faded(ui.Muted, 0.25f), 3).box;
        done = ui.Panel(on, "Done", {20, b + 278, 0, 6}, Red, 3).box;
        command = ui.Rect(on, "Command", {20, h - 67, a, 46});
        Frame();
    }

    void Next()
    {
        if (state.Uploading()) return;
        const auto videos = Videos();
        const auto at = std::ranges::find(videos, clip);
        Choose(at == videos.end() || at + 1 == videos.end() ? videos.front() : at[1]);
        shell.Render();
    }

    bool Online() const { return clip && clip->published && !state.Uploading() && !state.UploadJustCompleted(); }
    std::function<bool()> Bookmark() override
    {
        return [this] { return !Online(); };
    }

    /// Another one once the upload is over, also while he writes the next title.
    void OfferCommand()
    {
        const char* name = state.UploadJustCompleted() ? "Uploaded"
                           : state.Uploading()         ? "Cancel upload"
                           : Online()                  ? "Published"
                           : Ads::Wanted(life.world)   ? "Watch Ad to publish this video"
                                                       : "Publish";
        if (command->object.Child(name)) return;
        DeviceUI::Clear(*command);
        const auto act = [this] {
            if (state.Uploading()) state.CancelUpload();
            else state.UploadWithAd(clip, title);
        };
        auto& button = ui.Button(*command, name, {0, 0, command->extra->x, command->extra->y}, act, Red);
        DeviceUI::LabelOf(button).least = 12;
        button.SetUsable(!state.UploadJustCompleted() && !Online());
    }

    void Frame() override
    {
        if (!status) return;
        const float progress = state.UploadProgress();
        status->text = state.Uploading()             ? "Uploading  " + std::to_string(std::lrint(100 * progress)) + "%"
                       : state.UploadJustCompleted() ? "Uploaded successfully"
                       : Online()                    ? "Already on VIzev"
                                                     : "Ready to publish";
        OfferCommand();
        rail->object.SetActive(state.Uploading());
        const float all = status->box.extra->x;
        done->extra = Vec2{state.Uploading() ? progress * all : 0, 6};
    }

    Shared<DeviceClip> clip;
    std::string title;    // as he writes it
    Ref<Ui::Label> status;
    Ref<Ui::Box> rail, done;    // the latter: share of the upload
    Ref<Ui::Box> command;
};

const DevicePage::Of<UploadPage> page("Upload");

}

}
