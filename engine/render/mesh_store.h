#pragma once

#include "engine/core/job.h"
#include "engine/render/depot.h"
#include "engine/render/face.h"
#include "engine/render/gpu.h"
#include "engine/render/mesh.h"
#include "engine/render/patience.h"

#include <unordered_map>

namespace Engine::Render {

/// The corners of one draw on the GPU.
struct GpuMesh {
    Piece piece;
    Box bounds;
    struct Range {    // of its triangles, for who is so many metres away or more
        float from;
        std::uint32_t first, triangles;
    };
    std::vector<Range> ranges;    // the finest first
    Affine grid;                  // from the whole numbers that some corners' places are
    std::uint8_t joints = 0;
    std::unique_ptr<Face> face;    // when it has blend shapes

    F::VertexBuffer* vertices = nullptr;    // while it is on the GPU
    F::IndexBuffer* indices = nullptr;

    /// What goes there: corners, their joints, triangles.
    F::VertexBuffer::Builder corners;
    F::IndexBuffer::Builder order;
    std::size_t cornerBytes = 0, jointBytes = 0, bytes = 0;    // the last of all
    std::shared_ptr<const std::string> content;                // until it is there, or nobody near needs it

    /// What only shows nearby can be sent away, and fetched again by a worker.
    std::shared_ptr<Depot::Space> space;    // none: it always stays
    Job<std::shared_ptr<const std::string>> coming;
    void Go(Gpu& gpu);
    bool Comes(Gpu& gpu, const Patience& patience);    // false while it is on its way
};

/// All draws of a model. A worker cuts and packs them; then they go to the GPU.
struct MeshSet {
    explicit MeshSet(Gpu& gpu) : gpu(gpu) {}
    ~MeshSet();
    MeshSet(const MeshSet&) = delete;

    bool IsReady(const Patience& patience);
    void Rewrite(const Mesh& from);    // of one that code has made, with as many corners as before

    Gpu& gpu;
    std::vector<GpuMesh> meshes;
    bool stores = false;    // some of them

private:
    friend class MeshStore;
    using Meshes = std::shared_ptr<std::vector<GpuMesh>>;
    Job<Meshes> cutting;
};

/// Brings models to the GPU. Those that look alike share their corners.
class MeshStore {
public:
    explicit MeshStore(Gpu& gpu) : gpu(gpu) {}

    /// The key names everything that the cutting depends on; without one the set is nobody else's.
    std::shared_ptr<MeshSet> Find(const std::string& key, const std::string& path, const Asset<ModelFile>& file,
                                  const Cutting& how, const Asset<Rooms>& rooms);

    /// Each part is a draw, its corners in their order, so that they can be rewritten.
    std::shared_ptr<MeshSet> Make(const Mesh& from, Piece::Look look);

private:
    Gpu& gpu;
    const std::shared_ptr<Depot> depot = std::make_shared<Depot>();
    std::unordered_map<std::string, std::weak_ptr<MeshSet>> known;
};

}
