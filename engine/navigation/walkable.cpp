#include "engine/navigation/walkable.h"

namespace Engine {

std::string Navigation::Walkable::Text() const { return Write(*this) + "\n" + mesh; }

Navigation::Walkable AssetFile<Navigation::Walkable>::Read(const std::string& text, const std::string& file)
{
    Navigation::Walkable walkable;
    const std::size_t line = text.find('\n');
    if (line == text.npos) throw BadData(file + ": this is no baked mesh");
    Engine::Read(std::string_view(text).substr(0, line), walkable, nullptr, file);
    walkable.mesh = text.substr(line + 1);
    if (walkable.regions.empty() || walkable.mesh.empty()) throw BadData(file + ": the baked mesh is empty");
    return walkable;
}

}
