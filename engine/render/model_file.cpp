#include "engine/render/model_file.h"

#include "engine/data/named.h"
#include "engine/render/outline.h"

#include <cstring>
#include <limits>
#include <utility>

namespace Engine::Render {

namespace {

// What the description inside a .glb says, under the format's own names and with what it assumes where they are missing.

struct Extras {
    std::map<std::string, double> numbers;
    std::map<std::string, std::string> words;
    std::vector<std::string> targetNames;
};

struct View {
    std::uint32_t byteOffset = 0, byteLength = 0, byteStride = 0;
    FIELDS(View, byteOffset, byteLength, byteStride)
};
struct Lot {    // of numbers that stand in a view
    std::uint32_t bufferView = NoView, byteOffset = 0, componentType = 0;
    static constexpr std::uint32_t NoView = std::uint32_t(-1);
    FIELDS(Lot, bufferView, byteOffset, componentType)
};
struct Sparse {
    std::uint32_t count = 0;
    Lot indices, values;
    FIELDS(Sparse, count, indices, values)
};
struct Accessor {
    std::uint32_t bufferView = Lot::NoView, byteOffset = 0, componentType = 0, count = 0;
    bool normalized = false;
    std::string type;
    Sparse sparse;
    FIELDS(Accessor, bufferView, byteOffset, componentType, count, normalized, type, sparse)
};
struct Image {
    std::string uri;
    std::uint32_t bufferView = Lot::NoView;
    FIELDS(Image, uri, bufferView)
};
struct Sampler {
    int magFilter = 0, wrapS = 0;
    static constexpr int Nearest = 9728, Clamped = 33071;
    FIELDS(Sampler, magFilter, wrapS)
};
struct Texture {
    int sampler = -1, source = -1;
    FIELDS(Texture, sampler, source)
};
struct TextureUse {
    int index = -1;
    FIELDS(TextureUse, index)
};
struct Surface {
    std::vector<float> baseColorFactor{1, 1, 1, 1};
    float metallicFactor = 1, roughnessFactor = 1;
    TextureUse baseColorTexture, metallicRoughnessTexture;
    FIELDS(Surface, baseColorFactor, metallicFactor, roughnessFactor, baseColorTexture, metallicRoughnessTexture)
};
struct Coat {
    float clearcoatFactor = 0, clearcoatRoughnessFactor = 0;
    FIELDS(Coat, clearcoatFactor, clearcoatRoughnessFactor)
};
struct Extensions {
    Coat KHR_materials_clearcoat;
    FIELDS(Extensions, KHR_materials_clearcoat)
};
struct Material {
    std::string name, alphaMode;
    bool doubleSided = false;
    Surface pbrMetallicRoughness;
    Extensions extensions;
    Extras extras;
    FIELDS(Material, name, alphaMode, doubleSided, pbrMetallicRoughness, extensions, extras)
};
struct Attributes {
    int POSITION = -1, NORMAL = -1, TEXCOORD_0 = -1, TEXCOORD_1 = -1, COLOR_0 = -1, JOINTS_0 = -1, WEIGHTS_0 = -1;
    FIELDS(Attributes, POSITION, NORMAL, TEXCOORD_0, TEXCOORD_1, COLOR_0, JOINTS_0, WEIGHTS_0)
};
struct Primitive {
    int material = -1, indices = -1;
    Attributes attributes;
    std::vector<Attributes> targets;
    FIELDS(Primitive, material, indices, attributes, targets)
};
struct Mesh {
    std::string name;
    std::vector<Primitive> primitives;
    Extras extras;
    FIELDS(Mesh, name, primitives, extras)
};
struct Node {
    std::string name;
    int mesh = -1, skin = -1;
    std::vector<int> children;
    std::vector<float> translation{0, 0, 0}, rotation{0, 0, 0, 1}, scale{1, 1, 1};
    Extras extras;
    FIELDS(Node, name, mesh, skin, children, translation, rotation, scale, extras)
};
struct Skin {
    std::vector<int> joints;
    FIELDS(Skin, joints)
};
struct Target {
    int node = -1;
    std::string path;
    FIELDS(Target, node, path)
};
struct Channel {
    int sampler = -1;
    Target target;
    FIELDS(Channel, sampler, target)
};
struct Curve {
    int input = -1, output = -1;
    std::string interpolation;
    FIELDS(Curve, input, output, interpolation)
};
struct Animation {
    std::string name;
    std::vector<Channel> channels;
    std::vector<Curve> samplers;
    Extras extras;
    FIELDS(Animation, name, channels, samplers, extras)
};
struct Description {
    std::vector<View> bufferViews;
    std::vector<Accessor> accessors;
    std::vector<Image> images;
    std::vector<Sampler> samplers;
    std::vector<Texture> textures;
    std::vector<Material> materials;
    std::vector<Mesh> meshes;
    std::vector<Node> nodes;
    std::vector<Skin> skins;
    std::vector<Animation> animations;
    FIELDS(Description, bufferViews, accessors, images, samplers, textures, materials, meshes, nodes, skins, animations)
};

}

}

