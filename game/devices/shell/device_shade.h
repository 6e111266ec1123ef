#pragma once

#include "engine/ui/groups.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Devices {

class DeviceShell;
struct DeviceSave;

/// The sheet that one pulls down over whatever the phone shows: what has happened, or the quick settings.
class DeviceShade {
public:
    explicit DeviceShade(DeviceShell& shell) : shell(shell) {}

    // device_shade.cpp: where it is
    void Build(Ui::Box& display);    // closed
    static constexpr Colour Sheet{0.075f, 0.09f, 0.115f, 0.985f};
    float Reveal() const { return reveal; }    // 0 above the display, 1 all of it is seen
    bool IsOpen() const { return reveal > Shut || target > Shut; }
    void Open(bool quickSettings);
    void Dismiss();    // it slides up
    void Reset();      // and is gone at once
    void Frame();

private:
    static constexpr float Shut = 0.001f;

    void Pull(Vec2 way, bool quickSettings);
    void LetGo(Vec2 way);
    void Place();

    // device_shade_panels.cpp: what is on it
    struct Facts {    // that its pages tell of
        bool calling = false, recording = false, uploading = false, earned = false;
        std::string newestClip;
        bool operator==(const Facts&) const = default;
    };
    struct Notice {
        const char *title, *icon;
        std::string text;
        DeviceUI::Action open;
    };
    Facts Now() const;
    void Render();
    void Head(float w);
    void QuickSettings(float w, float h);
    void Tiles(float w);
    void Levels(float w, bool tall);
    void Notifications(float w, float h);
    std::vector<Notice> Notices();
    void ShowApp(const std::string& app);

    DeviceShell& shell;
    Ref<Ui::Box> sheet, content;
    Ref<Ui::Picture> veil;    // darkens the page, and what stands above and below the sheet
    Ref<Ui::Fade> fade;

    float reveal = 0, target = 0;
    bool pulled = false;    // by a finger
    bool quick = false;
    std::string dismissedClip;    // the notice of this one was cleared
    Facts told;
    double nextCheck = 0;    // unscaled time
};

}
