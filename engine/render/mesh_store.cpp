#include "engine/render/mesh_store.h"

#include "engine/data/kept_file.h"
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

    std::vector<std::uint8_t> Pack() const
    {
        std::vector<std::uint8_t> bytes(corners.size() * stride);
        std::uint8_t* to = bytes.data();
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
        if (!mesh.indices.empty()) set->Add(mesh, nullptr, true);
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
    if (stored->coming.Empty())
        stored->coming = Background([space = stored->space, size = bytes] { return space->Read(size); });
    if (!patience.Endless() && (!stored->coming.Done() || patience.Over())) return false;
    const std::optional<std::string> all = stored->coming.Wait();
    stored->coming = {};
    if (!all) return false;    // once more in a later picture
    vertices = stored->corners.build(gpu.engine), indices = stored->order.build(gpu.engine);
    vertices->setBufferAt(gpu.engine, 0, gpu.Copy(all->data(), stored->cornerBytes));
    indices->setBuffer(gpu.engine, gpu.Copy(all->data() + stored->cornerBytes, all->size() - stored->cornerBytes));
    gpu.meshBytes += bytes;
    return true;
}

std::shared_ptr<MeshSet> MeshStore::Find(const std::string& key, const std::string& path, const Asset<ModelFile>& file,
                                         const Cutting& how, const Asset<Rooms>& rooms)
{
    if (!key.empty())
        if (auto set = known[key].lock()) return set;
    auto set = std::make_shared<MeshSet>(gpu);
    set->cutting = Background([path, file, how, rooms] {    // the cutting reads the rooms, too
        const Asset<ModelFile> whole = file->outline ? Shelf<ModelFile>::Read(path) : file;
        auto cut = std::make_shared<MeshSet::Cut>();
        cut->pieces = Render::Cut(*whole, how);
        const std::vector<Hinge> hinges = Hinges(*whole);
        for (PieceMesh& mesh : cut->pieces)
            for (std::size_t i = 0; i < mesh.joints.size(); i++)
                Round(hinges, whole->skins[0].joints.size(), mesh.corners[i].position, mesh.joints[i].joints,
                      mesh.joints[i].weights);
        for (PieceMesh& mesh : cut->pieces)
            cut->faces.push_back(mesh.shapes.empty() ? nullptr : std::make_unique<Face>(mesh));
        return cut;
    });
    set->depot = depot;
    if (!key.empty()) known[key] = set;
    return set;
}

bool MeshSet::IsReady(const Patience& patience)
{
    if (!cutting.Empty()) {
        if (!patience.Endless() && !cutting.Done()) return false;
        cut = cutting.Wait();
        cutting = {};
        meshes.reserve(cut->pieces.size());
        step = StepFor(cut->pieces);
    }
    while (cut && meshes.size() < cut->pieces.size()) {
        if (patience.Over()) return false;
        const std::size_t next = meshes.size();
        Add(cut->pieces[next], std::move(cut->faces[next]));
    }
    cut = nullptr;
    return true;
}

void MeshSet::Add(PieceMesh& mesh, std::unique_ptr<Face> face, bool rewritten)
{
    using Kind = F::VertexBuffer::AttributeType;
    const Layout layout(mesh, rewritten || face, step);
    GpuMesh& made = meshes.emplace_back();
    made.face = std::move(face);
    made.piece = mesh.piece;
    made.bounds = mesh.bounds;
    made.grid = layout.Grid();

    const bool skinned = !mesh.joints.empty();
    for (const Bones& bones : mesh.joints)
        for (const std::uint8_t joint : bones.joints) made.joints = std::max(made.joints, std::uint8_t(joint + 1));
    F::VertexBuffer::Builder builder;
    builder.vertexCount(std::uint32_t(mesh.corners.size())).bufferCount(skinned ? 2 : 1);
    layout.Describe(builder);
    if (skinned)
        builder.attribute(F::BONE_INDICES, 1, Kind::UBYTE4, offsetof(Bones, joints), sizeof(Bones))
            .attribute(F::BONE_WEIGHTS, 1, Kind::UBYTE4, offsetof(Bones, weights), sizeof(Bones))
            .normalized(F::BONE_WEIGHTS);
    made.vertices = builder.build(gpu.engine);
    const std::vector<std::uint8_t> corners = layout.Pack();
    made.vertices->setBufferAt(gpu.engine, 0, gpu.Copy(corners.data(), corners.size()));
    if (skinned) made.vertices->setBufferAt(gpu.engine, 1, gpu.Copy(mesh.joints.data(), mesh.joints.size()));
    std::vector<std::uint32_t> all = std::move(mesh.indices);
    made.ranges.push_back({0, 0, std::uint32_t(all.size() / 3)});
    for (const PieceMesh::Coarser& coarser : mesh.coarser) {
        made.ranges.push_back({coarser.from, std::uint32_t(all.size() / 3), std::uint32_t(coarser.indices.size() / 3)});
        all.insert(all.end(), coarser.indices.begin(), coarser.indices.end());
    }
    made.indices = gpu.Indices(all);
    made.bytes =
        corners.size() + mesh.joints.size() * sizeof(Bones) + all.size() * (mesh.corners.size() < 0xffff ? 2 : 4);
    gpu.meshBytes += made.bytes;
    if (!skinned && !made.face && !rewritten && made.piece.to > 0) Store(made, builder, corners, all);
}

/// A copy for when nobody is near.
void MeshSet::Store(GpuMesh& made, const F::VertexBuffer::Builder& builder, const std::vector<std::uint8_t>& corners,
                    const std::vector<std::uint32_t>& order)
{
    std::string text(corners.begin(), corners.end());
    const bool small = std::ranges::all_of(order, [](std::uint32_t i) { return i < 0xffff; });
    if (small) {
        const std::vector<std::uint16_t> halves(order.begin(), order.end());
        Put(text, halves.data(), halves.size());
    } else Put(text, order.data(), order.size());
    const std::shared_ptr<Depot::Space> space = depot ? depot->Find(text.size()) : nullptr;
    if (!space) return;
    gpu.meshBytes += text.size() - made.bytes;
    made.bytes = text.size();
    F::IndexBuffer::Builder indices;
    indices.indexCount(std::uint32_t(order.size()))
        .bufferType(small ? F::IndexBuffer::IndexType::USHORT : F::IndexBuffer::IndexType::UINT);
    made.stored.reset(new GpuMesh::Stored{space,
                                          Background([space, text = std::move(text)] { return space->Write(text); }),
                                          {},
                                          builder,
                                          indices,
                                          corners.size()});
    stores = true;
}

}
