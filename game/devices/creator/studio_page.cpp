#include "game/devices/creator/creator_page.h"
#include "game/devices/creator/studio_figures.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

using Town::Coins;

namespace {

constexpr Vec2 Right{1, 0.5f};
constexpr Colour Line{0.5f, 0.55f, 0.6f, 0.15f};
constexpr int Month = 28, Week = 7;    // days of the game
constexpr float TallestBar = 82, BarsFoot = 115;

/// The back office of the video site: how the channel or one of its videos does, and what that earns.
class StudioPage final : public CreatorPage {
    using CreatorPage::CreatorPage;
    enum Tab { Dashboard, Content, Analytics, Revenue };
    using Value = std::function<std::string()>;

    void Show(const std::string& id) override
    {
        chosen = id;
        tab = Analytics;
    }

    const Colour& Card() const override { return ui.Surface; }
    bool ShowsUploads() const override { return true; }

    Studio::Scope Scope() const
    {
        if (const auto video = Stats(chosen)) return {video};
        return data.channel;
    }

    void DrawPage(Ui::Box& on, float w, float h) override
    {
        const float s = w - 36;
        ui.Icon(on, "app-studio", 17, 16, 30, White);
        ui.Text(on, "Studio", {55, 12, w - 116, 40}, {27, {}, true});
        ui.Symbol(
            on, "Refresh analytics", "refresh-cw", {w - 56, 14, 38, 36}, [this] { shell.Render(); }, ui.Ink);
        ui.Text(on, std::string(Owner) + "  |  In-game channel", {18, 60, s, 26}, {14, ui.Muted});
        const float bar = shell.LargeLetters(w) ? 2 * DeviceShell::TallTab + 6 : Bar;
        Ui::Box& list = List(on, "Studio content", {18, 99, s, h - bar - 104}, std::to_string(tab) + chosen);
        if (tab == Content) DrawContent(list, s);
        else DrawFigures(list, s);
        Tabs(on, w, h, bar);
    }

    void DrawContent(Ui::Box& list, float s)
    {
        for (std::size_t i = data.channel.size(); i-- > 0;) {
            const Shared<CreatorVideo> video = data.channel[i];
            Ui::Box& row = ui.Row(list, video->title, s, 112);
            auto& title = ui.Text(row, video->title, {94, 0, s - 132, 40}, {16, {}, true, {0, 0.5f}, 14});
            float y = 0;    // of what is below a title that has all the width, in a small phone's large letters
            if (shell.LargeLetters(s)) {
                title.box.position = Vec2{};
                title.box.extra = Vec2{s - 42, DeviceShell::HeightFor(title, s - 42)};
                y = title.box.extra->y;
                DeviceUI::SetHeight(row, y + 112);
            }
            const auto clip = std::ranges::find(data.clips, video->id,
                                                [](const auto& other) -> const std::string& { return other->id; });
            if (clip == data.clips.end()) ui.Icon(row, "video", 22, y + 19, 30, ui.Muted);
            else ui.PictureFit(row, life.Clips().Thumbnail(**clip), {0, y + 5, 80, 56});
            const auto figures = [video] { return Count(video->views, "views") + "  |  " + Coins(video->earned); };
            shell.LiveText(row, figures, {94, y > 0 ? y + 5 : 40, s - 94, y > 0 ? 56.f : 28.f}, {13});
            ToAnalytics(row, "Video analytics", video->id, {s - 36, 0, 36, 38});
            EngagementRow(row, video, 0, y + 71, s);
        }
        if (!data.channel.empty()) return;
        Ui::Box& row = ui.Row(list, "No content", s, 100);
        ui.Text(row, "No published videos", {0, 15, s, 42}, {21, ui.Muted});
        ui.Button(row, "Upload", {0, 61, s, 36}, [this] { shell.Open("Upload", ""); });
    }

    void ToAnalytics(Ui::Box& on, const char* name, const std::string& id, const DeviceUI::Place& place)
    {
        const auto show = [this, id] {
            Show(id);
            shell.Render();
        };
        ui.Symbol(on, name, "chevron-right", place, show, ui.Ink);
    }

    void DrawFigures(Ui::Box& list, float s)
    {
        const Shared<CreatorVideo> video = Stats(chosen);
        if (video) Selected(list, *video, s);
        if (tab == Analytics) Period(list, s);
        Totals(list, s);
        if (tab == Dashboard)
            CommentPreview(
                list, s, [this] { return LatestDiscussion(); }, true);
        if (tab == Analytics) {
            Chart(list, s);
            Metrics(list, video, s);
        } else {
            Earnings(list, s);
        }
        if (tab == Dashboard) Latest(list, s);
    }

