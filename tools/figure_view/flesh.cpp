#include "tools/figure_view/flesh.h"

#include "engine/data/files.h"
#include "engine/render/texture.h"

#include <map>

using namespace Engine;

namespace {

/// From the origin to the nearest point of a triangle.
float DistanceTo(Vec3 a, Vec3 b, Vec3 c)
{
    const Vec3 normal = Normal(Cross(b - a, c - a));
    const auto inside = [&](Vec3 from, Vec3 to) { return Dot(Cross(to - from, -from), normal) >= 0; };
    if (normal != Vec3{} && inside(a, b) && inside(b, c) && inside(c, a)) return std::fabs(Dot(a, normal));
    const auto edge = [](Vec3 from, Vec3 to) {
        const Vec3 way = to - from;
        return Length(Lerp(from, to, -Dot(from, way) / std::max(Dot(way, way), 1e-12f)));
    };
    return std::min({edge(a, b), edge(b, c), edge(c, a)});
}

/// The colours of a part's picture where its corners lie; white without one.
std::vector<Colour> Painted(const Render::ModelFile& file, const Render::ModelFile::Part& part,
                            const std::string& model)
{
    std::vector<Colour> colours(part.positions.size());
    const int image = part.material < 0 ? -1 : file.materials[std::size_t(part.material)].colourImage;
    if (image < 0 || part.uv.empty()) return colours;
    static std::map<std::pair<std::string, int>, TextureRef> known;
    TextureRef& picture = known[{model, image}];
    if (!picture) {
        const auto& from = file.images[std::size_t(image)];
        const std::string bytes =
            from.bytes.empty() ? Files::Read(Assets::folder + "/" + from.path).value_or("") : from.bytes;
        picture = std::make_shared<Texture>(Texture::Decode(bytes));
    }
    const auto at = [](float share, int count) { return std::clamp(int(share * float(count)), 0, count - 1); };
    const auto light = [](std::uint8_t v) { return float(v) * float(v) / (255 * 255.f); };
    for (std::size_t i = 0; i < colours.size(); i++) {
        const std::uint8_t* texel =
            picture->At(at(part.uv[i].x, picture->Width()), at(part.uv[i].y, picture->Height()));
        colours[i] = {light(texel[0]), light(texel[1]), light(texel[2]), 1};
    }
    return colours;
}

}

Flesh::Flesh(const std::string& model, Animation::Figure& figure) : figure(figure)
{
    const auto file = Load<Render::ModelFile>(model);
    if (!file || file->skins.empty()) return;
    std::vector<bool> solid, hands;    // joints that hands must not enter; those of hands
    for (const int joint : file->skins[0].joints) {
        const std::string& name = file->nodes[std::size_t(joint)].name;
        bones.push_back(name);
        hands.push_back(name.ends_with("Hand") || std::isdigit(name.back()));    // fingers are numbered
        const bool limb = name.find("Leg") != name.npos;
        solid.push_back(limb || name == "Hips" || name == "Spine" || name == "Chest" || name == "UpperChest");
    }
    hinges = Render::Hinges(*file);
    const std::size_t own = bones.size();
    for (const Render::Hinge& hinge : hinges) bones.push_back(bones[hinge.below]);
    for (const auto& node : file->nodes) {
        if (node.mesh < 0 || node.skin < 0) continue;
        if (node.name.find("_LOD") != node.name.npos && !node.name.ends_with("_LOD0")) continue;
        const auto& mesh = file->meshes[std::size_t(node.mesh)];
        for (const auto& part : mesh.parts) {
            const auto first = std::uint32_t(corners.size());
            const std::vector<Colour> painted = Painted(*file, part, model);
            for (std::size_t i = 0; i < part.positions.size(); i++) {
                Corner corner{part.positions[i], {}, part.joints[i], part.weights[i], {}, false};
                corner.colour = painted[i];
                if (!part.colours.empty()) {
                    const Colour& shade = part.colours[i];
                    corner.colour.r *= shade.r, corner.colour.g *= shade.g, corner.colour.b *= shade.b;
                }
                const auto heaviest = std::ranges::max_element(corner.weights) - corner.weights.begin();
                corner.hand = hands[corner.joints[std::size_t(heaviest)]];
                corner.trunk = solid[corner.joints[std::size_t(heaviest)]];
                Render::Round(hinges, own, corner.place, corner.joints, corner.weights);
                corners.push_back(corner);
            }
            for (std::size_t s = 0; s < part.shapes.size(); s++)
                if (mesh.shapes[s] == "Seated")
                    for (std::size_t k = 0; k < part.shapes[s].corners.size(); k++)
                        corners[first + part.shapes[s].corners[k]].seated = part.shapes[s].offsets[k];
            for (const std::uint32_t index : part.indices) indices.push_back(first + index);
        }
    }
}

void Flesh::Follow()
{
    const auto own = figure.Joints();
    std::vector<Affine> joints(own.begin(), own.end());
    for (const Render::Hinge& hinge : hinges) joints.push_back(Render::Halfway(hinge, own));
    const Affine& world = figure.object.ToWorld();
    places.clear();
    for (const Corner& corner : corners) {
        const Vec3 place = corner.place + corner.seated * seated;
        Vec3 sum;
        for (std::size_t k = 0; k < 4; k++)
            if (corner.weights[k] > 0) sum += joints[corner.joints[k]].Point(place) * corner.weights[k];
        places.push_back(world.Point(sum));
    }
}

const std::string& Flesh::BoneOf(std::size_t corner) const
{
    const Corner& c = corners[corner];
    return bones[c.joints[std::size_t(std::ranges::max_element(c.weights) - c.weights.begin())]];
}

void Flesh::Draw(Sketch& sketch) const
{
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        const Colour& linear = corners[indices[i]].colour;
        sketch.Triangle(places[indices[i]], places[indices[i + 1]], places[indices[i + 2]],
                        {std::sqrt(linear.r), std::sqrt(linear.g), std::sqrt(linear.b), 1});
    }
}

float Flesh::Depth(Vec3 point) const
{
    // how much of the sky round the point the skin covers: all of it from inside, none from outside
    float covered = 0, nearest = 1e9f;
    for (std::size_t i = 0; i < indices.size(); i += 3) {
        if (!corners[indices[i]].trunk) continue;
        const Vec3 a = places[indices[i]] - point, b = places[indices[i + 1]] - point,
                   c = places[indices[i + 2]] - point;
        const float la = Length(a), lb = Length(b), lc = Length(c);
        nearest = std::min(nearest, DistanceTo(a, b, c));
        covered += std::atan2(Dot(a, Cross(b, c)), la * lb * lc + Dot(a, b) * lc + Dot(b, c) * la + Dot(c, a) * lb);
    }
    constexpr float whole = 6.2831853f;
    return std::fabs(covered) > whole / 2 ? nearest : 0;
}

float Flesh::InCup(const Object& cup, float radius, float length) const
{
    float deepest = 0;
    for (std::size_t i = 0; i < corners.size(); i++) {
        if (!corners[i].hand) continue;
        const Vec3 at = cup.PointToLocal(places[i]);
        if (at.y > 0 && at.y < length) deepest = std::max(deepest, radius - std::hypot(at.x, at.z));
    }
    return deepest;
}
