#pragma once

#include <string>

namespace KelboGame::Devices {

class DeviceWebBrowser {
public:
    static constexpr const char* VideoHost = "vizev.kelbo";    // of a page that the game draws itself

    static std::string UpgradeVideoAddress(const std::string& address);    // from the host it had before
};

}
