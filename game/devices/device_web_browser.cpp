#include "game/devices/device_web_browser.h"

#include "engine/data/text.h"

namespace KelboGame::Devices {

std::string DeviceWebBrowser::UpgradeVideoAddress(const std::string& address)
{
    static constexpr std::string_view legacy = "https://video.kelbo";
    if (Engine::Text::Lower(address.substr(0, legacy.size())) != legacy) return address;
    std::string_view rest = std::string_view(address).substr(legacy.size());
    std::string_view port;
    if (rest.starts_with(":")) {
        port = rest.substr(0, rest.find_first_of("/?#"));
        if (port.find_first_not_of("0123456789", 1) != port.npos) return address;    // a user's name, or no port
        rest.remove_prefix(port.size());
    }
    if (!rest.empty() && rest.find_first_of("/?#") != 0) return address;    // a longer host
    if (port == ":443") port = {};
    return "https://" + (VideoHost + std::string(port)) + (rest.starts_with("/") ? "" : "/") + std::string(rest);
}

}
