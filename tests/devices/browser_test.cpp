#include "game/devices/shell/browser_tab.h"
#include "tests/devices/phone_in_hand.h"

using namespace KelboGame::Devices;
using Engine::Platform::WebView;

namespace {

/// Plays the system's view, and says what was asked of it.
struct FakeView final : WebView {
    static inline std::vector<std::pair<FakeView*, Events>> made;    // the last one may live
    static inline std::string told;

    explicit FakeView(Events events) { made.emplace_back(this, std::move(events)); }
    ~FakeView() override { told += "gone "; }
    void Load(const std::string& address) override { told += "load " + address + " "; }
    void Show(bool on) override { told += on ? "seen " : "hidden "; }
    void Place(const Margins& to) override { margins = to; }
    Margins margins;

    static std::string Told() { return std::exchange(told, ""); }
};

class WithWebsites : public PhoneInHand {
protected:
    WithWebsites()
    {
        FakeView::made.clear(), FakeView::told.clear();
        WebView::pretended = [](const WebView::Settings&, WebView::Events events) {
            return std::make_unique<FakeView>(std::move(events));
        };
    }
    ~WithWebsites() override { WebView::pretended = nullptr; }
    static constexpr const char* Home = DeviceWebBrowser::WebHomeAddress;
};

}

TEST(DeviceWebBrowser, OpensOnlyWhatIsSafe)
{
    const std::string search = DeviceWebBrowser::WebSearchPrefix;
    const std::pair<std::string, std::string> cases[] = {
        {" x.org ", "https://x.org/"},
        {"HTTPS://X.org/Way?q=1#t", "https://x.org/Way?q=1#t"},
        {"cars", search + "cars"},
        {"a b", search + "a%20b"},
        {"what is a.b", search + "what%20is%20a.b"},
        {"video.kelbo/watch", "https://vizev.kelbo/watch"},
        {"", ""},
        {"http://x.org", ""},
        {"https://me@x.org", ""},
        {"https://me:word@x.org", ""},
        {"file:///etc/passwd", ""},
        {"javascript:alert(1.0)", ""},
        {std::string(2049, 'x'), ""}};
    for (const auto& [typed, opened] : cases) EXPECT_EQ(DeviceWebBrowser::TryAddress(typed), opened) << typed;
}

TEST(BrowserTabs, RememberTheirWay)
{
    BrowserTab tab;
    for (int i = 1; i <= 40; i++) tab.Navigate(std::to_string(i));
    EXPECT_EQ(tab.history.size(), 40u);
    EXPECT_EQ(tab.history.front(), "1");
    tab.index -= 2;
    tab.Navigate("new");
    EXPECT_EQ(tab.history.size(), 39u);
    EXPECT_EQ(tab.Address(), "new");

    BrowserTabs tabs;
    tabs.Current().Navigate("A");
    for (const char* name : {"B", "C"}) tabs.Open(), tabs.Current().Navigate(name);
    tabs.at = 1;
    tabs.Close(0);
    EXPECT_EQ(tabs.Current().Address(), "C");
    tabs.Close(0), tabs.Close(0);
    EXPECT_EQ(tabs.all.size(), 1u);
    EXPECT_EQ(tabs.Current().Address(), DeviceWebBrowser::OwnHomeAddress) << "there are no websites here";
}

TEST_F(WithWebsites, LieOverThePageAsLongAsItIsSeen)
{
    Open("Browser");
    EXPECT_EQ(FakeView::Told(), std::string("load ") + Home + " seen ");
    const Engine::Area phone = life.Shell().PhoneScreenBounds();
    EXPECT_GT(FakeView::made.back().first->margins.left, phone.low.x);
    EXPECT_GT(FakeView::made.back().first->margins.top, 720 - phone.high.y);

    life.State().OpenApp("Quick", true);
    world.Next(20);
    EXPECT_EQ(FakeView::Told(), "hidden ") << "the shade covers it";
    life.Shell().shade.Reset();
    world.Next(20);
    EXPECT_EQ(FakeView::Told(), "seen ");

    life.Library().data.airplane = true;
    world.Next(2);
    EXPECT_EQ(FakeView::Told(), "hidden gone ");
    life.Library().data.airplane = false;
    world.Next(2);
    EXPECT_EQ(FakeView::Told(), std::string("load ") + Home + " seen ");
    life.State().Home();
    world.Next(2);
    EXPECT_EQ(FakeView::Told(), "hidden ");
}

TEST_F(WithWebsites, HearOnlyThePresentPage)
{
    Open("Browser");
    const WebView::Events first = FakeView::made.back().second;
    first.finished("https://a.example/link");
    EXPECT_EQ(life.Internet().Address(), "https://a.example/link");
    first.finished("http://a.example/");
    EXPECT_EQ(life.Internet().Address(), "https://a.example/link") << "nobody follows it there";

    life.Library().data.airplane = true;
    world.Next(2);
    life.Library().data.airplane = false;
    world.Next(2);
    first.failed();
    first.finished("https://b.example/");
    EXPECT_EQ(life.Internet().Error(), "");
    EXPECT_EQ(life.Internet().Address(), "https://a.example/link");

    FakeView::made.back().second.failed();
    world.Next(2);
    EXPECT_EQ(life.Internet().Status(), "Could not load this page. Check your connection.");
    EXPECT_FALSE(life.Internet().Visible());
    life.Internet().Reload();
    world.Next(2);
    EXPECT_TRUE(life.Internet().Visible());
    world.Next(60 * 31);
    EXPECT_EQ(life.Internet().Status(), "This page is taking longer than usual. Tap retry.");
}

TEST_F(PhoneInHand, SaysThatThereIsNoViewOnlyToWhomItMatters)
{
    Open("Browser");
    EXPECT_EQ(life.Internet().Error(), "") << "it begins with a page of the game";
    life.Internet().Navigate("https://a.example/");
    EXPECT_EQ(life.Internet().Error(), "WebView could not start on this device.");
}
