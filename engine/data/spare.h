#pragma once

#include <cstddef>
#include <memory>
#include <string>

namespace Engine {

/// Bytes that are seldom read. They lie in a nameless file, and in memory only what was read of late: the system
/// takes the rest when it needs room.
class Spare {
public:
    Spare() = default;
    explicit Spare(std::string bytes);    // where there is no room on the disk they stay in memory

    const char* Begin() const { return first.get(); }

private:
    std::shared_ptr<const char> first;
};

}
