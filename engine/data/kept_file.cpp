#include "engine/data/kept_file.h"

#include "engine/data/asset.h"

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <mutex>
#include <set>
#include <unistd.h>

namespace Engine {

namespace {

/// Those of games that were killed while they wrote: "0123456789abcdef.4711-0" belonged to process 4711.
void ClearDrafts(const std::string& folder)
{
    static std::mutex turn;
    static std::set<std::string> cleared;    // once in each run
    const std::lock_guard lock(turn);
    if (!cleared.insert(folder).second) return;
    std::vector<std::filesystem::path> left;
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored)) {
        const std::string writer = file.path().extension();
        if (writer.size() > 1 && kill(std::atoi(writer.c_str() + 1), 0) != 0 && errno == ESRCH) left.push_back(file);
    }
    for (const auto& file : left) std::filesystem::remove(file, ignored);
}

}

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

KeptFile::KeptFile(const std::string& name, std::uint64_t of)
{
    if (Assets::made.empty()) return;
    char number[24];
    std::snprintf(number, sizeof number, "%016llx", static_cast<unsigned long long>(of));
    folder = Assets::made + "/" + name;
    file = folder + "/" + number;
}

bool KeptFile::IsThere() const { return !file.empty() && std::filesystem::exists(file); }

std::optional<std::string> KeptFile::Read() const
{
    try {
        std::string text = file.empty() ? "" : Files::Read(file).value_or("");
        std::uint64_t sum;
        if (text.size() < sizeof sum) return {};
        std::memcpy(&sum, text.data(), sizeof sum);
        text.erase(0, sizeof sum);
        if (sum == Sum(0, text)) return text;
    } catch (const IoError&) {}
    return {};
}

void KeptFile::Write(std::string_view text) const
{
    if (file.empty()) return;
    static std::atomic<int> drafts;    // several workers and games may write the same one
    const std::string draft = file + "." + std::to_string(getpid()) + "-" + std::to_string(drafts++);
    const std::uint64_t sum = Sum(0, text);
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    ClearDrafts(folder);
    std::ofstream out(draft, std::ios::binary);
    out.write(reinterpret_cast<const char*>(&sum), sizeof sum) << text;
    out.close();
    if (out) std::filesystem::rename(draft, file, ignored);
    else std::filesystem::remove(draft, ignored);
}

}
