#include "engine/data/text.h"
#include "game/devices/creator/creator_page.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr Colour Black{0, 0, 0, 1}, Slate{0.26f, 0.3f, 0.36f, 1};
constexpr float TallestPicture = 220;

struct Filter {
    const char *name, *topic;    // none: every video
};
constexpr Filter filters[] = {
    {"All", nullptr}, {"Family", "Family moments"}, {"City", "City exploration"}, {"Vlogs", "Daily vlog"}};

/// Where the player's videos stand as on a site for everybody.
class VideoFeedPage final : public CreatorPage {
    using CreatorPage::CreatorPage;
    enum Tab { Home, Shorts, Following, You };

    bool ShowsUploads() const override { return true; }

    void DrawPage(Ui::Box& on, float w, float h) override
    {
        ui.Panel(on, "VIzev surface", {0, 0, w, h}, ui.Surface);
        Head(on, w);
        const float top = searches ? 101 : 58;
        if (tab == You) {
            Channel(List(on, "Channel", {14, top, w - 28, h - top - 67}, "You"), w - 28);
        } else {
            Filters(on, top, w - 28);
            const std::string shown = std::to_string(tab) + filter->name + query;
            Cards(List(on, "Video feed", {0, top + 44, w, h - top - 44 - Bar - 5}, shown), w);
        }
        Tabs(on, w, h);
    }

    void Head(Ui::Box& on, float w)
    {
        ui.Icon(on, "app-vizev", 15, 9.5f, 35, White);
        ui.Text(on, "VIzev", {57, 8, 140, 38}, {26, {}, true});
        const auto flip = [this] {
            searches = !searches;
            query.clear();    // it would go on where nobody sees it
            shell.Render();
        };
        ui.Symbol(on, "Search videos", "search", {w - 91, 9, 38, 38}, flip, ui.Ink);
        ui.Symbol(
            on, "Your channel", "user-round", {w - 48, 9, 38, 38}, [this] { Turn(You); }, ui.Ink);
        if (!searches) return;
        const auto search = [this] { Turn(tab == You ? Home : tab); };
        const auto keep = [this](const std::string& text) { query = text; };
        shell.Input(on, "Search your videos", query, {14, 54, w - 80, 38}, keep).submitted = search;
        ui.Symbol(on, "Search", "search", {w - 58, 54, 44, 38}, search, ui.Ink);
    }

    void Channel(Ui::Box& list, float m)
    {
        Ui::Box& row = ui.Row(list, "Channel profile", m, 363);
        ui.Icon(row, "user-round", 0, 6, 46, Legible(ui.Accent));
        ui.Text(row, Owner, {58, 0, m - 67, 36}, {25, {}, true, {0, 0.5f}, 18});
        shell.LiveText(row, [this] { return Subscribers(); }, {58, 39, m - 68, 28}, {14});
        ui.Text(row, "@tavren-ingame", {0, 82, m, 27}, {15, ui.Muted});
        ui.Button(row, "Creator Studio", {0, 131, m, 42}, [this] { state.OpenApp("Studio", true); });
        ui.Button(
            row, "Upload a video", {0, 186, m, 42}, [this] { shell.Open("Upload", ""); }, Red);
        const auto all = [this] {
            filter = filters;
            query.clear();
            Turn(Home);
        };
        ui.Button(row, "Your videos", {0, 241, m, 42}, all, Slate);
        ui.Text(row, "In-game channel", {0, 298, m, 26}, {13, ui.Muted});
        shell.LiveText(row, [this] { return Engagement(data.channel); }, {0, 328, m, 29}, {15, {}, true});
    }

    void Filters(Ui::Box& on, float top, float m)
    {
        float x = 14;
        for (const Filter& other : filters) {
            const auto choose = [this, &other] {
                filter = &other;
                shell.Render();
            };
            const bool chosen = filter == &other;
            auto& chip = ui.Button(on, other.name, {x, top, m / 4 - 6, 32}, choose, chosen ? ui.Ink : ui.Paper);
            auto& label = DeviceUI::LabelOf(chip);
            label.size = 14;
            label.least = 10;
            label.colour = chosen ? ui.Paper : ui.Ink;
            x += m / 4;
        }
    }

