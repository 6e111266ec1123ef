#include "game/devices/device_web_browser.h"

#include "engine/core/world.h"
#include "engine/data/text.h"
#include "engine/net/address.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screens.h"

#include <cmath>

namespace KelboGame::Devices {

using namespace Engine;
using Platform::WebView;

namespace {

constexpr std::size_t LongestAddress = 2048;
constexpr double Patience = 30;      // seconds
constexpr float SmallestView = 2;    // pixels
constexpr const char* OldVideoHost = "video.kelbo";
constexpr const char* Agent = "Mozilla/5.0 (Linux; Android 15; Mobile) AppleWebKit/537.36 (KHTML, like Gecko) "
                              "Chrome/131.0.0.0 Mobile Safari/537.36";
constexpr const char* Allowed = "^https://";
constexpr const char* Denied = "^(file|http|javascript|intent|data):";

constexpr const char* Offline = "You're offline";
constexpr const char* Waits = "Loading...";
constexpr const char* Slow = "This page is taking longer than usual. Tap retry.";
constexpr const char* NoSite = "Enter an HTTPS website or a search term.";
constexpr const char* NoView = "WebView could not start on this device.";
constexpr const char* NoPage = "Could not load this page. Check your connection.";

}

std::string DeviceWebBrowser::TryAddress(std::string_view typed)
{
    std::string text(Text::Trimmed(typed));
    if (text.empty() || text.size() > LongestAddress) return "";
    if (text.find("://") == std::string::npos) {
        const bool site = text.find('.') != std::string::npos && text.find(' ') == std::string::npos;
        text = site ? "https://" + text : WebSearchPrefix + Net::Escaped(text);
    }
    const auto address = Net::Address::Read(text);
    const bool safe = address && address->scheme == "https" && !address->named;
    return safe ? UpgradeVideoAddress(address->Text()) : "";
}

std::string DeviceWebBrowser::UpgradeVideoAddress(const std::string& address)
{
    auto parts = Net::Address::Read(address);
    if (!parts || parts->scheme != "https" || parts->host != OldVideoHost || parts->named) return address;
    parts->host = VideoHost;
    return parts->Text();
}

void DeviceWebBrowser::Attach(Ui::Box& page, const std::string& to)
{
    viewport = page;
    if (TryAddress(to) != requested) Navigate(to);
}

void DeviceWebBrowser::Detach()
{
    viewport = {};
    inputFocused = false;
    Show(false);
}

void DeviceWebBrowser::Navigate(const std::string& to)
{
    const std::string found = TryAddress(to);
    if (found.empty()) return Fail(NoSite);
    address = requested = found;
    error.clear();
    inputFocused = createFailed = false;
    pending = true;
    if (paused && view) replaces = true;
    if (!paused && std::exchange(replaces, false)) DisposeView();
    if (!online) status = Offline;
    else if (EnsureView()) LoadRequested();
}

void DeviceWebBrowser::Reload()
{
    requested.clear();
    Navigate(std::string(address));
}

void DeviceWebBrowser::SetState(bool connected, bool isCovered)
{
    if (online && !connected) DisposeView();
    if (!online && connected) createFailed = false;
    online = connected;
    covered = isCovered;
    if (!online || covered) inputFocused = false;
}

bool DeviceWebBrowser::EnsureView()
{
    if (paused || createFailed || !online) return false;
    if (view) return true;
    viewNumber++;
    view = WebView::Create({Agent, Allowed, Denied}, Events());
    margins.reset();
    shown = false;
    createFailed = !view;
    if (createFailed) Fail(NoView);
    return !createFailed;
}

/// A view that was replaced may still have something to say, and so may the page before this one.
WebView::Events DeviceWebBrowser::Events()
{
    const auto heard = [self = Ref(*this), number = viewNumber] {
        return self && self->view && self->viewNumber == number && !self->pending;
    };
    return {.failed =
                [this, heard] {
                    if (heard()) Fail(NoPage);
                },
            .started =
                [this, heard] {
                    if (!heard()) return;
                    loading = true;
                    deadline = Clock().Unscaled() + Patience;
                    status = Waits;
                },
            .refused =
                [this, heard](int code) {
                    if (heard()) status = "Website returned HTTP " + std::to_string(code);
                },
            .finished =
                [this, heard](const std::string& at) {
                    const std::string found = heard() ? TryAddress(at) : "";
                    if (found.empty()) return;
                    loading = false;
                    error.clear();
                    status.clear();
                    requested = address = found;
                    if (Navigated) Navigated(address);
                }};
}

void DeviceWebBrowser::LoadRequested()
{
    status = Waits;
    pending = false;
    loading = true;
    deadline = Clock().Unscaled() + Patience;
    view->Load(requested);
}

void DeviceWebBrowser::Fail(const char* message)
{
    loading = false;
    status = error = message;
    Show(false);
}

void DeviceWebBrowser::DisposeView()
{
    Show(false);
    view.reset();
    shown = loading = inputFocused = false;
}

void DeviceWebBrowser::Show(bool on)
{
    if (!view || paused || shown == on) return;
    shown = on;
    view->Show(on);
}

void DeviceWebBrowser::LateFrame()
{
    if (paused) return;
    const bool wanted = viewport && viewport->object.InPlay() && online && !covered;
    if (wanted) {
        if (std::exchange(replaces, false)) DisposeView();
        const bool isNew = !view;
        if (EnsureView() && (isNew || pending) && !requested.empty()) LoadRequested();
    }
    if (loading && Clock().Unscaled() > deadline) {
        status = Slow;
        loading = false;
    }
    if (!view) return;
    if (wanted) FitView();
    const Vec2 size = screenRect.Size();
    const bool seen = wanted && error.empty() && size.x > SmallestView && size.y > SmallestView;
    TakePress();
    Show(seen);
    if (!seen) inputFocused = false;
}

void DeviceWebBrowser::FitView()
{
    const Ui::Canvas& canvas = *viewport->OnCanvas();
    const Vec2 screen = Ui::Screens::Of(world).Size();
    const auto corners = viewport->Corners();
    const Vec2 first = canvas.ToScreen(corners[0]);
    Area seen{first, first};
    for (const Vec2 corner : corners) seen = seen.With(canvas.ToScreen(corner));
    screenRect = seen.Cut({{}, screen});
    const auto whole = [](float pixels) { return int(std::nearbyint(pixels)); };
    const WebView::Margins now{whole(screenRect.low.x), whole(screen.y - screenRect.high.y),
                               whole(screen.x - screenRect.high.x), whole(screenRect.low.y)};
    if (margins == now) return;
    margins = now;
    view->Place(now);
}

void DeviceWebBrowser::TakePress()
{
    for (const PointerStep& step : world.Use<Input>().Steps())
        if (step.kind == PointerStep::Kind::Pressed && step.id >= PointerStep::MouseLeft)
            inputFocused = screenRect.Contains(step.at);
}

void DeviceWebBrowser::Paused(bool on)
{
    paused = on;
    if (on) inputFocused = false;
}

void DeviceWebBrowser::Disabled()
{
    Detach();
    DisposeView();
}

}
