#include "tools/house_light/house.h"

#include "engine/data/files.h"
#include "engine/render/texture.h"

namespace HouseLight {

namespace {

constexpr float LampPower = 0.05f;    // as the game's live lamps: 1.6 for a reach of 4 m
constexpr float Skip = 0.002f;        // metres from one surface to the next ray

Surface::Kind KindOf(const Render::ModelFile::Material& material)
{
    if (material.blending == Render::ModelFile::Blending::Blended) return Surface::Kind::Glass;
    if (material.name == "leaves" || material.name == "foliage") return Surface::Kind::Leaves;
    return material.twoSided ? Surface::Kind::Cloth : Surface::Kind::Solid;
}

/// The paint of printed things lies in their picture.
Vec3 Printed(const Texture& picture, Vec2 at)
{
    const auto texel = [](float share, int size) {
        return std::clamp(int((share - std::floor(share)) * float(size)), 0, size - 1);
    };
    const std::uint8_t* from = picture.At(texel(at.x, picture.Width()), texel(at.y, picture.Height()));
    const auto light = [&](int part) { return std::pow(float(from[part]) / 255, 2.2f); };
    return {light(0), light(1), light(2)};
}

/// What goes straight on.
Vec3 Passing(const Surface& surface)
{
    switch (surface.kind) {
    case Surface::Kind::Glass: return One * 0.92f;
    case Surface::Kind::Cloth: return surface.colour * 0.45f;
    case Surface::Kind::Leaves: return One * 0.3f;
    default: return {};
    }
}

}

House::House(const std::vector<std::string>& lit, const std::vector<int>& sizes, const std::vector<std::string>& around,
             const std::string& of)
    : rooms(Load<Render::Rooms>(of)), device(rtcNewDevice(nullptr)), scene(rtcNewScene(device))
{
    if (!rooms) throw BadData(of + " can't be read");
    for (std::size_t i = 0; i < lit.size(); i++) Add("models/house/" + lit[i], int(i), float(sizes[i]));
    for (const std::string& name : around) Add("models/" + name, -1, 0);

    const RTCGeometry mesh = rtcNewGeometry(device, RTC_GEOMETRY_TYPE_TRIANGLE);
    auto* corners = static_cast<Vec3*>(
        rtcSetNewGeometryBuffer(mesh, RTC_BUFFER_TYPE_VERTEX, 0, RTC_FORMAT_FLOAT3, sizeof(Vec3), surfaces.size() * 3));
    auto* order = static_cast<std::uint32_t*>(rtcSetNewGeometryBuffer(mesh, RTC_BUFFER_TYPE_INDEX, 0, RTC_FORMAT_UINT3,
                                                                      3 * sizeof(std::uint32_t), surfaces.size()));
    for (const Surface& surface : surfaces) corners = std::copy_n(surface.corners.data(), 3, corners);
    for (std::uint32_t i = 0; i < surfaces.size() * 3; i++) order[i] = i;
    rtcCommitGeometry(mesh);
    rtcAttachGeometry(scene, mesh);
    rtcReleaseGeometry(mesh);
    rtcSetSceneFlags(scene, RTC_SCENE_FLAG_ROBUST);    // no light slips between two triangles
    rtcCommitScene(scene);

    Random dice(1);
    const std::vector<Window> outer = Outer();
    for (const Render::Rooms::Room& room : rooms->rooms) {
        windows.emplace_back();
        std::copy_if(outer.begin(), outer.end(), std::back_inserter(windows.back()),
                     [&](const Window& window) { return Sees(room, window, dice); });
    }
}

std::vector<Window> House::Outer() const
{
    std::vector<Window> outer;
    for (int i = 0; i < std::ssize(rooms->openings); i++) {
        if (!rooms->IsOuter(Render::Rooms::Between - 1 - i)) continue;
        const Render::Rooms::Opening& o = rooms->openings[std::size_t(i)];
        const Vec3 size = o.high - o.low, middle = (o.low + o.high) * 0.5f;
        const Vec3 across = o.Through(), along{across.z, across.x, across.y}, up{along.z, along.x, along.y};
        const bool ahead = rooms->At(middle + across * 0.5f) == Render::Rooms::Outdoors;
        const Vec3 a = along * size, b = up * size;
        outer.push_back({middle - (a + b) * 0.5f, a, b, ahead ? across : -across, Length(a) * Length(b)});
    }
    return outer;
}

bool House::Sees(const Render::Rooms::Room& room, const Window& window, Random& dice) const
{
    for (int k = 0; k < 400; k++) {
        const auto& [low, high] = room.spaces[std::size_t(dice.Below(int(room.spaces.size())))];
        const auto within = [&](float a, float b) { return Lerp(a, b, dice.Between(0.02f, 0.98f)); };
        const Vec3 from{within(low.x, high.x), within(low.y + 0.1f, high.y), within(low.z, high.z)};
        const Vec3 way = window.low + window.along * dice.Between(0, 1) + window.up * dice.Between(0, 1) - from;
        if (Open(from, Normal(way), Length(way) - 0.05f) != Vec3{}) return true;
    }
    return false;
}

House::~House()
{
    rtcReleaseScene(scene);
    rtcReleaseDevice(device);
}

void House::Add(const std::string& name, int model, float size)
{
    const auto file = Load<Render::ModelFile>(name);
    if (!file) throw BadData(name + " can't be read");
    if (model >= 0) {
        const auto mark = file->nodes.front().words.find("light");
        if (mark == file->nodes.front().words.end()) throw BadData(name + " has no places on a map: build it again");
        marks.push_back(mark->second);
    }
    std::vector<Texture> pictures;
    if (model >= 0)
        for (const auto& image : file->images)
            pictures.push_back(Texture::Decode(Files::Read(Assets::folder + "/" + image.path).value_or("")));
    for (int n = 0; n < std::ssize(file->nodes); n++) {
        const Render::ModelFile::Node& node = file->nodes[std::size_t(n)];
        const Affine place = file->ToModel(n);
        if (const auto reach = node.numbers.find("reach"); reach != node.numbers.end() && model >= 0)
            lamps.push_back({place.origin, std::pow(float(reach->second), 2.5f) * LampPower});
        if (node.mesh < 0 || node.numbers.contains("show_from")) continue;
        for (const Render::ModelFile::Part& part : file->meshes[std::size_t(node.mesh)].parts) {
            const Render::ModelFile::Material& material = file->materials[std::size_t(part.material)];
            for (std::size_t i = 0; i < part.indices.size(); i += 3) {
                Surface surface;
                for (std::size_t k = 0; k < 3; k++) {
                    const std::size_t c = part.indices[i + k];
                    surface.corners[k] = place.Point(part.positions[c]);
                    surface.normals[k] = Normal(place.Vector(part.normals[c]));
                    const Colour colour = part.colours.empty() ? material.colour : part.colours[c];
                    Vec3 paint{colour.r, colour.g, colour.b};
                    if (material.colourImage >= 0 && model >= 0 && !part.uv.empty()) {
                        const Vec2 middle =
                            (part.uv[part.indices[i]] + part.uv[part.indices[i + 1]] + part.uv[part.indices[i + 2]]) *
                            (1 / 3.f);
                        paint = paint * Printed(pictures[std::size_t(material.colourImage)],
                                                part.uv[c] + (middle - part.uv[c]) * 0.6f);
                    }
                    surface.colour += paint / 3;
                    if (model >= 0) surface.map[k] = Vec2{part.lightUv[c].x, 1 - part.lightUv[c].y} * size;
                }
                const auto& [a, b, c] = surface.corners;
                surface.facing = Normal(Cross(b - a, c - a));
                if (Dot(surface.facing, surface.normals[0] + surface.normals[1] + surface.normals[2]) < 0)
                    surface.facing = -surface.facing;
                if (surface.facing == Vec3{}) continue;
                surface.model = model;
                surface.kind = KindOf(material);
                surface.twoSided = material.twoSided;
                surface.room = rooms->At((a + b + c) / 3 + surface.facing * 0.1f);
                surface.indoors = surface.room != Render::Rooms::Outdoors;
                surfaces.push_back(surface);
            }
        }
    }
}

RTCRayHit House::Cast(Vec3 from, Vec3 way, float far) const
{
    RTCRayHit ray{};
    ray.ray = {from.x, from.y, from.z, 0, way.x, way.y, way.z, 0, far, unsigned(-1), 0, 0};
    ray.hit.geomID = RTC_INVALID_GEOMETRY_ID;
    RTCIntersectContext context;
    rtcInitIntersectContext(&context);
    rtcIntersect1(scene, &context, &ray);
    return ray;
}

Hit House::Follow(Vec3 from, Vec3 way, Random& dice, float far) const
{
    Hit hit;
    for (int layers = 0; layers < 12; layers++) {
        const RTCRayHit ray = Cast(from, way, far - hit.far);
        if (ray.hit.geomID == RTC_INVALID_GEOMETRY_ID) return hit;
        hit.far += ray.ray.tfar;
        const Surface& surface = surfaces[ray.hit.primID];
        const Vec3 passing = Passing(surface);
        const float chance = std::max({passing.x, passing.y, passing.z});
        if (chance <= 0 || dice.Between(0, 1) >= chance) {
            hit.surface = int(ray.hit.primID), hit.u = ray.hit.u, hit.v = ray.hit.v;
            hit.behind = !surface.twoSided && Dot(surface.facing, way) > 0;
            return hit;
        }
        hit.through = hit.through * passing / chance;
        from += way * (ray.ray.tfar + Skip);
        hit.far += Skip;
    }
    hit.through = {};
    return hit;
}

Vec3 House::Open(Vec3 from, Vec3 way, float far) const
{
    Vec3 share = One;
    for (int layers = 0; layers < 12 && far > 0; layers++) {
        const RTCRayHit ray = Cast(from, way, far);
        if (ray.hit.geomID == RTC_INVALID_GEOMETRY_ID) return share;
        share = share * Passing(surfaces[ray.hit.primID]);
        if (share == Vec3{}) return share;
        from += way * (ray.ray.tfar + Skip);
        far -= ray.ray.tfar + Skip;
    }
    return share;
}

}
