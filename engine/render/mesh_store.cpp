#include "engine/render/mesh_store.h"

#include "engine/data/kept_file.h"
#include "engine/data/named.h"
#include "engine/render/hinges.h"

#include <cmath>
#include <cstring>

namespace Engine::Render {

namespace {

constexpr float LongestOnGrid = 64, Tiny = 0.01f;    // metres
constexpr float GridPlaces = 65000;                  // along an axis

std::vector<Corner> CornersOf(const Mesh& mesh)
{
    std::vector<Corner> corners(mesh.positions.size());
    const auto byte = [](float part) { return std::int8_t(std::lround(part * 127)); };
    for (std::size_t i = 0; i < corners.size(); i++) {
        const Vec3 n = mesh.normals.empty() ? Up : mesh.normals[i];
        Corner& c = corners[i];
        c.position = mesh.positions[i];
        c.normal = {byte(n.x), byte(n.y), byte(n.z), 0};
        if (!mesh.uv.empty()) c.uv = mesh.uv[i];
        c.colour = mesh.colours.empty() ? std::array<std::uint8_t, 4>{255, 255, 255, 255} : mesh.colours[i];
        c.colour[3] = 255;    // it is no wire
        c.surface = {0, 255, 0, 0};
    }
    return corners;
}

float Longest(const Box& box) { return std::max({box.half.x, box.half.y, box.half.z}) * 2; }

/// The finest grid on which all pieces of a set find their corners with two bytes for each axis. Neighbours must share it,
/// or their edges would part; so streets and what else is too long for it keep what they have.
float StepFor(const std::vector<PieceMesh>& pieces)
{
    float longest = 0;
    for (const PieceMesh& mesh : pieces)
        if (const float length = Longest(mesh.bounds); length <= LongestOnGrid) longest = std::max(longest, length);
    return std::exp2(std::ceil(std::log2(std::max(longest, Tiny) / GridPlaces)));
}

/// How corners lie on the GPU: as they are when they will be written anew, else without what nobody reads.
class Layout {
public:
    Layout(const PieceMesh& mesh, bool rewritten, float step)
        : corners(mesh.corners),
          whole(rewritten),
          step(!whole && mesh.joints.empty() && Longest(mesh.bounds) <= LongestOnGrid ? step : 0)
    {
        if (this->step > 0) {
            const Vec3 c = mesh.bounds.centre / step;
            origin = Vec3{std::round(c.x), std::round(c.y), std::round(c.z)} * step;
            saved = sizeof(Vec3) - sizeof(Steps);
        }
        const auto fits = [](const Corner& c) { return c.uv == Vec2{Hold01(c.uv.x), Hold01(c.uv.y)}; };
        shares = !whole && std::ranges::all_of(corners, fits);
        lit = mesh.piece.mapped;
        stride = whole ? sizeof(Corner)
                       : UvAt - saved + (shares ? sizeof(Shares) : sizeof(Vec2)) + (lit ? sizeof(Corner::light) : 0);
    }

    void Describe(F::VertexBuffer::Builder& to) const
    {
        using Kind = F::VertexBuffer::AttributeType;
        const auto at = [&](std::size_t inCorner, std::size_t packed) {
            return std::uint32_t(whole ? inCorner : packed - saved);
        };
        const auto width = std::uint8_t(stride);
        to.attribute(F::POSITION, 0, step > 0 ? Kind::SHORT3 : Kind::FLOAT3, 0, width)
            .attribute(F::COLOR, 0, Kind::UBYTE4, at(offsetof(Corner, colour), ColourAt), width)
            .normalized(F::COLOR)
            .attribute(F::CUSTOM0, 0, Kind::UBYTE4, at(offsetof(Corner, surface), SurfaceAt), width)
            .normalized(F::CUSTOM0)
            .attribute(F::CUSTOM1, 0, Kind::BYTE4, at(offsetof(Corner, normal), NormalAt), width)
            .normalized(F::CUSTOM1)
            .attribute(F::UV0, 0, shares ? Kind::USHORT2 : Kind::FLOAT2, at(offsetof(Corner, uv), UvAt), width)
            .normalized(F::UV0, shares)
            // surfaces without a lightmap never read that place, so it may be anywhere
            .attribute(F::UV1, 0, Kind::USHORT2,
                       at(offsetof(Corner, light), lit ? stride - sizeof(Corner::light) + saved : ColourAt), width)
            .normalized(F::UV1);
    }

