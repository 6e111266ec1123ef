#include "engine/render/kept_coarser.h"

#include "engine/data/files.h"

#include <atomic>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace Engine::Render {

namespace {

std::uint64_t Sum(std::uint64_t sum, const void* from, std::size_t bytes)
{
    const auto* at = static_cast<const char*>(from);
    for (std::size_t done = 0; done < bytes; done += sizeof sum) {
        std::uint64_t word = 0;
        std::memcpy(&word, at + done, std::min(sizeof word, bytes - done));
        sum = (sum ^ word) * 0x9fb21c651e98df25;
        sum ^= sum >> 32;
    }
    return sum;
}
template<class T> std::uint64_t Sum(std::uint64_t sum, const std::vector<T>& list)
{
    return Sum(sum, list.data(), list.size() * sizeof(T));
}

template<class T> void Put(std::string& to, const T* from, std::size_t count)
{
    to.append(reinterpret_cast<const char*>(from), count * sizeof(T));
}

std::string Read(const std::string& file)
{
    try {
        return file.empty() ? "" : Files::Read(file).value_or("");
    } catch (const IoError&) {    // then they are found anew
        return "";
    }
}

/// Takes numbers off the front of a text whose sum was right.
struct Numbers {
    std::string_view left;

    template<class T> void Take(T* to, std::size_t count)
    {
        std::memcpy(to, left.data(), count * sizeof(T));
        left.remove_prefix(count * sizeof(T));
    }
    std::uint32_t Count()
    {
        std::uint32_t count;
        Take(&count, 1);
        return count;
    }
};

}

KeptCoarser::KeptCoarser(const PieceMesh& mesh, bool apart) : corners(mesh.corners.size())
{
    if (Assets::made.empty()) return;
    std::vector<Corner> alike = mesh.corners;
    for (Corner& corner : alike) {
        const auto known = std::find(layers.begin(), layers.end(), corner.surface[0]);
        const auto rank = std::uint8_t(known - layers.begin());
        if (known == layers.end()) layers.push_back(corner.surface[0]);
        corner.surface[0] = rank;
    }
    constexpr std::string_view rules = RULES;    // what the sources say that find them
    const std::uint64_t sum = Sum(Sum(Sum(apart, rules.data(), rules.size()), alike), mesh.indices);
    char name[24];
    std::snprintf(name, sizeof name, "%016llx", static_cast<unsigned long long>(sum));
    file = Assets::made + "/coarser/" + name;
}

bool KeptCoarser::Take(PieceMesh& mesh) const
{
    const std::string text = Read(file);
    std::uint64_t sum;
    if (text.size() < sizeof sum) return false;
    Numbers numbers{text};
    numbers.Take(&sum, 1);
    if (sum != Sum(0, numbers.left.data(), numbers.left.size())) return false;    // it was being written in a crash

    mesh.corners.resize(corners + numbers.Count());
    numbers.Take(mesh.corners.data() + corners, mesh.corners.size() - corners);
    for (std::size_t i = corners; i < mesh.corners.size(); i++)
        mesh.corners[i].surface[0] = layers[mesh.corners[i].surface[0]];
    mesh.coarser.resize(numbers.Count());
    for (PieceMesh::Coarser& coarser : mesh.coarser) {
        numbers.Take(&coarser.from, 1);
        coarser.indices.resize(numbers.Count());
        numbers.Take(coarser.indices.data(), coarser.indices.size());
    }
    return true;
}

void KeptCoarser::Keep(const PieceMesh& mesh) const
{
    if (file.empty()) return;
    std::vector<Corner> added(mesh.corners.begin() + std::ptrdiff_t(corners), mesh.corners.end());
    for (Corner& corner : added)
        corner.surface[0] = std::uint8_t(std::find(layers.begin(), layers.end(), corner.surface[0]) - layers.begin());
    std::string text;
    const auto count = [&](std::size_t of) {
        const auto number = std::uint32_t(of);
        Put(text, &number, 1);
    };
    count(added.size()), Put(text, added.data(), added.size());
    count(mesh.coarser.size());
    for (const PieceMesh::Coarser& coarser : mesh.coarser) {
        Put(text, &coarser.from, 1);
        count(coarser.indices.size()), Put(text, coarser.indices.data(), coarser.indices.size());
    }

    // Several workers and games may write the same one. Where nothing can be written, each start finds them anew.
    static std::atomic<int> drafts;
    const std::string draft = file + "." + std::to_string(getpid()) + "-" + std::to_string(drafts++);
    const std::uint64_t sum = Sum(0, text.data(), text.size());
    std::error_code ignored;
    std::filesystem::create_directories(Assets::made + "/coarser", ignored);
    std::ofstream out(draft, std::ios::binary);
    out.write(reinterpret_cast<const char*>(&sum), sizeof sum) << text;
    out.close();
    if (out) std::filesystem::rename(draft, file, ignored);
    else std::filesystem::remove(draft, ignored);
}

}
