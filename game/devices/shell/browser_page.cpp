#include "engine/net/address.h"
#include "game/devices/shell/browser_tab.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

using Engine::Net::Address;

constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float Bar = 43, StatusLine = 34;
constexpr std::size_t MostBookmarks = 20;
constexpr int LongestWish = 512;    // characters
constexpr const char *GalleryHost = "gallery.kelbo", *StudioHost = "studio.kelbo", *CityHost = "city.kelbo",
                     *SearchHost = "search.kelbo";

std::string HostOf(const std::string& address)
{
    const auto parts = Address::Read(address);
    return parts ? parts->host : address;
}

std::string Site(const char* host) { return std::string("https://") + host; }

/// Shows pages that the game draws itself, and real websites where the system can.
class BrowserPage final : public DevicePage {
public:
    explicit BrowserPage(DeviceShell& shell) : DevicePage(shell), web(life.Internet())
    {
        web.Navigated = [this](const std::string& address) { Follow(address); };
    }

    void Draw(Ui::Box& on, float w, float h) override
    {
        inner = nullptr;
        TopBar(on, w);
        Ui::Box& area = ui.Rect(on, "Web page", {10, 106, w - 20, h - 160});
        if (lists == Lists::Tabs) TabList(area, w - 20, h - 160);
        else if (lists == Lists::Saved) SavedPages(area, w - 20, h - 160);
        else if (!data.Online()) Offline(area, w - 20);
        else Page(area, w - 20, h - 160);
        BottomBar(on, w, h - Bar);
    }

    void Frame() override
    {
        if (status) status->text = web.Status();
        if (refusal) ShowRefusal();
        if (inner) inner->Frame();
    }
    bool Back() override { return inner && inner->Back(); }
    bool ShowsUploads() const override { return inner && inner->ShowsUploads(); }
    void Left() override
    {
        if (inner) inner->Left();
        inner = nullptr;
    }

private:
    enum class Lists { None, Tabs, Saved };

    /// The player has followed a link inside a website.
    void Follow(const std::string& address)
    {
        if (state.CurrentApp() != "Browser" || lists != Lists::None) return;
        BrowserTab& tab = tabs.Current();
        if (tab.Address() != address) tab.Navigate(address);
        if (field && !field->Editing()) field->text = address;    // nor does it replace what he writes
        if (back) back->SetUsable(tab.GoesBack());
        if (forward) forward->SetUsable(tab.GoesForward());
    }

    void Navigate(const std::string& wish)
    {
        const std::string address = DeviceWebBrowser::TryAddress(wish);
        if (address.empty()) return state.Notify("Enter an HTTPS website or a search term.");
        tabs.Current().Navigate(address);
        lists = Lists::None;
        shell.Render();
    }
    void Turn(Lists to)
    {
        lists = lists == to ? Lists::None : to;
        shell.Render();
    }
    void Step(int by)
    {
        tabs.Current().index += std::size_t(by);
        shell.Render();
    }

    void TopBar(Ui::Box& on, float w)
    {
        const BrowserTab& tab = tabs.Current();
        const auto add = [&](const char* name, const char* icon, float x, float wide, DeviceUI::Action click) {
            return Ref(ui.Symbol(on, name, icon, {x, 8, wide, 34}, std::move(click), ui.Ink));
        };
        back = add("Back", "arrow-left", 4, 34, [this] { Step(-1); });
        forward = add("Forward", "arrow-right", 38, 34, [this] { Step(1); });
        back->SetUsable(tab.GoesBack());
        forward->SetUsable(tab.GoesForward());
        add("Refresh", "refresh-cw", 72, 34, [this] {
            web.Reload();
            shell.Render();
        });
        add("Go", "arrow-right", w - 90, 36, [this] { Navigate(std::string(field->text())); });
        add("Tabs", "layout-grid", w - 48, 36, [this] { Turn(Lists::Tabs); });
        field = shell.Input(on, "Search or enter address", tab.Address(), {10, 52, w - 20, 41});
        field->limit = LongestWish;
        field->selects = true;
        field->submitted = [this] { Navigate(std::string(field->text())); };
    }