    std::string Pack() const
    {
        std::string bytes(corners.size() * stride, 0);
        char* to = bytes.data();
        if (whole) return std::memcpy(to, corners.data(), bytes.size()), bytes;
        for (const Corner& c : corners) {
            const auto put = [&](std::size_t at, const auto& what) {
                std::memcpy(to + at - saved, &what, sizeof what);
            };
            if (step > 0) std::memcpy(to, OnGrid(c.position).data(), sizeof(Steps));
            else std::memcpy(to, &c.position, sizeof c.position);
            put(NormalAt, c.normal), put(ColourAt, c.colour), put(SurfaceAt, c.surface);
            const auto share = [](float part) { return std::uint16_t(std::lround(part * 65535)); };
            if (shares) put(UvAt, Shares{share(c.uv.x), share(c.uv.y)});
            else put(UvAt, c.uv);
            if (lit) put(stride + saved - sizeof c.light, c.light);
            to += stride;
        }
        return bytes;
    }

    Affine Grid() const { return step > 0 ? Axes({origin, {}}, One * step) : Affine{}; }

private:
    using Shares = std::array<std::uint16_t, 2>;    // of the picture
    using Steps = std::array<std::int16_t, 4>;      // on the grid; the last one only fills up
    Steps OnGrid(Vec3 at) const
    {
        const Vec3 steps = (at - origin) / step;
        const auto whole = [](float part) { return std::int16_t(std::lround(part)); };
        return {whole(steps.x), whole(steps.y), whole(steps.z), 0};
    }
    static constexpr std::size_t NormalAt = 12, ColourAt = 16, SurfaceAt = 20, UvAt = 24;

