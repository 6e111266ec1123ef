#include "engine/render/pieces.h"

#include "engine/render/coarse.h"
#include "engine/render/kept_coarser.h"
#include "engine/render/texture.h"
#include "engine/render/thin.h"

#include <algorithm>
#include <cmath>

namespace Engine::Render {

namespace {

constexpr std::string_view Twin = " middle";           // how a node's plain twin is called
constexpr std::string_view Alone = " alone";           // what has no twin isn't waited for, whatever has its name
constexpr float BlockSize = 15, BlockHeight = 3.5f;    // metres
constexpr std::size_t Heavy = 2000;                    // triangles of a landscape's part that is shown in blocks
constexpr float HeavyBlock = 250;                      // metres
constexpr std::size_t Crowded = 5500;    // triangles of a node that is gone from afar: its far end is coarser
constexpr float CrowdedBlock = 30;       // metres
constexpr float CrowdedRoom = 12;

constexpr float Tolerances[] = {0.002f, 0.005f, 0.012f, 0.03f, 0.08f, 0.2f};    // metres that coarser shapes are off
constexpr float Seen = 1 / 420.f;      // of the distance: little more than a pixel of a phone's picture
constexpr float LeastApart = 0.03f;    // metres: streets are seen from farther off than rooms
constexpr float Worthwhile = 0.8f;     // share of the triangles, at most
constexpr std::size_t Few = 40 * 3;    // corners of triangles that are no burden

std::uint8_t Byte(float v) { return std::uint8_t(std::lround(Hold01(v) * 255)); }
std::uint16_t Share(float v) { return std::uint16_t(std::lround(Hold01(v) * 65535)); }
std::uint8_t Root(float v) { return Byte(std::sqrt(std::max(v, 0.f))); }

/// Bytes that add up to 255: a missing rest would pull the corner towards the feet.
std::array<std::uint8_t, 4> WholeWeights(const std::array<float, 4>& w)
{
    const float sum = w[0] + w[1] + w[2] + w[3];
    std::array<std::uint8_t, 4> out{};
    if (sum <= 0) return {255, 0, 0, 0};
    int rest = 255;
    for (std::size_t k = 0; k < 4; k++) rest -= out[k] = Byte(w[k] / sum);
    const auto strongest = std::max_element(out.begin(), out.end());
    *strongest = std::uint8_t(*strongest + rest);
    return out;
}

Vec3 TurnNormal(const Affine& place, Vec3 n)    // scaled axes turn normals the other way
{
    const auto along = [](Vec3 axis) { return axis / std::max(Dot(axis, axis), 1e-12f); };
    return Normal(along(place.x) * n.x + along(place.y) * n.y + along(place.z) * n.z);
}

bool Mirrors(const Affine& place) { return Dot(Cross(place.x, place.y), place.z) < 0; }

bool IsBelow(const ModelFile& file, int node, int top)
{
    while (node != top && node >= 0) node = file.nodes[std::size_t(node)].parent;
    return node == top;
}

/// A picture of a few texels that says roughness and metal: read once for each corner instead of being a texture.
class Finish {
public:
    Finish(const ModelFile& file, const ModelFile::Material& material)
        : rough(material.roughness), metal(material.metal)
    {
        if (material.surfaceImage < 0) return;
        const std::string& bytes = file.images[std::size_t(material.surfaceImage)].bytes;
        if (!bytes.empty()) picture = std::make_shared<Texture>(Texture::Decode(bytes));
    }
    std::pair<std::uint8_t, std::uint8_t> At(Vec2 uv) const
    {
        if (!picture) return {Byte(rough), Byte(metal)};
        const auto cell = [](float t, int count) { return std::clamp(int(t * float(count)), 0, count - 1); };
        const std::uint8_t* texel = picture->At(cell(uv.x, picture->Width()), cell(uv.y, picture->Height()));
        return {Byte(rough * texel[1] / 255), Byte(metal * texel[2] / 255)};
    }

private:
    float rough, metal;
    TextureRef picture;
};

class Cutter {
public:
    Cutter(const ModelFile& file, const Cutting& how)
        : file(file), how(how), names(ShapeNames(file)), building(how.rooms ? how.rooms->Size() : Box{})
    {}