    void BottomBar(Ui::Box& on, float w, float y)
    {
        const auto add = [&](const char* name, const char* icon, float x, const Colour& colour,
                             DeviceUI::Action click) {
            ui.Symbol(on, name, icon, {x, y, 36, 34}, std::move(click), colour);
        };
        const std::string& address = tabs.Current().Address();
        const bool saved = std::ranges::find(data.bookmarks, address) != data.bookmarks.end();
        add("Browser home", "house", 12, ui.Ink, [this] { Navigate(DeviceWebBrowser::HomeAddress()); });
        add("Saved pages", "save", 55, ui.Ink, [this] { Turn(Lists::Saved); });
        add(saved ? "Remove bookmark" : "Bookmark", "check", w - 47, saved ? Legible(ui.Accent) : ui.Muted,
            [this, saved] { Keep(!saved); });
        ui.Text(on, std::to_string(tabs.all.size()) + (tabs.all.size() == 1 ? " tab" : " tabs"), {101, y, w - 155, 34},
                {13, ui.Muted});
    }

    void Keep(bool page)
    {
        const std::string& address = tabs.Current().Address();
        if (!page) std::erase(data.bookmarks, address);
        else if (data.bookmarks.size() < MostBookmarks) data.bookmarks.push_back(address);
        state.SaveSettings();
        shell.Render();
    }

    void TabList(Ui::Box& area, float b, float g)
    {
        for (std::size_t i = 0; i < tabs.all.size(); i++) {
            const float y = 8 + 52 * float(i);
            const auto choose = [this, i] {
                tabs.at = i;
                Turn(Lists::Tabs);
            };
            const auto close = [this, i] {
                tabs.Close(i);
                shell.Render();
            };
            ui.Button(area, HostOf(tabs.all[i].Address()), {4, y, b - 54, 43}, choose);
            ui.Symbol(area, "Close tab", "x", {b - 44, y, 36, 43}, close, ui.Ink);
        }
        ui.Button(area, "New tab", {4, g - 47, b - 8, 40}, [this] {
            const std::size_t before = tabs.all.size();
            tabs.Open();
            if (tabs.all.size() != before) Turn(Lists::Tabs);
        });
    }

    void SavedPages(Ui::Box& area, float b, float g)
    {
        ui.Text(area, "Saved pages", {12, 0, b - 24, 42}, {24, {}, true});
        if (data.bookmarks.empty()) {
            ui.Text(area, "No saved pages", {12, 76, b - 24, 40}, {17, ui.Muted});
            return;
        }
        Ui::Box& list = ui.Scroll(area, "Saved page list", {8, 52, b - 16, g - 56});
        for (const std::string& address : data.bookmarks) {
            const std::string host = HostOf(address);
            const auto open = [this, address] { Navigate(address); };
            ui.Button(ui.Row(list, host, b - 16, 62), host, {0, 0, b - 16, 58}, open, ui.Surface);
        }
    }

    void Offline(Ui::Box& area, float b)
    {
        ui.Icon(area, "wifi-off", b / 2 - 28, 67, 56, ui.Muted);
        ui.Text(area, "You're offline", {16, 138, b - 32, 50}, {25, {}, true, Middle});
        const float wide = std::min(b - 32, 320.f);
        ui.Button(area, "Connection settings", {(b - wide) / 2, 207, wide, 43},
                  [this] { state.OpenApp("Settings", true); });
    }

    void Page(Ui::Box& area, float b, float g)
    {
        const std::string& address = tabs.Current().Address();
        const std::string host = HostOf(address);
        if (host == DeviceWebBrowser::VideoHost) return Own(DeviceState::VideoApp, area, b, g);
        if (host == GalleryHost) return Own("Gallery", area, b, g);
        if (host == StudioHost) return Own("Studio", area, b, g);
        if (host == CityHost) return CityGuide(area, b, g);
        if (host == HostOf(DeviceWebBrowser::OwnHomeAddress)) return Favourites(area, b);
        if (host == SearchHost) return SearchResults(area, b, address);
        Website(area, b, g, address);
    }

    /// What is an app of its own, too.
    void Own(const char* app, Ui::Box& area, float b, float g)
    {
        inner = shell.PageOf(app);
        inner->Draw(area, b, g);
    }

