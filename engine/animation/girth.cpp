#include "engine/animation/girth.h"

#include "engine/render/model_file.h"

namespace Engine::Animation {

namespace {

constexpr float Skin = 0.02f;    // metres: half a finger
constexpr float Ends = 0.05f;    // metres in which a segment fades out
constexpr float Pi = 3.14159265f;

float SectorOf(Vec3 place, int sectors) { return (std::atan2(place.x, place.z) / (2 * Pi) + 0.5f) * float(sectors); }

}

Girth::Girth(const Render::ModelFile& file, const Rig& rig)
{
    const std::pair<Role, Role> spans[] = {{Role::Hips, Role::Spine},
                                           {Role::Spine, Role::Chest},
                                           {Role::Chest, Role::UpperChest},
                                           {Role::UpperChest, Role::Neck},
                                           {Role::LeftUpperLeg, Role::LeftLowerLeg},
                                           {Role::RightUpperLeg, Role::RightLowerLeg},
                                           {Role::LeftLowerLeg, Role::LeftFoot},
                                           {Role::RightLowerLeg, Role::RightFoot}};
    for (const auto& [from, to] : spans) {
        const float end = rig.bones[std::size_t(rig[to])].rest.position.y;
        segments.push_back({rig[from], std::min(end, from == Role::Hips ? -0.1f : 0.f), std::max(end, 0.f)});
    }
    for (const auto& mesh : file.meshes)
        for (const auto& part : mesh.parts)
            for (std::size_t i = 0; i < part.joints.size(); i++) {
                const auto& weights = part.weights[i];
                const int bone = part.joints[i][std::size_t(std::ranges::max_element(weights) - weights.begin())];
                const auto segment = std::ranges::find(segments, bone, &Segment::bone);
                if (segment == segments.end()) continue;
                const Vec3 place = part.positions[i] - rig.reference[std::size_t(bone)].position;
                const float along = (place.y - segment->low) / (segment->high - segment->low);
                const int ring = std::clamp(int(along * Rings), 0, Rings - 1);
                float& reach = segment->reach[std::size_t(ring)][std::size_t(SectorOf(place, Sectors)) % Sectors];
                reach = std::max(reach, std::hypot(place.x, place.z));
            }
    for (Segment& segment : segments) {
        for (int i = 0; i < 2; i++) segment.Soften();
        for (const auto& ring : segment.reach)
            segment.widest = std::max(segment.widest, *std::ranges::max_element(ring));
    }
}

bool Girth::Prepare(const std::string& model, const Asset<Render::ModelFile>& file)
{
    if (!file || file->outline) return Engine::Prepare<Girth>(model);
    return Engine::Prepare<Girth>(model, [file] { return Asset<Girth>(Girth(*file, Rig(*file))); });
}

/// Neighbours share what they have, so that a hand glides over the body.
void Girth::Segment::Soften()
{
    const auto before = reach;
    for (std::size_t r = 0; r < Rings; r++)
        for (std::size_t s = 0; s < Sectors; s++) {
            const auto at = [&](std::size_t ring, std::size_t sector) { return before[ring][sector % Sectors]; };
            const float round = (at(r, s + 1) + at(r, s + Sectors - 1)) / 2;
            const float along = (at(r ? r - 1 : 0, s) + at(std::min<std::size_t>(r + 1, Rings - 1), s)) / 2;
            reach[r][s] = std::max(before[r][s], round) / 2 + round / 4 + along / 4;
        }
}

float Girth::Segment::Reach(Vec3 place) const
{
    const float ring = Hold((place.y - low) / (high - low) * Rings - 0.5f, 0, Rings - 1.001f);
    const float sector = SectorOf(place, Sectors) - 0.5f + Sectors;
    const auto r = std::size_t(ring), s = std::size_t(sector);
    const auto across = [&](std::size_t at) {
        return Lerp(reach[at][s % Sectors], reach[at][(s + 1) % Sectors], sector - std::floor(sector));
    };
    return Lerp(across(r), across(r + 1), ring - std::floor(ring));
}

Vec3 Girth::Outside(Side side, Vec3 point, const std::vector<Place>& bones) const
{
    const Vec3 easy = Up * 1.5f + (side == LeftSide ? -Right : Right);    // where hands go that are deep inside
    for (const Segment& segment : segments) {
        const Place& bone = bones[std::size_t(segment.bone)];
        const Vec3 place = Inverse(bone.rotation) * (point - bone.position);
        const float beyond = std::max(segment.low - place.y, place.y - segment.high);
        const float way = std::hypot(place.x, place.z);
        if (beyond >= Ends || way >= segment.widest + Skin) continue;
        const float deep = 1 - way / (segment.Reach(place) + Skin);
        if (deep <= 0) continue;

        const auto flat = [](Vec3 v) { return Normal(Vec3{v.x, 0, v.z}); };
        const Vec3 towards = flat(Lerp(flat(place), flat(Inverse(bone.rotation) * easy), Smooth(deep * 2)));
        const Vec3 surface = towards * (segment.Reach(towards * way + Up * place.y) + Skin) + Up * place.y;
        point += bone.rotation * (surface - place) * Hold01(1 - beyond / Ends);
    }
    return point;
}

}

namespace Engine {

Animation::Girth AssetFile<Animation::Girth>::Read(const std::string& text, const std::string& path)
{
    const auto file = AssetFile<Render::ModelFile>::Read(text, path);
    return {file, Animation::Rig(file)};
}

}
