#pragma once

#include "game/devices/digital_life.h"
#include "game/devices/shell/device_shell.h"

namespace KelboGame::Devices {

/// One page of phone and laptop. Each stands in a file of its own, under the id that its app has in apps.h:
///
///     class NotesPage final : public DevicePage {
///         using DevicePage::DevicePage;
///         void Draw(Ui::Box& on, float w, float h) override;
///     };
///     const DevicePage::Of<NotesPage> notes("Notes");
///
/// Its first visit makes it, and it stays: what it remembers outlasts what it draws. That is cleared and drawn anew
/// by `shell.Render()` after each change; a Ref to a part of it reads as none from then on.
class DevicePage {
public:
    explicit DevicePage(DeviceShell& shell);
    virtual ~DevicePage() = default;
    DevicePage(const DevicePage&) = delete;

    virtual void Draw(Ui::Box& on, float w, float h) = 0;    // 314 x 577 on the phone, wider than 600 on the laptop
    virtual void Frame() {}                                  // while it is seen: what changes by itself
    virtual void Show(const std::string&) {}                 // another page wants this seen: `shell.Open`
    virtual bool Back() { return false; }                    // closed something of its own, so one stays here
    /// For pages that are nothing without a call or a clip: shows that again when one comes back. False: it is gone.
    virtual std::function<bool()> Bookmark() { return {}; }
    virtual void Left() {}                                 // for another app, or the pocket
    virtual bool ShowsUploads() const { return false; }    // so it changes when one begins, ends or fails

    // How the phone looks around it.
    enum class Ground { Paper, Wallpaper, DimWallpaper, Night };
    virtual Ground On() const { return Ground::Paper; }
    virtual Colour Night() const { return {0.035f, 0.04f, 0.05f, 1}; }    // behind pages that are dark in both themes
    virtual bool Lying() const { return false; }                          // then it has 664 x 292
    virtual bool FillsScreen() const { return false; }                    // as far as the phone's shape lets it

    using Maker = std::unique_ptr<DevicePage> (*)(DeviceShell& shell);
    static std::map<std::string, Maker, std::less<>>& All();
    template<class Page> struct Of {
        explicit Of(const char* app)
        {
            All()[app] = [](DeviceShell& shell) -> std::unique_ptr<DevicePage> {
                return std::make_unique<Page>(shell);
            };
        }
    };

protected:
    static constexpr Colour White{1, 1, 1, 1}, CallGreen{0.1f, 0.61f, 0.31f, 1};

    /// A colour that was chosen for buttons, for words and signs on the page.
    Colour Legible(const Colour& colour) const { return data.dark ? Lerp(colour, White, 0.35f) : colour; }

    DeviceShell& shell;
    DigitalLife& life;     // the hand that holds it
    DeviceState& state;    // what goes on in it
    DeviceSave& data;      // what it remembers: `state.SaveSettings()` after a change
    DeviceUI& ui;
};

}
