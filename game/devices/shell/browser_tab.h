#pragma once

#include "game/devices/device_web_browser.h"

namespace KelboGame::Devices {

/// One tab of the browser: where it was, and where in there it is.
struct BrowserTab {
    static constexpr std::size_t Longest = 40;

    std::vector<std::string> history{DeviceWebBrowser::HomeAddress()};    // the oldest first
    std::size_t index = 0;

    const std::string& Address() const { return history[index]; }
    bool GoesBack() const { return index > 0; }
    bool GoesForward() const { return index + 1 < history.size(); }
    void Navigate(std::string address)
    {
        history.resize(index + 1);
        history.push_back(std::move(address));
        if (history.size() > Longest) history.erase(history.begin());
        index = history.size() - 1;
    }
};

/// All of them, of which there is at least one.
struct BrowserTabs {
    static constexpr std::size_t Most = 6;

    std::vector<BrowserTab> all{1};
    std::size_t at = 0;

    BrowserTab& Current() { return all[at]; }
    void Open()
    {
        if (all.size() == Most) return;
        all.emplace_back();
        at = all.size() - 1;
    }
    void Close(std::size_t tab)
    {
        all.erase(all.begin() + std::ptrdiff_t(tab));
        if (all.empty()) all.emplace_back();
        at = std::min(at, all.size() - 1);    // the next one moves up to its place
    }
};

}
