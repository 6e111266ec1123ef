#include "engine/platform/web_view.h"

namespace Engine::Platform {

bool WebView::Exists() { return bool(pretended); }

/// Desktops offer none that could lie in another program's window.
std::unique_ptr<WebView> WebView::Create(const Settings& settings, Events events)
{
    return pretended ? pretended(settings, std::move(events)) : nullptr;
}

}