    std::vector<PieceMesh> Run()
    {
        const int top = how.part.empty() ? -1 : file.Find(how.part);
        const Affine back = top < 0 ? Affine{} : Inverse(file.ToModel(top));
        Weigh();
        for (std::size_t i = 0; i < file.nodes.size(); i++)
            if (file.nodes[i].mesh >= 0 && Belongs(int(i), top) && !IsHidden(int(i)))
                AddNode(int(i), back * Stand(int(i)));
        std::erase_if(meshes, [](const PieceMesh& m) { return m.indices.empty(); });
        for (PieceMesh& mesh : meshes) Measure(mesh), AddCoarser(mesh);
        return std::move(meshes);
    }

private:
    /// To the part that is wanted; "Body_LOD1" is a coarser "Body".
    bool Belongs(int node, int top) const
    {
        if (how.part.empty() || top >= 0) return IsBelow(file, node, top);
        const std::string_view name = file.nodes[std::size_t(node)].name;
        return name.substr(0, name.find("_LOD")) == how.part;
    }

    const NodeChange* ChangeOf(int node) const
    {
        const std::string& name = file.nodes[std::size_t(node)].name;
        const auto found = std::ranges::find(how.changes, name, &NodeChange::node);
        return found == how.changes.end() ? nullptr : &*found;
    }

    bool IsHidden(int node) const
    {
        for (; node >= 0; node = file.nodes[std::size_t(node)].parent)
            if (const NodeChange* change = ChangeOf(node); change && change->hidden) return true;
        return false;
    }

    /// In the model, with all turns that code gave it and those above it.
    Affine Stand(int number) const
    {
        const ModelFile::Node& node = file.nodes[std::size_t(number)];
        const NodeChange* change = how.changes.empty() ? nullptr : ChangeOf(number);
        const Quat turned = change ? change->turned : Quat{};
        const Affine own = Axes({node.place.position, node.place.rotation * turned}, node.scale);
        return node.parent < 0 ? own : Stand(node.parent) * own;
    }

    /// Many equal things share one mesh of the file; "joined" ones are drawn with the node that they hang below.
    int Owner(int node) const
    {
        while (file.nodes[std::size_t(node)].parent >= 0 && file.nodes[std::size_t(node)].numbers.contains("joined"))
            node = file.nodes[std::size_t(node)].parent;
        return node;
    }

    /// Each node with all that is joined to it.
    void Weigh()
    {
        loads.resize(file.nodes.size());
        for (std::size_t i = 0; i < file.nodes.size(); i++)
            if (file.nodes[i].mesh >= 0)
                for (const ModelFile::Part& part : file.meshes[std::size_t(file.nodes[i].mesh)].parts)
                    loads[std::size_t(Owner(int(i)))] += part.indices.size() / 3;
    }

    void AddNode(int number, const Affine& place)
    {
        const int owner = Owner(number);
        const ModelFile::Node& node = file.nodes[std::size_t(owner)];
        const auto fact = [&](const char* name) {
            const auto found = node.numbers.find(name);
            return found == node.numbers.end() ? 0 : float(found->second);
        };
        Piece piece;
        if (how.apart) piece.node = owner;
        piece.from = fact("show_from"), piece.to = fact("hide_beyond");
        piece.vanishes = fact("vanishes") > 0;
        if (piece.from > 0 || piece.to > 0) {
            piece.ruler = node.name;
            if (piece.from > 0 && piece.ruler.ends_with(Twin)) piece.ruler.resize(piece.ruler.size() - Twin.size());
            if (piece.vanishes) piece.ruler += Alone;
        }
        if (const auto mark = node.name.find("_LOD"); mark != node.name.npos && mark + 4 < node.name.size())
            piece.level = node.name[mark + 4] - '0';
        crowded = piece.to > 0 && loads[std::size_t(owner)] > Crowded;
        const ModelFile::Mesh& mesh = file.meshes[std::size_t(file.nodes[std::size_t(number)].mesh)];
        const NodeChange* change = ChangeOf(number);
        const Mesh* bent = change ? change->bent.get() : nullptr;
        std::size_t first = 0;    // of its corners
        for (const ModelFile::Part& part : mesh.parts) {
            if (bent) AddPart(mesh, Bend(part, *bent, first), place, piece);
            else AddPart(mesh, part, place, piece);
            first += part.positions.size();
        }
    }

