#include "engine/navigation/walkable.h"

namespace Engine {

namespace {

/// The first line. The library trusts what the mesh says of its own size, so that a damaged one must never get there.
struct Head {
    std::vector<Navigation::Walkable::Region> regions;
    std::int64_t bytes = 0;
    std::uint32_t checksum = 0;

    FIELDS(Head, regions, bytes, checksum)
};

std::uint32_t Checksum(std::string_view bytes)
{
    std::uint32_t sum = 0x811c9dc5;    // FNV-1a
    for (const char byte : bytes) sum = (sum ^ std::uint8_t(byte)) * 0x01000193;
    return sum;
}

}

std::string Navigation::Walkable::Text() const
{
    return Write(Head{regions, std::int64_t(mesh.size()), Checksum(mesh)}) + "\n" + mesh;
}

Navigation::Walkable AssetFile<Navigation::Walkable>::Read(const std::string& text, const std::string& file)
{
    const std::size_t line = text.find('\n');
    if (line == text.npos) throw BadData(file + ": this is no baked mesh");
    Head head;
    Engine::Read(std::string_view(text).substr(0, line), head, nullptr, file);
    Navigation::Walkable walkable{std::move(head.regions), text.substr(line + 1)};
    if (walkable.regions.empty() || walkable.mesh.empty()) throw BadData(file + ": the baked mesh is empty");
    if (head.bytes != std::int64_t(walkable.mesh.size()) || head.checksum != Checksum(walkable.mesh))
        throw BadData(file + ": the baked mesh is damaged, or an old one: fetch it again, or bake it anew");
    return walkable;
}

}
