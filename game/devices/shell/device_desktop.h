#pragma once

#include "engine/render/board.h"
#include "game/ui/device_ui.h"

#include <map>

namespace KelboGame::Character {
class LaptopStation;
}

namespace KelboGame::Devices {

class DevicePage;
class DeviceShell;

/// What the laptop shows, on its own screen in the room: icons, one window with the page of the app that runs, taskbar and
/// start menu.
class DeviceDesktop {
public:
    explicit DeviceDesktop(DeviceShell& shell) : shell(shell) {}

    void Show(bool on);               // built when he first sits down; off, the laptop's own picture is seen
    bool Render(DevicePage* page);    // icons, window and menu anew; false: the page isn't seen
    void Frame();                     // while somebody sits there
    void OpenApp(const std::string& app);
    void TurnView();    // towards the screen, and back to the room
    bool MenuOpen() const { return showStart; }
    Ui::Box& Display() { return *desktop; }

private:
    // device_desktop.cpp: what stays
    void Build(Character::LaptopStation& station);
    void BuildTaskbar();
    void BuildControls();
    void Redraw();

    // desktop_window.cpp: what is drawn anew
    void DrawIcons();
    void DrawWindow(DevicePage* page);
    void DrawTitle(Ui::Box& window, float w);
    void DrawStart();
    void DrawResults(const std::string& query);

    DeviceShell& shell;
    Ref<Character::LaptopStation> station;
    Ref<Engine::Render::Board> board;
    Ref<Ui::Canvas> canvas;
    Ref<Ui::Box> desktop, content, results, controls;
    Ref<Ui::Picture> dim;
    Ref<Ui::Label> clock, focusLabel;
    Ref<Ui::Button> restore;
    std::map<std::string, Ref<Ui::Picture>> indicators;    // of the taskbar, by app
    std::string shownTime;

    bool showStart = false, minimized = false, maximized = false;
    Vec2 windowPosition{126, -40};    // from the upper left corner, while it doesn't fill the screen
};

}