    static ModelFile::Part Bend(ModelFile::Part part, const Mesh& bent, std::size_t first)
    {
        const auto take = [&](std::vector<Vec3>& to, const std::vector<Vec3>& from) {
            if (from.size() >= first + to.size())
                std::copy_n(from.begin() + std::ptrdiff_t(first), to.size(), to.begin());
        };
        take(part.positions, bent.positions), take(part.normals, bent.normals);
        return part;
    }

    void AddPart(const ModelFile::Mesh& mesh, const ModelFile::Part& part, const Affine& place, Piece piece)
    {
        static const ModelFile::Material plain;
        const ModelFile::Material& material = part.material < 0 ? plain : file.materials[std::size_t(part.material)];
        const Layer layer = material.colourImage < 0 ? Layer{} : how.layers[std::size_t(material.colourImage)];
        piece.look = material.blending == ModelFile::Blending::Blended  ? Piece::Look::Clear
                     : material.blending == ModelFile::Blending::Masked ? Piece::Look::Masked
                     : material.twoSided                                ? Piece::Look::TwoSided
                                                                        : Piece::Look::Solid;
        piece.mapped = !part.lightUv.empty() && piece.look != Piece::Look::Clear;
        piece.texture = layer.texture;
        const bool own = part.material >= 0 && std::size_t(part.material) < how.ownValues.size() &&
                         how.ownValues[std::size_t(part.material)];
        if (own) piece.slot = part.material;

        std::vector<Corner> corners = Corners(part, material, place, layer.layer, own);
        if (part.joints.empty()) MarkThin(part.indices, corners);
        Sort(part, corners, Mirrors(place), piece);
        std::vector<std::uint32_t> numbers(corners.size());    // of the part's corners in a mesh, from 1 on
        for (auto& [number, triangles] : sorted) {
            PieceMesh& to = meshes[number];
            for (const std::uint32_t corner : triangles) {
                if (!numbers[corner]) {
                    to.corners.push_back(corners[corner]), numbers[corner] = std::uint32_t(to.corners.size());
                    if (!part.joints.empty())
                        to.joints.push_back({part.joints[corner], WholeWeights(part.weights[corner])});
                }
                to.indices.push_back(numbers[corner] - 1);
            }
            AddShapes(mesh, part, place, to, numbers);
            for (const std::uint32_t corner : triangles) numbers[corner] = 0;
        }
    }

    /// Finds out to which meshes the triangles of a part go.
    void Sort(const ModelFile::Part& part, const std::vector<Corner>& corners, bool turned, Piece piece)
    {
        sorted.clear();
        const bool heavy = how.apart && part.indices.size() > Heavy * 3;
        const float block = crowded ? (how.rooms ? CrowdedRoom : CrowdedBlock) : heavy ? HeavyBlock : 0;
        const auto add = [&](const Piece& to, const std::array<std::uint32_t, 3>& triangle) {
            auto target = std::find_if(sorted.rbegin(), sorted.rend(),
                                       [&](const Sorted& s) { return meshes[s.mesh].piece == to; });
            if (target == sorted.rend()) sorted.push_back({MeshFor(to), {}}), target = sorted.rbegin();
            target->triangles.insert(target->triangles.end(), triangle.begin(), triangle.end());
        };
        for (std::size_t i = 0; i + 2 < part.indices.size(); i += 3) {
            std::array<std::uint32_t, 3> triangle{part.indices[i], part.indices[i + 1], part.indices[i + 2]};
            if (turned) std::swap(triangle[1], triangle[2]);
            const auto [middle, facing] = how.rooms ? Settle(piece, corners, triangle) : std::pair<Vec3, Vec3>{};
            if (block > 0) {
                const Vec3 at = corners[triangle[0]].position;
                piece.block = Block(at.x, block) << 8 | Block(at.z, block);
            }
            add(piece, triangle);
            if (!how.rooms || how.inOpenings || !piece.ruler.empty() || piece.room >= 0 ||
                (piece.room < Rooms::Between && !how.rooms->IsOuter(piece.room)))
                continue;
            Piece shell = piece;
            shell.shell = true, shell.room = Rooms::Outdoors;
            shell.block = Block(middle.y, BlockHeight) << 8 | int(WallOf(building, middle, facing));
            add(shell, triangle);
        }
    }

