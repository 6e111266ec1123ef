#include "game/devices/creator/creator_page.h"
#include "game/devices/creator/playback_view.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Black{0, 0, 0, 1};
constexpr int MostRelated = 5;

/// Plays a video on the site.
class VideoWatchPage final : public CreatorPage {
    using CreatorPage::CreatorPage;

    std::function<bool()> Bookmark() override { return life.Clips().Bookmark(); }

    void DrawPage(Ui::Box& on, float w, float h) override
    {
        const Shared<DeviceClip> clip = life.Clips().Selected();
        if (!clip) return;
        const float v = std::min(w * 9 / 16, 0.45f * h), d = w - 32;
        ui.Panel(on, "VIzev watch surface", {0, 0, w, h}, ui.Surface);
        ui.Symbol(
            on, "Back to videos", "chevron-left", {10, 6, 36, 36}, [this] { state.Back(); }, ui.Ink);
        ui.Icon(on, "app-vizev", 51, 7, 32, White);
        ui.Text(on, "VIzev", {91, 5, w - 145, 36}, {24, {}, true});
        ui.Panel(on, "Video background", {0, 49, w, v}, Black);
        PlaybackView::Add(on, shell,
                          {{0, 49, w, v}, {16, v + 53, d, 30}, {65, v + 87, w - 130, 35}, {16, v + 85, 38, 35}});

        const auto video = Stats(clip->id);
        Ui::Box& list = List(on, "Watch details", {16, v + 133, d, h - v - 141}, clip->id);
        Title(list, *clip, video, d);
        Channel(list, d);
        Actions(list, clip->id, video, d);
        CommentPreview(
            list, d, [video] { return video; }, false);
        Related(list, clip->id, d);
    }

    void Title(Ui::Box& list, const DeviceClip& clip, const Shared<CreatorVideo>& video, float d)
    {
        Ui::Box& row = ui.Row(list, "Video title", d, 79);
        ui.Text(row, clip.title, {0, 0, d, 49}, {20, {}, true, {0, 0.5f}, 16});
        const auto views = [video, lasts = DeviceShell::FormatTime(clip.duration)] {
            return Count(video ? video->views : 0, "views") + "  |  " + lasts;
        };
        shell.LiveText(row, views, {0, 51, d, 25}, {13});
    }

    void Channel(Ui::Box& list, float d)
    {
        Ui::Box& row = ui.Row(list, "Video channel", d, 62);
        ui.Icon(row, "user-round", 0, 8, 33, ui.Muted);
        ui.Text(row, Owner, {44, 1, d - 44, 29}, {17, {}, true});
        shell.LiveText(row, [this] { return Subscribers(); }, {44, 31, d - 44, 24}, {13});
    }

    void Actions(Ui::Box& list, const std::string& clip, const Shared<CreatorVideo>& video, float d)
    {
        Ui::Box& row = ui.Row(list, "Video actions", d, 43);
        LikeButton(row, clip, {0, 0, 38, 36}, ui.Ink);
        const auto likes = [this, video] { return Count(state.Creator.LikesFor(video.get()), "likes"); };
        shell.LiveText(row, likes, {44, 0, 118, 35}, {15});
        ui.Symbol(
            row, "Video analytics", "chart-no-axes-combined", {d - 42, 0, 38, 36},
            [this, clip] { shell.Open("Studio", clip); }, ui.Ink);
    }

    void Related(Ui::Box& list, const std::string& watched, float d)
    {
        int shown = 0;
        for (const auto& clip : data.clips) {
            if (!clip->published || clip->photo || clip->id == watched || shown++ >= MostRelated) continue;
            Ui::Box& row = ui.Row(list, "Related " + clip->title, d, 82);
            const auto watch = [this, clip] { life.Clips().View(clip, true); };
            Ui::Box& card = shell.TapPanel(row, "Watch " + clip->title, {0, 0, d, 78}, ui.Surface, watch).box;
            ui.PictureFit(card, life.Clips().Thumbnail(*clip), {0, 5, 94, 63});
            ui.Text(card, clip->title, {106, 0, d - 106, 72}, {16, {}, true});
        }
    }
};

const DevicePage::Of<VideoWatchPage> page("Watch");

}

}