    void CityGuide(Ui::Box& area, float b, float g)
    {
        shell.Header(area, "Dunmerra", b);
        const float high = std::min(g - 170, 135.f);
        auto& picture = ui.Picture(area, life.art->Wallpaper(), {12, 89, b - 24, high});
        picture.radius = DeviceUI::Rounded;
        if (const auto& shown = picture.texture())    // the town lies in its lower part
            picture.part = Engine::Area{{0, 0}, {1, high / (b - 24) * float(shown->Width()) / float(shown->Height())}};
        ui.Text(area, "City guide", {12, 239, b - 24, 36}, {21, {}, true});
        ui.Text(area, "The foothills, local markets, neighbourhood gardens and the racing circuit.",
                {12, 282, b - 24, 90}, {17, ui.Muted, false, {0, 1}});
    }

    void Favourites(Ui::Box& area, float b)
    {
        ui.Text(area, "Internet", {12, 9, b - 24, 48}, {30, {}, true});
        ui.Text(area, "Favourites", {12, 73, b - 24, 36}, {18, ui.Muted});
        struct Favourite {
            const char *name, *icon, *host;
        };
        constexpr Favourite all[] = {{"VIzev", "app-vizev", DeviceWebBrowser::VideoHost},
                                     {"Vlog Studio", "mobile-notes", StudioHost},
                                     {"Gallery", "mobile-gallery", GalleryHost},
                                     {"City guide", "mobile-browser", CityHost}};
        for (float y = 123; const auto& [name, icon, host] : all) {
            const auto open = [this, host = host] { Navigate(Site(host)); };
            auto& button = ui.Button(area, name, {12, y, b - 24, 44}, open, ui.Surface);
            ui.Icon(button.box, icon, 10, 7, 30, White);
            y += 54;
        }
    }

    void SearchResults(Ui::Box& area, float b, const std::string& address)
    {
        std::string query = Address::Read(address)->query;
        if (query.starts_with("q=")) query.erase(0, 2);
        query = Engine::Net::Unescaped(query);
        shell.Header(area, "Search results", b);
        ui.Text(area, query, {14, 89, b - 28, 40}, {22, {}, true, {0, 0.5f}, 15}).wraps = false;
        ui.Button(area, "Search the web", {14, 148, b - 28, 43},
                  [this, query] { Navigate(DeviceWebBrowser::WebSearchPrefix + Engine::Net::Escaped(query)); });
        const auto channel = [this] { Navigate(Site(DeviceWebBrowser::VideoHost)); };
        ui.Button(area, "Your channel", {14, 216, b - 28, 43}, channel, ui.Surface);
    }

    /// The system lays its view over the panel. Where it can't, one reads why.
    void Website(Ui::Box& area, float b, float g, const std::string& address)
    {
        website = ui.Panel(area, "Live website", {0, 0, b, g - StatusLine}, White);
        website->touchable = true;
        web.Attach(website->box, address);
        refusal = ui.Panel(website->box, "No website", {0, 0, b, g - StatusLine}, ui.Surface, DeviceUI::Rounded).box;
        const float middle = (g - StatusLine) / 2;
        ui.Icon(*refusal, "wifi-off", b / 2 - 22, middle - 92, 44, ui.Muted);
        refused = ui.Text(*refusal, "", {20, middle - 40, b - 40, 56}, {17, {}, false, Middle});
        const float wide = std::min(b - 40, 240.f);
        ui.Button(*refusal, "Favourites", {(b - wide) / 2, middle + 30, wide, 42},
                  [this] { Navigate(DeviceWebBrowser::OwnHomeAddress); });
        ShowRefusal();

        status = ui.Text(area, web.Status(), {2, g - 32, b - 36, 30}, {12, ui.Muted, false, {0, 0.5f}, 10});
        status->wraps = false;
        ui.Symbol(
            area, "Retry website", "refresh-cw", {b - 33, g - 32, 32, 30}, [this] { web.Reload(); }, ui.Ink);
    }

    void ShowRefusal()
    {
        const bool fails = !web.Error().empty();
        refusal->object.SetActive(fails);
        refused->text = web.Error();
        website->colour = Engine::Faded(White, fails ? 0 : 1);    // its corners would show
    }

    DeviceWebBrowser& web;
    BrowserTabs tabs;
    Lists lists = Lists::None;
    DevicePage* inner = nullptr;    // an app's own that is shown as a website

    Ref<Ui::Field> field;
    Ref<Ui::Button> back, forward;
    Ref<Ui::Label> status, refused;
    Ref<Ui::Picture> website;
    Ref<Ui::Box> refusal;
};

const DevicePage::Of<BrowserPage> page("Browser");

}

}
