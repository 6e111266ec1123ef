#include "game/devices/shell/folders.h"

#include "engine/data/text.h"

#include <algorithm>

namespace KelboGame::Devices::Folders {

namespace Text = Engine::Text;

std::string Above(const std::string& path)
{
    const std::size_t last = path.rfind('/');
    return last == std::string::npos ? Root : path.substr(0, last);
}

std::vector<std::string> In(const std::string& path, const std::vector<std::string>& made)
{
    std::vector<std::string> names;
    const auto take = [&](const std::string& folder) {
        if (folder.find('/') != std::string::npos && Above(folder) == path)
            names.push_back(folder.substr(path.size() + 1));
    };
    for (const char* folder : BuiltIn) take(folder);
    for (const std::string& folder : made) take(folder);
    return names;
}

bool Holds(const std::string& path, const DeviceClip& clip)
{
    return clip.photo ? path == "D:/Photos" || path == "C:/Pictures" : path == "D:/Videos";
}

const char* Make(const std::string& path, std::string_view name, std::vector<std::string>& made)
{
    name = Text::Trimmed(name);
    const bool valid = !name.empty() && Text::Length(name) <= LongestName && name != "." && name != ".." &&
                       name.find_first_of("/\\:*?\"<>|") == name.npos;
    if (!valid) return "Enter a valid folder name.";
    const std::string folder = path + "/" + std::string(name);
    if (std::ranges::count(BuiltIn, folder) > 0 || std::ranges::count(made, folder) > 0)
        return "A folder with this name exists.";
    if (made.size() >= Most) return "Folder limit reached.";
    made.push_back(folder);
    return nullptr;
}

}