    std::vector<Corner> Corners(const ModelFile::Part& part, const ModelFile::Material& material, const Affine& place,
                                int layer, bool own) const
    {
        const Finish finish(file, material);
        const Colour paint = own ? Colour{1, 1, 1, material.colour.a} : material.colour;
        const auto normal = [](float v) { return std::int8_t(std::lround(v * 127)); };
        const bool panes = material.name.ends_with("panes"), shop = material.name == "town lights" || panes;
        const bool flesh = material.name == "skin" || material.name == "eyes";
        const int special = flesh || material.name.ends_with("lights") ? 127 : panes ? 64 : 0;
        std::vector<Corner> corners(part.positions.size());
        for (std::size_t i = 0; i < corners.size(); i++) {
            Corner& c = corners[i];
            c.position = place.Point(part.positions[i]);
            const Vec3 n = part.normals.empty() ? Up : TurnNormal(place, part.normals[i]);
            c.normal = {normal(n.x), normal(n.y), normal(n.z), std::int8_t(special)};
            if (!part.uv.empty()) c.uv = part.uv[i];
            if (!part.lightUv.empty()) c.light = {Share(part.lightUv[i].x), Share(part.lightUv[i].y)};
            const Colour shade = part.colours.empty() ? Colour{} : part.colours[i];
            c.colour = {Root(shade.r * paint.r), Root(shade.g * paint.g), Root(shade.b * paint.b), 255};
            const auto [rough, metal] = finish.At(c.uv);
            const bool clear = material.blending == ModelFile::Blending::Blended;
            const float glow = clear ? paint.a * shade.a : shop ? 1 : material.glow;
            c.surface = {std::uint8_t(layer), rough, metal, Byte(glow / 2)};
        }
        return corners;
    }

    static int Block(float at, float size) { return int(std::floor(at / size)) & 0xff; }

    /// Finds the room of a triangle, and gives back its middle and normal.
    std::pair<Vec3, Vec3> Settle(Piece& piece, const std::vector<Corner>& corners,
                                 const std::array<std::uint32_t, 3>& triangle) const
    {
        Vec3 middle, normal;
        for (const std::uint32_t corner : triangle) {
            const Corner& c = corners[corner];
            middle += how.place.Point(c.position) / 3;
            normal += how.place.Vector({float(c.normal[0]), float(c.normal[1]), float(c.normal[2])});
        }
        normal = Normal(normal);
        piece.room = how.inOpenings ? how.rooms->OpeningAt(middle) : how.rooms->Find(middle, normal);
        if (piece.room == Rooms::Between && !piece.ruler.empty())
            piece.room = Rooms::Outdoors;    // one sees both or none
        piece.block = 0;
        if (piece.room == Rooms::Outdoors && piece.ruler.empty() && !how.apart)
            piece.block =
                Block(middle.x, BlockSize) << 16 | Block(middle.y, BlockHeight) << 8 | Block(middle.z, BlockSize);
        return {middle, normal};
    }

    std::size_t MeshFor(const Piece& piece)
    {
        const auto found =
            std::find_if(meshes.begin(), meshes.end(), [&](const PieceMesh& m) { return m.piece == piece; });
        if (found != meshes.end()) return std::size_t(found - meshes.begin());
        meshes.emplace_back().piece = piece;
        return meshes.size() - 1;
    }

