#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// What takes long to find and is the same at each start. It lies with what this machine makes, under a name that tells
/// what it was found for; a phone's package brings it along. Works on any thread.
class KeptFile {
public:
    KeptFile(const std::string& folder, std::uint64_t of);

    bool IsThere() const;
    std::optional<std::string> Read() const;    // none: it isn't there, or was being written in a crash
    void Write(std::string_view text) const;    // where nothing can be written, each start finds it anew

private:
    std::string folder, file;    // empty: nothing is made here
};

/// Of a few bytes more.
std::uint64_t Sum(std::uint64_t sum, const void* from, std::size_t bytes);
template<class List> std::uint64_t Sum(std::uint64_t sum, const List& list)
{
    return Sum(sum, list.data(), list.size() * sizeof *list.data());
}

/// Appends numbers to a text.
template<class T> void Put(std::string& to, const T* from, std::size_t count)
{
    to.append(reinterpret_cast<const char*>(from), count * sizeof(T));
}

/// Takes them off the front of one that was read whole.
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
