#pragma once

#include <functional>
#include <memory>
#include <string>

namespace Engine::Platform {

/// Real websites, drawn by the system above everything of ours. It has no camera and no microphone.
class WebView {
public:
    struct Settings {
        std::string agent;
        std::string allowed, denied;    // patterns of all addresses that it loads, links and redirects too
    };
    struct Events {    // on the main thread
        std::function<void()> failed, started;
        std::function<void(int status)> refused;    // by the server; its page is shown all the same
        std::function<void(const std::string& address)> finished;
    };
    struct Margins {    // pixels between it and the screen's edges
        int left = 0, top = 0, right = 0, bottom = 0;
        bool operator==(const Margins&) const = default;
    };

    static bool Exists();    // here: a device without one never gets one
    static std::unique_ptr<WebView> Create(const Settings& settings,
                                           Events events);    // hidden; none: the system has none

    virtual ~WebView() = default;
    virtual void Load(const std::string& address) = 0;
    virtual void Show(bool on) = 0;
    virtual void Place(const Margins& margins) = 0;

    using Maker = std::function<std::unique_ptr<WebView>(const Settings&, Events)>;
    static inline Maker pretended;    // by tests
};

}
