#pragma once

#include <string>

namespace KelboGame {

/// Has a worker read it before a DeviceArt asks for it. True as soon as it is there.
bool PrepareWallpaper(const std::string& path);

}