    const std::vector<Corner>& corners;
    const bool whole;
    const float step;    // of the grid; 0: places are as they are
    Vec3 origin;
    std::size_t saved = 0;    // bytes by it
    bool shares, lit;
    std::size_t stride;
};

/// Ready for the GPU. Corners with a face, and those that code writes, will be written anew.
GpuMesh Packed(PieceMesh& mesh, bool rewritten, float step)
{
    using Kind = F::VertexBuffer::AttributeType;
    GpuMesh made;
    if (!mesh.shapes.empty()) made.face = std::make_unique<Face>(mesh);
    const Layout layout(mesh, rewritten || made.face, step);
    made.piece = mesh.piece, made.bounds = mesh.bounds, made.grid = layout.Grid();

    const bool skinned = !mesh.joints.empty();
    for (const Bones& bones : mesh.joints)
        for (const std::uint8_t joint : bones.joints) made.joints = std::max(made.joints, std::uint8_t(joint + 1));
    made.corners.vertexCount(std::uint32_t(mesh.corners.size())).bufferCount(skinned ? 2 : 1);
    layout.Describe(made.corners);
    if (skinned)
        made.corners.attribute(F::BONE_INDICES, 1, Kind::UBYTE4, offsetof(Bones, joints), sizeof(Bones))
            .attribute(F::BONE_WEIGHTS, 1, Kind::UBYTE4, offsetof(Bones, weights), sizeof(Bones))
            .normalized(F::BONE_WEIGHTS);
    std::string content = layout.Pack();
    made.cornerBytes = content.size(), made.jointBytes = mesh.joints.size() * sizeof(Bones);
    Put(content, mesh.joints.data(), mesh.joints.size());

    std::vector<std::uint32_t>& all = mesh.indices;
    made.ranges.push_back({0, 0, std::uint32_t(all.size() / 3)});
    for (const PieceMesh::Coarser& coarser : mesh.coarser) {
        made.ranges.push_back({coarser.from, std::uint32_t(all.size() / 3), std::uint32_t(coarser.indices.size() / 3)});
        all.insert(all.end(), coarser.indices.begin(), coarser.indices.end());
    }
    const bool small = mesh.corners.size() < 0xffff;
    made.order.indexCount(std::uint32_t(all.size()))
        .bufferType(small ? F::IndexBuffer::IndexType::USHORT : F::IndexBuffer::IndexType::UINT);
    if (small) {
        const std::vector<std::uint16_t> halves(all.begin(), all.end());
        Put(content, halves.data(), halves.size());
    } else Put(content, all.data(), all.size());
    content.shrink_to_fit();
    made.bytes = content.size();
    made.content = std::make_shared<const std::string>(std::move(content));
    return made;
}

/// Of a model, in a worker. What only shows nearby gets a copy in the depot, for when nobody is there.
std::vector<GpuMesh> Packed(const ModelFile& file, const Cutting& how, Depot& depot)
{
    std::vector<PieceMesh> pieces = Cut(file, how);
    const std::vector<Hinge> hinges = Hinges(file);
    const float step = StepFor(pieces);
    std::vector<GpuMesh> meshes;
    meshes.reserve(pieces.size());
    for (PieceMesh& piece : pieces) {
        for (std::size_t i = 0; i < piece.joints.size(); i++)
            Round(hinges, file.skins[0].joints.size(), piece.corners[i].position, piece.joints[i].joints,
                  piece.joints[i].weights);
        GpuMesh& made = meshes.emplace_back(Packed(piece, false, step));
        piece = {};
        if (made.jointBytes || made.face || made.piece.to <= 0) continue;
        made.space = depot.Find(made.bytes);
        if (made.space && !made.space->Write(*made.content)) made.space = nullptr;
        if (made.space) made.content = depot.Ahead(made.content);
    }
    return meshes;
}

}

std::shared_ptr<MeshSet> MeshStore::Make(const Mesh& from, Piece::Look look)
{
    auto set = std::make_shared<MeshSet>(gpu);
    set->meshes.reserve(from.parts.size());
    for (std::size_t part = 0; part < from.parts.size(); part++) {
        PieceMesh mesh;
        mesh.piece.look = look, mesh.piece.slot = int(part);
        mesh.corners = CornersOf(from), mesh.bounds = from.Bounds();
        mesh.indices = from.parts[part];
        if (mesh.indices.empty()) continue;
        set->meshes.push_back(Packed(mesh, true, 0));
        set->meshes.back().Comes(gpu, Patience());
    }
    return set;
}

void MeshSet::Rewrite(const Mesh& from)
{
    const std::vector<Corner> corners = CornersOf(from);
    for (GpuMesh& mesh : meshes) {
        mesh.vertices->setBufferAt(gpu.engine, 0, gpu.Copy(corners.data(), corners.size()));
        mesh.bounds = from.Bounds();
    }
}

MeshSet::~MeshSet()
{
    for (GpuMesh& mesh : meshes) mesh.Go(gpu);
}

void GpuMesh::Go(Gpu& gpu)
{
    if (!vertices) return;
    gpu.Release(std::exchange(vertices, nullptr)), gpu.Release(std::exchange(indices, nullptr));
    gpu.meshBytes -= bytes;
}

bool GpuMesh::Comes(Gpu& gpu, const Patience& patience)
{
    if (vertices) return true;
    if (!content) {
        if (coming.Empty()) coming = Background([space = space, size = bytes] { return space->Read(size); });
        if (!patience.Endless() && (!coming.Done() || patience.Over())) return false;
        content = std::exchange(coming, {}).Wait();
        if (!content) return false;    // once more in a later picture
    }
    vertices = corners.build(gpu.engine), indices = order.build(gpu.engine);
    vertices->setBufferAt(gpu.engine, 0, Gpu::Part(content, 0, cornerBytes));
    if (jointBytes) vertices->setBufferAt(gpu.engine, 1, Gpu::Part(content, cornerBytes, jointBytes));
    const std::size_t before = cornerBytes + jointBytes;
    indices->setBuffer(gpu.engine, Gpu::Part(content, before, bytes - before));
    content = nullptr;
    gpu.meshBytes += bytes;
    return true;
}

std::shared_ptr<MeshSet> MeshStore::Find(const std::string& key, const std::string& path, const Asset<ModelFile>& file,
                                         const Cutting& how, const Asset<Rooms>& rooms)
{
    if (!key.empty())
        if (auto set = known[key].lock()) return set;
    auto set = std::make_shared<MeshSet>(gpu);
    set->cutting = Background([path, file, how, rooms, depot = depot] {    // the cutting reads the rooms, too
        return Named(path, [&] {
            const Asset<ModelFile> whole = file->outline ? Shelf<ModelFile>::Read(path) : file;
            return std::make_shared<std::vector<GpuMesh>>(Packed(*whole, how, *depot));
        });
    });
    if (!key.empty()) known[key] = set;
    return set;
}

bool MeshSet::IsReady(const Patience& patience)
{
    if (cutting.Empty()) return true;
    if (!patience.Endless() && !cutting.Done()) return false;
    try {
        meshes = std::move(*std::exchange(cutting, {}).Wait());
    } catch (const BadData& e) {
        Log::Error(e.what());    // it stays invisible
    }
    stores = std::ranges::any_of(meshes, [](const GpuMesh& mesh) { return bool(mesh.space); });
    return true;
}

}
