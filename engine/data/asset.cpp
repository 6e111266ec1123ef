#include "engine/data/asset.h"

#include <filesystem>

namespace Engine::Assets {

std::string Find(const std::string& path, const char* ending)
{
    if (!IsInside(path)) return "";
    for (const std::string& root : {folder, made}) {
        const std::string file = root + "/" + path + ending;
        std::error_code unreadable;
        if (std::filesystem::is_regular_file(file, unreadable)) return file;
    }
    return "";
}

}