    bool Shows(const DeviceClip& clip) const
    {
        const auto holds = [](const std::string& text, const std::string& part) {
            return Engine::Text::Lower(text).find(Engine::Text::Lower(part)) != std::string::npos;
        };
        if (!clip.published || clip.photo || !holds(clip.title, query)) return false;
        if (tab == Shorts && clip.width >= clip.height) return false;
        if (tab == Following && std::ranges::count(data.likedVideos, clip.id) == 0) return false;
        if (!filter->topic) return true;
        const auto video = Stats(clip.id);
        return video && video->topic == filter->topic;
    }

    void Cards(Ui::Box& list, float w)
    {
        bool any = false;
        for (const auto& clip : data.clips) {
            if (!Shows(*clip)) continue;
            Card(list, clip, w);
            any = true;
        }
        if (!any) Empty(list, w);
    }

    void Card(Ui::Box& list, const Shared<DeviceClip>& clip, float w)
    {
        float p = std::min(w * 9 / 16, TallestPicture);
        const auto video = Stats(clip->id);
        Ui::Box& row = ui.Row(list, clip->title, w, p + 119);
        const auto watch = [this, clip] { life.Clips().View(clip, true); };
        Ui::Box& picture = shell.TapPanel(row, "Watch " + clip->title, {0, 0, w, p}, Black, watch, 0).box;
        ui.PictureFit(picture, life.Clips().Thumbnail(*clip), {0, 0, w, p});
        ui.Panel(picture, "Duration", {w - 57, p - 27, 49, 20}, Engine::Faded(Black, 0.7f), 5);
        ui.Text(picture, DeviceShell::FormatTime(clip->duration), {w - 59, p - 28, 54, 22}, {12, White, true, Middle});

        shell.TapPanel(row, "Title of " + clip->title, {0, p, w - 50, 53}, ui.Surface, watch, 0);
        ui.Icon(row, "user-round", 12, p + 14, 27, ui.Muted);
        auto& title = ui.Text(row, clip->title, {49, p + 5, w - 97, 43}, {17, {}, true, {0, 0.5f}, 12});
        if (shell.LargeLetters(w)) {    // a long one has a third line
            const float more = std::clamp(DeviceShell::HeightFor(title, w - 97) - 43, 0.f, 50.f);
            title.box.extra = Vec2{w - 97, 43 + more};
            DeviceUI::SetHeight(row, p + 119 + more);
            p += more;
        }
        const auto views = [video] { return std::string(Owner) + "  |  " + Count(video ? video->views : 0, "views"); };
        shell.LiveText(row, views, {49, p + 48, w - 65, 28}, {13});
        LikeButton(row, clip->id, {w - 45, p + 10, 34, 34}, ui.Muted);
        EngagementRow(row, video, 49, p + 78, w - 60);
    }

    void Empty(Ui::Box& list, float w)
    {
        const char* message = tab == Shorts      ? "No portrait videos yet"
                              : tab == Following ? "No liked videos yet"
                              : query.empty()    ? "Your first vlog starts here"
                                                 : "No videos found";
        Ui::Box& row = ui.Row(list, "Empty feed", w, 255);
        ui.Icon(row, "vizev", w / 2 - 23, 34, 46, ui.Muted);
        ui.Text(row, message, {20, 104, w - 40, 55}, {21, {}, true, Middle});
        ui.Button(
            row, "Upload video", {w / 2 - 95, 191, 190, 42}, [this] { shell.Open("Upload", ""); }, Red);
    }

    void Tabs(Ui::Box& on, float w, float h)
    {
        ui.Panel(on, "VIzev navigation", {0, h - Bar, w, Bar}, ui.Surface);
        const auto turn = [this](Tab to) { return [this, to] { Turn(to); }; };
        shell.BottomTabs(on, h - Bar + 2, w,
                         {{"Home", "home", tab == Home, turn(Home)},
                          {"Shorts", "video", tab == Shorts, turn(Shorts)},
                          {"Create", "plus", false, [this] { shell.Open("Upload", ""); }},
                          {"Following", "heart", tab == Following, turn(Following)},
                          {"You", "user-round", tab == You, turn(You)}});
    }

    void Turn(Tab to)
    {
        tab = to;
        shell.Render();
    }

    Tab tab = Home;
    const Filter* filter = filters;
    std::string query;
    bool searches = false;
};

const DevicePage::Of<VideoFeedPage> page(DeviceState::VideoApp);

}

}