    /// The video whose newest comment is the newest of all.
    Shared<CreatorVideo> LatestDiscussion() const
    {
        Shared<CreatorVideo> latest;
        std::int64_t best = -1;
        for (const auto& video : data.channel) {
            if (video->comments == 0 || !video->discussion.Initialized()) continue;
            const std::int64_t posted = CreatorDiscussion::PostedTicks(*video, video->comments - 1);
            if (posted < best) continue;
            best = posted;
            latest = video;
        }
        return latest;
    }

    void Selected(Ui::Box& list, const CreatorVideo& video, float s)
    {
        Ui::Box& row = ui.Row(list, "Selected video", s, 63);
        ui.Text(row, video.title, {0, 0, s - 42, 54}, {18, {}, true, {0, 0.5f}, 14});
        const auto drop = [this] {
            chosen.clear();
            shell.Render();
        };
        ui.Symbol(row, "Channel analytics", "x", {s - 37, 4, 36, 36}, drop, ui.Ink);
    }

    void Period(Ui::Box& list, float s)
    {
        Ui::Box& row = ui.Row(list, "Analytics period", s, 45);
        ui.Text(row, "Analytics", {0, 0, s - 150, 38}, {22, {}, true});
        const auto other = [this] {
            days = days == Month ? Week : Month;
            shell.Render();
        };
        auto& button = ui.Button(row, std::to_string(days) + " days", {s - 123, 0, 123, 34}, other, ui.Surface);
        DeviceUI::LabelOf(button).colour = ui.Ink;
    }

    std::int64_t Views() const
    {
        return tab == Analytics ? Studio::PeriodViews(Scope(), days) : Studio::Sum(Scope(), &CreatorVideo::views);
    }
    double Watched() const    // seconds
    {
        if (tab == Analytics) return Studio::PeriodWatch(Scope(), days);
        double sum = 0;
        for (const auto& video : Scope()) sum += video->watchSeconds;
        return sum;
    }

    void Totals(Ui::Box& list, float s)
    {
        const float half = 0.52f * s;
        const std::string heading =
            tab == Analytics ? "Last " + std::to_string(days) + " game days" : "Channel overview";
        Ui::Box& row = ui.Row(list, "Channel totals", s, tab == Dashboard ? 190 : 154);
        ui.Text(row, heading, {0, 0, s, 30}, {16, ui.Muted});
        shell.LiveText(row, [this] { return Count(Views()); }, {0, 38, s / 2, 40}, {30, {}, true});
        ui.Text(row, "Views", {0, 79, s / 2, 22}, {13, ui.Muted});
        shell.LiveText(row, [this] { return Hours(Watched()); }, {half, 38, s - half, 40},
                       {27, {}, true, {0, 0.5f}, 16});
        ui.Text(row, "Watch time", {half, 79, s - half, 22}, {13, ui.Muted});
        shell.LiveText(row, [this] { return Subscribers(); }, {0, 116, s, 27}, {17, {}, true});
        if (tab != Dashboard) return;
        shell.LiveText(row, [this] { return Engagement(Scope()); }, {0, 150, s, 27}, {16, {}, false, {0, 0.5f}, 13});
    }

    void Chart(Ui::Box& list, float s)
    {
        Ui::Box& row = ui.Row(list, "Views chart", s, 145);
        ui.Text(row, "Daily views", {0, 0, s, 28}, {17, {}, true});
        const auto bars = Studio::ViewsChart(Scope(), days);
        const auto top = std::max(std::ranges::max(bars), std::int64_t(1));
        float x = 5;
        for (std::size_t i = 0; i < bars.size(); i++) {
            const float tall = std::max(float(double(bars[i]) / double(top)) * TallestBar, 1.f);
            ui.Panel(row, "Daily views " + std::to_string(i), {x, BarsFoot - tall, s / Studio::Bars - 10, tall},
                     ui.Accent);
            x += s / Studio::Bars;
        }
        ui.Text(row, "Earlier", {0, 119, s / 2, 24}, {12, ui.Muted});
        ui.Text(row, "Today", {s / 2, 119, s / 2, 24}, {12, ui.Muted, false, Right});
    }

