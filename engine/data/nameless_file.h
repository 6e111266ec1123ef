#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Engine {

/// Room on the disk for what would fill the memory. Nobody else sees this file, and it goes with the game, however that
/// ends. Where there can be none, nothing can be written, and the log says so once. Works on any thread.
class NamelessFile {
public:
    static inline std::string folder = "/tmp";    // phones give a game none but its own

    NamelessFile();
    ~NamelessFile();
    NamelessFile(const NamelessFile&) = delete;

    bool IsThere() const { return number >= 0; }
    bool Write(std::size_t at, std::string_view bytes) const;    // false: the disk is full, say
    bool Read(std::size_t at, std::string& bytes) const;         // as many as there are in it

    /// Its first bytes, to be read where they lie, even when the file itself is gone. None when that fails.
    std::shared_ptr<const char> Show(std::size_t bytes) const;

private:
    const int number;    // below 0: there is none
};

}
