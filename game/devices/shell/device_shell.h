#pragma once

#include "engine/ui/groups.h"
#include "game/devices/shell/device_desktop.h"
#include "game/devices/shell/device_shade.h"

#include <map>

namespace KelboGame::Devices {

class DevicePage;
class DigitalLife;

/// Draws the phone over the game, and the laptop's screen: the frame, and in it the page of the app that runs
/// (device_page.h).
class DeviceShell {
public:
    explicit DeviceShell(DigitalLife& life);
    ~DeviceShell();

    DigitalLife& life;
    DeviceUI ui;
    DeviceShade shade;
    DeviceDesktop desktop;

    // device_shell.cpp
    void Render();           // the page anew, after what it shows has changed: the last thing that a callback does
    void UploadChanged();    // a page that shows it is drawn anew, once nobody writes there
    void Frame();
    void Open(const std::string& app, const std::string& what);    // a clip, or whatever its page can show
    bool Back();                                                   // within the page; false: it had nothing open
    void Show(bool on);                                            // off: nothing of it is drawn
    Ui::Box& Display();                                            // of the device that he uses
    Ui::Box& Safe() { return *safe; }
    bool InternetCovered() const;                  // something lies over the pages
    DevicePage* PageOf(const std::string& app);    // none: it has no page
    std::optional<float> panelLeft;                // pixels: of somebody else's, which notices leave free
    bool OffersBelow() const { return sitDown->object.InPlay() || takePhone->object.InPlay(); }

    // device_frame.cpp
    Engine::Area PhoneScreenBounds() const;        // pixels that it covers, frame included; empty when it is away
    std::optional<float> PhoneLeftEdge() const;    // with the button beside it

    // device_parts.cpp: what pages have in common
    static std::string AppName(const std::string& app, bool laptop = false);       // as players read it
    static std::string AppArtwork(const std::string& app, bool laptop = false);    // its icon
    static constexpr float Card = 16;                                              // radius
    void Header(Ui::Box& on, std::string_view title, float w, std::optional<Colour> colour = {});
    void AppPicture(Ui::Box& on, const std::string& app, float x, float y, float size, bool laptop = false);
    void AppTile(Ui::Box& on, const std::string& app, float x, float y, const Colour& label, bool laptop = false,
                 float nameWidth = 82);
    Ui::Button& TapPanel(Ui::Box& on, std::string_view name, const DeviceUI::Place& place, const Colour& colour,
                         DeviceUI::Action click, float radius = Card);    // an empty button to put things on
    /// Like the kit's, and seen in the sun.
    Ui::Field& Input(Ui::Box& on, std::string_view name, std::string_view value, const DeviceUI::Place& place,
                     std::function<void(const std::string&)> changed = {}, bool manyLines = false);

    const std::string& Time() const { return clock; }    // "19:24"
    /// Letters of a phone's page need more room, since the game is played on a phone itself. The laptop's are wide enough.
    bool LargeLetters(float width = 0) const { return Held() && width < 600; }
    /// How high a text's box must be, in that width, for letters that one reads there.
    static float HeightFor(Ui::Label& text, float w);

    // live_parts.cpp: those that change by themselves
    static std::string FormatTime(double seconds);                      // "01:05"
    static void EachSecond(Ui::Box& on, std::function<void()> what);    // now, too; as long as it is there
    /// A text that is asked for anew each second.
    Ui::Label& LiveText(Ui::Box& on, std::function<std::string()> text, const DeviceUI::Place& place,
                        const DeviceUI::Look& look);
    struct BottomTab {
        const char *name, *icon;
        bool selected;
        DeviceUI::Action click;
    };
    using Tabs = std::initializer_list<BottomTab>;
    static constexpr float TallTab = 46;    // height of one that has its name beside its sign, two a row
    void BottomTabs(Ui::Box& on, float top, float w, Tabs tabs, bool tall = false);

private:
    bool TurnTo(const std::string& app);    // its page is the one that is seen; true: it wasn't before
    void TallTabs(Ui::Box& on, float w, Tabs tabs);
    void AddTab(Ui::Box& on, const BottomTab& tab, const DeviceUI::Place& place, Vec2 sign, const DeviceUI::Place& name,
                DeviceUI::Look look);
    Ui::Picture* AppPlate(Ui::Box& on, const std::string& app, float x, float y, float size);    // none: it needs none

    // device_frame.cpp: what lies around the page
    void BuildSheets();
    void BuildPhone();
    void BuildStatusRow(Ui::Box& display);
    void BuildNavigation(Ui::Box& display);
    void ShowAround();
    void Tell(const std::string& notice);
    bool Held() const;            // the game is played on a phone itself
    float BesidePhone() const;    // how far notices give way to it
    void PlacePhone();
    void ShowClock();
    void ShowStatus();

    std::map<std::string, std::unique_ptr<DevicePage>> pages;    // visited ones
    DevicePage* page = nullptr;                                  // the one that is seen; none: the app has no page
    std::string drawn;                                           // its app
    bool pageSeen = false;                                       // the laptop's window may be put down
    bool outdated = false;                                       // what it shows has changed by itself

    bool shown = false;
    Ref<Ui::Canvas> sheet, phoneSheet;    // the phone's own has its scale, so that letters stay sharp
    Ref<Ui::Box> safe, hud, toastRoot;
    Ref<Ui::Button> openPhone;
    Ref<Ui::Button> takePhone;    // off its stand
    Ref<Ui::Button> sitDown;      // to the laptop
    Ref<Ui::Label> toast, hint;

    Ref<Ui::Box> phone, putAway, body;
    Ref<Ui::Fade> arriving;
    Ref<Ui::Picture> display, tone, dim, wifi, signal, battery;
    Ref<Ui::TextureView> wallpaper;
    Ref<Ui::Label> time;
    std::vector<Ref<Ui::Picture>> navigation;
    bool lying = false;
    float reveal = 0;            // 0 away, 1 in his hand
    Colour ground;               // behind the page
    Colour ink;                  // of status row and navigation
    std::int64_t minute = -1;    // that the clock shows
    std::string clock;
};

}
