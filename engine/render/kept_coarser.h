#pragma once

#include "engine/data/kept_file.h"
#include "engine/render/pieces.h"

namespace Engine::Render {

/// The coarser shapes of a mesh, as an earlier start has found them: that is most of a start's work. They lie with what
/// this machine makes, and are found anew when the model or the rules change.
class KeptCoarser {
public:
    KeptCoarser(const PieceMesh& mesh, bool apart);    // which has none yet

    bool Take(PieceMesh& mesh) const;    // false: there are none
    void Keep(const PieceMesh& mesh) const;

private:
    static std::vector<std::uint8_t> LayersOf(const PieceMesh& mesh);
    std::uint8_t Rank(std::uint8_t layer) const;
    std::uint64_t NameOf(const PieceMesh& mesh, bool apart) const;

    const std::vector<std::uint8_t>
        layers;    // of pictures, in their order in the mesh: they differ from start to start
    const std::size_t corners;
    const KeptFile file;
};

}