    void Metrics(Ui::Box& list, const Shared<CreatorVideo>& video, float s)
    {
        ui.Text(ui.Row(list, "Lifetime metrics", s, 32), "Lifetime metrics", {0, 0, s, 30}, {17, {}, true});
        const auto sum = [this](std::int32_t CreatorVideo::*count) {
            return [this, count] { return Count(Studio::Sum(Scope(), count)); };
        };
        const auto share = [this](float CreatorVideo::*part) {
            return [this, part] { return Studio::Weighted(Scope(), part) + "%"; };
        };
        Metric(list, "Impressions", sum(&CreatorVideo::impressions), s);
        Metric(list, "Click-through rate", share(&CreatorVideo::ctr), s);
        Metric(list, "Average viewed", share(&CreatorVideo::retention), s);
        const auto average = [this] {
            return DeviceShell::FormatTime(float(Watched() / double(std::max(Views(), std::int64_t(1)))));
        };
        Metric(list, "Average view duration", average, s);
        const auto likes = [this] {
            std::int64_t all = 0;
            for (const auto& other : Scope()) all += state.Creator.LikesFor(other.get());
            return Count(all);
        };
        Metric(list, "Likes", likes, s);
        Metric(list, "Comments", sum(&CreatorVideo::comments), s);
        if (video)
            CommentPreview(
                list, s, [video] { return video; }, false);
        Metric(list, "Subscribers gained", sum(&CreatorVideo::subscribers), s);
        Metric(
            list, "Videos", [this] { return std::to_string(Scope().size()); }, s);
        Metric(
            list, "Estimated earnings", [this] { return Coins(Studio::Sum(Scope(), &CreatorVideo::earned)); }, s);
    }

    void Metric(Ui::Box& list, const char* title, Value value, float s)
    {
        Ui::Box& row = ui.Row(list, title, s, 54);
        ui.Text(row, title, {0, 0, 0.59f * s, 49}, {15, ui.Muted});
        shell.LiveText(row, std::move(value), {0.6f * s, 0, 0.4f * s, 49}, {19, {}, true, Right, 13});
        ui.Panel(row, "Metric divider", {0, 53, s, 1}, Line);
    }

    void Earnings(Ui::Box& list, float s)
    {
        Ui::Box& row = ui.Row(list, "Creator earnings", s, 154);
        ui.Text(row, "Creator earnings", {0, 0, s, 28}, {20, {}, true});
        const auto earned = [this] { return Coins(Studio::Sum(Scope(), &CreatorVideo::earned)); };
        shell.LiveText(row, earned, {0, 39, s, 33}, {27, {}, true});
        const auto ready = [this] { return Coins(state.Creator.Available(state.wallet)) + " available"; };
        shell.LiveText(row, ready, {0, 83, s, 28}, {15});
        ui.Button(row, "Withdraw to Bank", {0, 118, s, 36}, [this] { state.ClaimEarnings(); });
        ui.Text(ui.Row(list, "Revenue note", s, 49), "Game coins, not real ad revenue", {0, 0, s, 42}, {13, ui.Muted});
    }

    void Latest(Ui::Box& list, float s)
    {
        Ui::Box& row = ui.Row(list, "Latest content", s, 101);
        const auto& all = data.channel;
        ui.Text(row, "Latest video", {0, 0, s, 26}, {18, {}, true});
        ui.Text(row, all.empty() ? "No published videos" : all.back()->title, {0, 31, s - 45, 57}, {16, ui.Muted});
        if (!all.empty()) ToAnalytics(row, "Latest video analytics", all.back()->id, {s - 39, 39, 36, 36});
    }

    void Tabs(Ui::Box& on, float w, float h, float bar)
    {
        ui.Panel(on, "Studio navigation", {0, h - bar, w, bar}, ui.Surface);
        const auto to = [this](Tab other, const char* name, const char* icon) {
            const auto turn = [this, other] {
                tab = other;
                if (other != Analytics) chosen.clear();
                shell.Render();
            };
            return DeviceShell::BottomTab{name, icon, tab == other, turn};
        };
        shell.BottomTabs(on, h - bar + 2, w,
                         {to(Dashboard, "Dashboard", "home"), to(Content, "Content", "video"),
                          to(Analytics, "Analytics", "chart-no-axes-combined"), to(Revenue, "Revenue", "wallet")},
                         bar > Bar);
    }

    Tab tab = Dashboard;
    std::string chosen;    // a video; empty: the whole channel
    int days = Month;
};

const DevicePage::Of<StudioPage> page("Studio");

}

}
