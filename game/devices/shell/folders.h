#pragma once

#include "game/devices/device_save.h"

#include <string_view>

/// The laptop's drives and folders. A folder is its parent's path, "/" and its name.
namespace KelboGame::Devices::Folders {

inline constexpr const char* Root = "This PC";
inline constexpr const char* BuiltIn[] = {"C:/Documents", "C:/Pictures", "D:/Videos", "D:/Photos", "G:/Projects"};
inline constexpr std::size_t Most = 50, LongestName = 40;

std::string Above(const std::string& path);
std::vector<std::string> In(const std::string& path, const std::vector<std::string>& made);    // names
bool Holds(const std::string& path, const DeviceClip& clip);

/// Adds one to those the player has made, or says why not.
const char* Make(const std::string& path, std::string_view name, std::vector<std::string>& made);

}