namespace Engine {

template<> struct Format<Render::Extras> {
    static void Read(Reading& reading, const Json& json, Render::Extras& extras, const Where& where)
    {
        for (const Json& member : json) {
            const std::string name(member.name);
            const Where place{&where, member.name};
            if (member.kind == Json::Kind::Number) reading.Read(member, extras.numbers[name], place);
            if (member.kind == Json::Kind::Truth) extras.numbers[name] = member.text == "true";
            if (member.kind == Json::Kind::Text) reading.Read(member, extras.words[name], place);
            if (name == "targetNames") reading.Read(member, extras.targetNames, place);
        }
    }
};

}

namespace Engine::Render {

namespace {

// Files are right-handed: z changes its sign, and with it the order of a triangle's corners.

Vec3 Mirrored(Vec3 v) { return {v.x, v.y, -v.z}; }
Quat Mirrored(Quat q) { return {-q.x, -q.y, q.z, q.w}; }

enum Component { Byte = 5120, UByte = 5121, Short = 5122, UShort = 5123, UInt = 5125, Float = 5126 };

std::size_t SizeOf(std::uint32_t component)
{
    switch (component) {
    case Byte:
    case UByte: return 1;
    case Short:
    case UShort: return 2;
    case UInt:
    case Float: return 4;
    default: throw BadData("a number type that no .glb has");
    }
}

template<class T> T At(const char* from)
{
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

template<class List> const typename List::value_type& Entry(const List& list, std::int64_t index, const char* what)
{
    if (index < 0 || index >= std::ssize(list)) throw BadData(std::string("there is no such ") + what);
    return list[std::size_t(index)];
}

/// An index that may be missing (-1), but not wrong.
template<class List> int Known(const List& list, int index, const char* what)
{
    if (index != -1) Entry(list, index, what);
    return index;
}

class Reader {
public:
    Reader(const std::string& bytes, const std::string& path, bool outline) : bytes(bytes), path(path), outline(outline)
    {
        constexpr std::size_t header = 12, chunk = 8;
        if (bytes.size() < header + chunk || !bytes.starts_with("glTF")) throw BadData("this is no .glb");
        const std::uint64_t length = At<std::uint32_t>(&bytes[header]);
        if (header + chunk + length > bytes.size()) throw BadData("the file is cut short");
        const JsonText json(std::string_view(bytes).substr(header + chunk, length), path);
        Reading(path).Read(json.Root(), file, {});
        binary = std::min<std::uint64_t>(header + chunk + length + chunk, bytes.size());
    }

    ModelFile Read()
    {
        model.outline = outline;
        for (const Image& image : file.images) ReadImage(image);
        for (const Material& material : file.materials) model.materials.push_back(ReadMaterial(material));
        for (const Mesh& mesh : file.meshes) model.meshes.push_back(ReadMesh(mesh));
        for (const Skin& skin : file.skins) {
            for (int joint : skin.joints) Entry(file.nodes, joint, "node");
            model.skins.push_back({skin.joints});
        }
        ReadNodes();
        for (const Animation& animation : file.animations) model.clips.push_back(ReadClip(animation));
        return std::move(model);
    }

private:
    const std::string& bytes;
    const std::string& path;
    const bool outline;
    std::uint64_t binary = 0;    // where the numbers begin
    Description file;
    ModelFile model;

    std::string_view Content(std::uint32_t view) const
    {
        const View& v = Entry(file.bufferViews, view, "buffer view");
        if (binary + v.byteOffset + v.byteLength > bytes.size()) throw BadData("data reach beyond the end of the file");
        return std::string_view(bytes).substr(binary + v.byteOffset, v.byteLength);
    }

    struct Numbers {
        const char* first;
        std::size_t count, stride;
        std::uint32_t component;
        bool normalized;
    };

    Numbers Find(const Lot& lot, std::size_t count, std::size_t width, bool normalized = false) const
    {
        const std::string_view content = Content(lot.bufferView);
        const std::uint64_t tight = width * SizeOf(lot.componentType);
        const std::uint64_t stride = std::max<std::uint64_t>(file.bufferViews[lot.bufferView].byteStride, tight);
        if (count && lot.byteOffset + (count - 1) * stride + tight > content.size())
            throw BadData("a list is longer than its data");
        return {content.data() + lot.byteOffset, count, stride, lot.componentType, normalized};
    }

    static float Value(const Numbers& n, const char* at)
    {
        const auto share = [&](auto value) {
            const float largest = float(std::numeric_limits<decltype(value)>::max());
            return n.normalized ? std::max(float(value) / largest, -1.f) : float(value);
        };
        switch (n.component) {
        case Byte: return share(At<std::int8_t>(at));
        case UByte: return share(At<std::uint8_t>(at));
        case Short: return share(At<std::int16_t>(at));
        case UShort: return share(At<std::uint16_t>(at));
        case UInt: return share(At<std::uint32_t>(at));
        default: return At<float>(at);
        }
    }

    /// T is made of floats and nothing else.
    template<class T> static std::vector<T> Floats(const Numbers& n)
    {
        constexpr std::size_t width = sizeof(T) / sizeof(float);
        std::vector<T> out(n.count);
        for (std::size_t i = 0; i < n.count; i++) {
            std::array<float, width> parts;
            for (std::size_t k = 0; k < width; k++)
                parts[k] = Value(n, n.first + i * n.stride + k * SizeOf(n.component));
            std::memcpy(static_cast<void*>(&out[i]), parts.data(), sizeof(T));
        }
        return out;
    }

    static std::vector<std::uint32_t> Indices(const Numbers& n)
    {
        std::vector<std::uint32_t> out(n.count);
        for (std::size_t i = 0; i < n.count; i++) {
            const char* at = n.first + i * n.stride;
            out[i] = n.component == UByte    ? At<std::uint8_t>(at)
                     : n.component == UShort ? At<std::uint16_t>(at)
                     : n.component == UInt   ? At<std::uint32_t>(at)
                                             : throw BadData("an index is no whole number");
        }
        return out;
    }

    static void CheckWidth(const Accessor& a, std::size_t width)
    {
        static constexpr std::string_view types[] = {"", "SCALAR", "VEC2", "VEC3", "VEC4"};
        if (a.type != types[width]) throw BadData("found " + a.type + " in place of " + std::string(types[width]));
    }

    template<class T> std::vector<T> List(int accessor) const    // empty when it is missing
    {
        if (accessor == -1) return {};
        const Accessor& a = Entry(file.accessors, accessor, "accessor");
        constexpr std::size_t width = sizeof(T) / sizeof(float);
        CheckWidth(a, width);
        return Floats<T>(Find({a.bufferView, a.byteOffset, a.componentType}, a.count, width, a.normalized));
    }

    template<class T> std::vector<T> ListFor(const ModelFile::Part& part, int accessor) const
    {
        std::vector<T> list = List<T>(accessor);
        if (!list.empty() && list.size() != part.positions.size())
            throw BadData("the lists of a mesh differ in length");
        return list;
    }

    void ReadImage(const Image& image)
    {
        const std::size_t number = model.images.size();
        ModelFile::Image& read = model.images.emplace_back();
        if (image.bufferView != Lot::NoView) {
            read.bytes = Content(image.bufferView);
            read.name = path + "#" + std::to_string(number);
        } else {
            read.path = read.name = path.substr(0, path.rfind('/') + 1) + image.uri;
            if (!Assets::IsInside(read.path)) throw BadData("a picture lies outside the game's files: " + image.uri);
        }
    }

    int ImageOf(const TextureUse& use)
    {
        if (use.index == -1) return -1;
        const Texture& texture = Entry(file.textures, use.index, "texture");
        Entry(model.images, texture.source, "picture");
        if (texture.sampler != -1) {
            const Sampler& sampler = Entry(file.samplers, texture.sampler, "sampler");
            ModelFile::Image& image = model.images[std::size_t(texture.source)];
            image.smooth = sampler.magFilter != Sampler::Nearest;
            image.repeats = sampler.wrapS != Sampler::Clamped;
        }
        return texture.source;
    }

    ModelFile::Material ReadMaterial(const Material& from)
    {
        const Surface& surface = from.pbrMetallicRoughness;
        const Coat& coat = from.extensions.KHR_materials_clearcoat;
        const std::vector<float>& colour = surface.baseColorFactor;
        if (colour.size() != 4) throw BadData("a colour has four parts");
        ModelFile::Material m;
        m.name = from.name;
        m.colour = {colour[0], colour[1], colour[2], colour[3]};
        m.metal = surface.metallicFactor;
        m.roughness = surface.roughnessFactor;
        m.coat = coat.clearcoatFactor;
        m.coatRoughness = coat.clearcoatRoughnessFactor;
        if (const auto glow = from.extras.numbers.find("glow"); glow != from.extras.numbers.end())
            m.glow = float(glow->second);
        m.colourImage = ImageOf(surface.baseColorTexture);
        m.surfaceImage = ImageOf(surface.metallicRoughnessTexture);
        m.blending = from.alphaMode == "BLEND"  ? ModelFile::Blending::Blended
                     : from.alphaMode == "MASK" ? ModelFile::Blending::Masked
                                                : ModelFile::Blending::Opaque;
        m.twoSided = from.doubleSided;
        return m;
    }

    ModelFile::Mesh ReadMesh(const Mesh& from) const
    {
        ModelFile::Mesh mesh{from.name, {}, from.extras.targetNames, {}};
        Vec3 low = One * 1e9f, high = -low;
        for (const Primitive& primitive : from.primitives) {
            mesh.parts.push_back(outline ? Places(primitive) : ReadPart(primitive));
            if (primitive.targets.size() != mesh.shapes.size()) throw BadData(from.name + " has shapes without names");
            for (const Vec3 p : mesh.parts.back().positions) low = Least(low, p), high = Most(high, p);
        }
        if (low.x <= high.x) mesh.size = Between(low, high);
        mesh.partCount = mesh.parts.size();
        for (const ModelFile::Part& part : mesh.parts)
            mesh.corners += part.positions.size(), mesh.indices += part.indices.size();
        if (!outline) return mesh;
        mesh.parts.clear();
        for (const Primitive& primitive : from.primitives)
            mesh.indices += Entry(file.accessors, primitive.indices, "accessor").count;
        return mesh;
    }

    /// All that an outline needs.
    ModelFile::Part Places(const Primitive& from) const
    {
        ModelFile::Part part;
        part.positions = List<Vec3>(from.attributes.POSITION);
        for (Vec3& p : part.positions) p = Mirrored(p);
        return part;
    }

    ModelFile::Part ReadPart(const Primitive& from) const
    {
        const Attributes& a = from.attributes;
        ModelFile::Part part;
        part.material = Known(file.materials, from.material, "material");
        part.positions = List<Vec3>(a.POSITION);
        part.normals = ListFor<Vec3>(part, a.NORMAL);
        part.uv = ListFor<Vec2>(part, a.TEXCOORD_0);
        part.lightUv = ListFor<Vec2>(part, a.TEXCOORD_1);
        part.colours = ListFor<Colour>(part, a.COLOR_0);
        part.weights = ListFor<std::array<float, 4>>(part, a.WEIGHTS_0);
        for (const auto& joints : ListFor<std::array<float, 4>>(part, a.JOINTS_0)) {
            part.joints.emplace_back();
            for (int k = 0; k < 4; k++) {
                if (!(joints[k] >= 0 && joints[k] < 255)) throw BadData("a mesh hangs on more than 255 joints");
                part.joints.back()[k] = std::uint8_t(joints[k]);
            }
        }
        if (part.joints.size() != part.weights.size()) throw BadData("a mesh has joints without weights");

        const Accessor& corners = Entry(file.accessors, from.indices, "accessor");
        part.indices = Indices(Find({corners.bufferView, corners.byteOffset, corners.componentType}, corners.count, 1));
        CheckCorners(part, part.indices);
        if (part.indices.size() % 3) throw BadData("a triangle has lost a corner");
        for (const Attributes& target : from.targets) part.shapes.push_back(ReadShape(part, target.POSITION));

        for (Vec3& p : part.positions) p = Mirrored(p);
        for (Vec3& n : part.normals) n = Mirrored(n);
        for (Vec2& t : part.uv) t.y = 1 - t.y;
        for (Vec2& t : part.lightUv) t.y = 1 - t.y;
        for (std::size_t i = 0; i < part.indices.size(); i += 3) std::swap(part.indices[i + 1], part.indices[i + 2]);
        return part;
    }

    static void CheckCorners(const ModelFile::Part& part, const std::vector<std::uint32_t>& corners)
    {
        for (std::uint32_t corner : corners)
            if (corner >= part.positions.size()) throw BadData("there is no such corner");
    }

    ModelFile::Shape ReadShape(const ModelFile::Part& part, int accessor) const
    {
        ModelFile::Shape shape;
        const Accessor& a = Entry(file.accessors, accessor, "accessor");
        CheckWidth(a, 3);
        if (a.bufferView != Lot::NoView) {
            const std::vector<Vec3> offsets = ListFor<Vec3>(part, accessor);
            for (std::uint32_t i = 0; i < offsets.size(); i++)
                if (offsets[i] != Vec3{}) shape.corners.push_back(i), shape.offsets.push_back(offsets[i]);
        }
        if (const Sparse& sparse = a.sparse; sparse.count) {
            if (!shape.corners.empty()) throw BadData("a shape is stored in two ways at once");
            const Lot values{sparse.values.bufferView, sparse.values.byteOffset, a.componentType};
            shape.corners = Indices(Find(sparse.indices, sparse.count, 1));
            shape.offsets = Floats<Vec3>(Find(values, sparse.count, 3, a.normalized));
            CheckCorners(part, shape.corners);
        }
        for (Vec3& offset : shape.offsets) offset = Mirrored(offset);
        return shape;
    }

    void ReadNodes()
    {
        for (const Node& from : file.nodes) {
            if (from.translation.size() != 3 || from.rotation.size() != 4 || from.scale.size() != 3)
                throw BadData(from.name + " has no proper place");
            const auto &p = from.translation, &q = from.rotation, &s = from.scale;
            ModelFile::Node node;
            node.name = from.name;
            node.mesh = Known(file.meshes, from.mesh, "mesh");
            node.skin = Known(file.skins, from.skin, "skin");
            node.place = {Mirrored(Vec3{p[0], p[1], p[2]}), Normal(Mirrored(Quat{q[0], q[1], q[2], q[3]}))};
            node.scale = {s[0], s[1], s[2]};
            node.numbers = from.extras.numbers;
            node.words = from.extras.words;
            model.nodes.push_back(std::move(node));
        }
        for (int parent = 0; parent < std::ssize(file.nodes); parent++)
            for (int child : file.nodes[std::size_t(parent)].children) {
                Entry(file.nodes, child, "node");
                if (std::exchange(model.nodes[std::size_t(child)].parent, parent) != -1)
                    throw BadData(model.nodes[std::size_t(child)].name + " has two parents");
            }
        for (const ModelFile::Node& node : model.nodes) {
            int above = node.parent;
            for (std::size_t steps = 0; above != -1; steps++) {
                if (steps > model.nodes.size()) throw BadData(node.name + " stands below itself");
                above = model.nodes[std::size_t(above)].parent;
            }
        }
    }

    ModelFile::Clip ReadClip(const Animation& from) const
    {
        ModelFile::Clip clip{from.name, 0, {}, from.extras.numbers};
        for (const Channel& channel : from.channels) {
            const std::string& what = channel.target.path;
            if (what == "weights") continue;    // faces are moved by the game
            const Curve& curve = Entry(from.samplers, channel.sampler, "curve");
            if (curve.interpolation == "CUBICSPLINE") throw BadData("curved clips are not supported");
            ModelFile::Track track;
            track.kind = what == "rotation" ? ModelFile::Track::Kind::Turn
                         : what == "scale"  ? ModelFile::Track::Kind::Stretch
                                            : ModelFile::Track::Kind::Move;
            track.steps = curve.interpolation == "STEP";
            Entry(file.nodes, track.node = channel.target.node, "node");
            track.times = List<float>(curve.input);
            if (track.kind == ModelFile::Track::Kind::Turn) track.turns = List<Quat>(curve.output);
            else track.moves = List<Vec3>(curve.output);
            for (Quat& q : track.turns) q = Normal(Mirrored(q));
            if (track.kind == ModelFile::Track::Kind::Move)
                for (Vec3& v : track.moves) v = Mirrored(v);
            if (track.times.empty() || track.times.size() != track.turns.size() + track.moves.size())
                throw BadData(from.name + " has times without values");
            float before = 0;
            for (float time : track.times)
                if (!(time >= std::exchange(before, time)) || !std::isfinite(time))
                    throw BadData(from.name + " runs backwards");
            clip.length = std::max(clip.length, before);
            clip.tracks.push_back(std::move(track));
        }
        return clip;
    }
};

ModelFile ReadModel(const std::string& bytes, const std::string& path, bool outline)
{
    return Named(path, [&] { return Reader(bytes, path, outline).Read(); });
}

}

std::string ModelFile::Image::Read() const
{
    return bytes.empty() ? Files::Read(Assets::folder + "/" + path).value_or("") : bytes;
}

ModelFile ReadOutline(const std::string& model)
{
    const std::string file = Assets::Find(model, AssetFile<ModelFile>::Ending);
    if (file.empty()) throw BadData(model + ": there is no such asset");
    return ReadModel(Files::Read(file).value_or(""), model, true);
}

ModelFile ModelFile::Outline() const
{
    ModelFile light;
    light.outline = true;
    light.nodes = nodes, light.materials = materials, light.images = images, light.skins = skins, light.clips = clips;
    for (const Mesh& mesh : meshes)
        light.meshes.push_back({mesh.name, {}, mesh.shapes, mesh.size, mesh.corners, mesh.partCount, mesh.indices});
    return light;
}

int ModelFile::Find(std::string_view node) const
{
    const auto found = std::find_if(nodes.begin(), nodes.end(), [&](const Node& n) { return n.name == node; });
    return found == nodes.end() ? -1 : int(found - nodes.begin());
}

Affine ModelFile::ToModel(int node) const
{
    const Node& n = nodes[std::size_t(node)];
    const Affine own = Axes(n.place, n.scale);
    return n.parent == -1 ? own : ToModel(n.parent) * own;
}

}

namespace Engine {

Render::ModelFile AssetFile<Render::ModelFile>::Read(const std::string& bytes, const std::string& path)
{
    return Render::ReadModel(bytes, path, false);
}

}
