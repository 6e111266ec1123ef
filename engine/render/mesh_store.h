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
    F::VertexBuffer* vertices = nullptr;
    F::IndexBuffer* indices = nullptr;
    std::size_t bytes = 0;
    std::uint8_t joints = 0;
    std::unique_ptr<Face> face;    // when it has blend shapes

    /// What only shows nearby can be sent away, and fetched again by a worker.
    struct Stored {
        std::shared_ptr<Depot::Space> space;
        Job<bool> written;
        Job<std::optional<std::string>> coming;
        F::VertexBuffer::Builder corners;
        F::IndexBuffer::Builder order;
        std::size_t cornerBytes;
    };
    std::unique_ptr<Stored> stored;    // none: it always stays
    bool MayGo() const { return stored && stored->written.Done() && stored->written.Wait(); }
    void Go(Gpu& gpu);
    bool Comes(Gpu& gpu, const Patience& patience);    // false while it is on its way
};

/// All draws of a model. A worker cuts them; then they go to the GPU.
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
    std::shared_ptr<Depot> depot;
    struct Cut {
        std::vector<PieceMesh> pieces;
        std::vector<std::unique_ptr<Face>> faces;    // of those with blend shapes
    };
    void Add(PieceMesh& mesh, std::unique_ptr<Face> face, bool rewritten = false);    // by code, later on
    void Store(GpuMesh& made, const F::VertexBuffer::Builder& builder, const std::vector<std::uint8_t>& corners,
               const std::vector<std::uint32_t>& order);

    float step = 0;    // metres between two places that corners may have; 0: any

    Job<std::shared_ptr<Cut>> cutting;
    std::shared_ptr<Cut> cut;    // until all of it is on the GPU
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