    void AddShapes(const ModelFile::Mesh& mesh, const ModelFile::Part& part, const Affine& place, PieceMesh& to,
                   const std::vector<std::uint32_t>& numbers) const
    {
        for (std::size_t s = 0; s < part.shapes.size() && s < mesh.shapes.size(); s++) {
            const auto name = std::find(names.begin(), names.end(), mesh.shapes[s]) - names.begin();
            to.shapes.resize(names.size());
            ModelFile::Shape& shape = to.shapes[std::size_t(name)];
            for (std::size_t i = 0; i < part.shapes[s].corners.size(); i++)
                if (const std::uint32_t number = numbers[part.shapes[s].corners[i]]) {
                    shape.corners.push_back(number - 1);
                    shape.offsets.push_back(place.Vector(part.shapes[s].offsets[i]));
                }
        }
    }

    void AddCoarser(PieceMesh& mesh) const
    {
        const bool solid = mesh.piece.look == Piece::Look::Solid || mesh.piece.look == Piece::Look::TwoSided;
        if (how.atOnce || !solid || !mesh.joints.empty() || !mesh.shapes.empty() || mesh.indices.size() <= Few) return;
        const bool lasts =
            std::ranges::none_of(how.changes, [](const NodeChange& change) { return bool(change.bent); });
        const KeptCoarser kept(mesh, how.apart);
        if (lasts && kept.Take(mesh)) return;
        for (const float tolerance : Tolerances) {
            if (how.apart && tolerance < LeastApart) continue;
            const std::vector<std::uint32_t>& last = mesh.coarser.empty() ? mesh.indices : mesh.coarser.back().indices;
            if (last.size() <= Few) break;
            const std::size_t corners = mesh.corners.size();
            std::vector<std::uint32_t> fewer = Coarsen(mesh.corners, last, tolerance);
            if (fewer.empty() || float(fewer.size()) > Worthwhile * float(last.size())) mesh.corners.resize(corners);
            else mesh.coarser.push_back({tolerance / Seen, std::move(fewer)});
        }
        if (lasts) kept.Keep(mesh);
    }

    static void Measure(PieceMesh& mesh)
    {
        Vec3 low = mesh.corners[0].position, high = low;
        for (const Corner& c : mesh.corners) low = Least(low, c.position), high = Most(high, c.position);
        mesh.bounds = Engine::Between(low, high);
    }

    const ModelFile& file;
    const Cutting& how;
    const std::vector<std::string> names;
    const Box building;
    std::vector<PieceMesh> meshes;
    std::vector<std::size_t> loads;    // triangles of each node
    bool crowded = false;              // the node at hand
    struct Sorted {
        std::size_t mesh;
        std::vector<std::uint32_t> triangles;
    };
    std::vector<Sorted> sorted;    // of the part at hand
};

}

std::vector<PieceMesh> Cut(const ModelFile& file, const Cutting& how) { return Cutter(file, how).Run(); }

std::vector<FileLamp> Lamps(const ModelFile& file, std::string_view part)
{
    const int top = part.empty() ? -1 : file.Find(part);
    const Affine back = top < 0 ? Affine{} : Inverse(file.ToModel(top));
    std::vector<FileLamp> lamps;
    for (int i = 0; i < int(file.nodes.size()); i++) {
        const ModelFile::Node& node = file.nodes[std::size_t(i)];
        const auto reach = node.numbers.find("reach"), cool = node.numbers.find("cool");
        if (reach == node.numbers.end() || !IsBelow(file, i, top)) continue;
        lamps.push_back({(back * file.ToModel(i)).origin, float(reach->second),
                         cool == node.numbers.end() ? 0 : float(cool->second)});
    }
    return lamps;
}

std::vector<std::string> ShapeNames(const ModelFile& file)
{
    std::vector<std::string> names;
    for (const ModelFile::Mesh& mesh : file.meshes)
        for (const std::string& name : mesh.shapes)
            if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
    return names;
}

}
