#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Engine::Render {

/// A camera's picture on its way back from the GPU. Whoever lets go of it has changed his mind.
struct Snapshot {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;    // RGB, top row first; empty until they have come

    bool Here() const { return !pixels.empty(); }
};
using SnapshotRef = std::shared_ptr<const Snapshot>;

}
