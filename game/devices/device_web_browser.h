#pragma once

#include "engine/core/component.h"
#include "engine/platform/web_view.h"
#include "engine/ui/box.h"

namespace KelboGame::Devices {

/// Lays real websites over a page of phone or laptop. There is one view for all tabs; while it isn't seen it is hidden.
class DeviceWebBrowser final : public Engine::Component {
public:
    static constexpr const char *WebHomeAddress = "https://duckduckgo.com/", *OwnHomeAddress = "https://home.kelbo";
    static const char* HomeAddress()    // the game's own, where there are no websites
    {
        return Engine::Platform::WebView::Exists() ? WebHomeAddress : OwnHomeAddress;
    }
    static constexpr const char* WebSearchPrefix = "https://duckduckgo.com/?q=";
    static constexpr const char* VideoHost = "vizev.kelbo";    // of a page that the game draws itself

    static std::string TryAddress(std::string_view typed);    // what it means; empty: nothing that may be opened
    static std::string UpgradeVideoAddress(const std::string& address);    // from the host it had before

    void Attach(Engine::Ui::Box& page, const std::string& address);
    void Detach();
    void Navigate(const std::string& address);
    void Reload();
    void SetState(bool connected, bool isCovered);    // by something of ours that lies above the page

    std::function<void(const std::string& address)> Navigated;    // by the player, inside the website
    const std::string& Address() const { return address; }
    const std::string& Status() const { return status; }
    const std::string& Error() const { return error; }    // then nothing of it is seen
    bool Loading() const { return loading; }
    bool Visible() const { return !paused && shown; }
    bool InputFocused() const { return inputFocused; }    // the player writes into a website

    static constexpr int Order = 120;    // the camera stands
    static constexpr bool OnePerObject = true;
    void LateFrame() override;
    void Paused(bool on) override;
    void Disabled() override;

private:
    bool EnsureView();
    Engine::Platform::WebView::Events Events();
    void LoadRequested();
    void Fail(const char* message);
    void DisposeView();
    void Show(bool on);
    void FitView();
    void TakePress();

    std::unique_ptr<Engine::Platform::WebView> view;
    int viewNumber = 0;    // so that nobody hears one that is gone
    Engine::Ref<Engine::Ui::Box> viewport;
    Engine::Area screenRect;    // pixels that it covers
    std::optional<Engine::Platform::WebView::Margins> margins;
    bool online = true, covered = false, paused = false, shown = false;
    bool createFailed = false;    // until the next wish
    bool pending = false;         // `requested` isn't on its way yet
    bool replaces = false;        // the view, once the game goes on
    bool loading = false, inputFocused = false;
    std::string requested, address, status, error;
    double deadline = 0;    // unscaled time from which on a page is slow
};

}
