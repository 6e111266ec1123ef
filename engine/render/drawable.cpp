#include "engine/render/drawable.h"

#include "engine/data/scene_file.h"
#include "engine/render/body.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/outline.h"
#include "engine/render/picture.h"
#include "engine/render/pieces.h"
#include "engine/render/reading.h"
#include "engine/render/skeleton.h"
#include "engine/render/skin.h"

namespace Engine::Render {

COMPONENT(Model)
COMPONENT(Skin)

namespace {

constexpr float Ankle = 0.15f;          // metres above the ground, at most
constexpr float AroundJoints = 0.3f;    // metres of body and clothes around the joints

float Display(float linear) { return std::pow(std::max(linear, 0.f), 1 / 2.2f); }

std::optional<Box> SizeOf(const ModelFile& file, std::string_view part)
{
    const int top = part.empty() ? -1 : file.Find(part);
    if (top < 0 && !part.empty()) return {};
    const Affine back = top < 0 ? Affine{} : Inverse(file.ToModel(top));
    std::optional<Box> all;
    for (int i = 0; i < int(file.nodes.size()); i++) {
        int above = i;
        while (above != top && above >= 0) above = file.nodes[std::size_t(above)].parent;
        if (above != top || file.nodes[std::size_t(i)].mesh < 0) continue;
        const Box box = Moved(file.meshes[std::size_t(file.nodes[std::size_t(i)].mesh)].size, back * file.ToModel(i));
        all = all ? Joined(*all, box) : box;
    }
    return all;
}

}

MaterialRef MaterialOf(const ModelFile::Material& from)
{
    auto made = std::make_shared<Material>();
    made->name = from.name;
    made->values.Set("_BaseColor",
                     Colour{Display(from.colour.r), Display(from.colour.g), Display(from.colour.b), from.colour.a});
    made->values.Set("_Metallic", from.metal);
    made->values.Set("_Smoothness", 1 - from.roughness);
    return made;
}

const ModelFile* Drawable::File() const
{
    if (fileOf != model) {
        fileOf = model;
        file = model.empty() ? Asset<ModelFile>{} : Load<ModelFile>(model);
        materials.clear();
    }
    return file.Get();
}

/// Of most models only the workers who cut them ever need the corners.
bool Drawable::IsRead() const
{
    if (fileOf == model || model.empty()) return true;
    if (!Prepare<ModelFile>(model, [from = model] { return Asset<ModelFile>(ReadOutline(from)); })) return false;
    File();    // so that it stays
    return true;
}

bool AreRead(const Object& top)
{
    bool all = true;
    for (const auto* drawable : top.AllBelow<Drawable>(true)) all &= drawable->IsRead();    // asks for each
    return all;
}

void Drawable::Moved()
{
    moved = true;
    if (body && !body->late && !Leaving()) body->Wake();
}

void Drawable::Enabled()
{
    if (body && !Leaving()) body->Regroup();
}

void Drawable::Disabled() { Drawable::Enabled(); }

/// A worker draws the outline, and frees the file: both take a while. So it needs to be asked until there is one.
void Drawable::LetGo()
{
    if (!file || file->outline) return;
    Asset<ModelFile> light = Renew(model, file, [whole = file] { return Asset<ModelFile>(whole->Outline()); });
    if (light) Jobs::Run([whole = std::exchange(file, std::move(light))] {});
}

std::span<const MaterialRef> Drawable::Materials() const
{
    if (const ModelFile* of = File())
        for (std::size_t i = materials.size(); i < of->materials.size(); i++)
            materials.push_back(MaterialOf(of->materials[i]));
    return materials;
}

void Drawable::SetMaterials(std::vector<MaterialRef> to)
{
    Materials();
    std::copy_n(to.begin(), std::min(to.size(), materials.size()), materials.begin());
    materialChanges++;
}

bool Visible::Seen() const
{
    const Picture& picture = Picture::Of(world);
    if (picture.IsOpen()) return seenIn && seenIn >= picture.Last().drawn;
    const auto sees = [&](const Camera* camera) { return camera->Sees().MayShow(Bounds()); };
    const std::vector<Camera*> cameras = Live() && !hidden ? Camera::Drawing(world) : std::vector<Camera*>{};
    return std::any_of(cameras.begin(), cameras.end(), sees);
}

Box Model::Bounds() const { return Engine::Moved(Size(), object.ToWorld()); }

const Box& Model::Size() const
{
    const bool same =
        measured.size() == model.size() + 1 + part.size() && measured.starts_with(model) && measured.ends_with(part);
    if (!same) {    // asked so often that nothing is put together for it
        measured = model + "|" + part;
        size = File() ? SizeOf(*File(), part).value_or(Box{}) : Box{};
    }
    return size;
}

MeshRef Model::Bent(std::string_view node) const
{
    const auto change = std::ranges::find(changes, node, &NodeChange::node);
    return change == changes.end() ? nullptr : change->bent;
}

void Skin::Learn() const
{
    if (learned == model) return;
    learned = model;
    shapes = File() ? ShapeNames(*File()) : std::vector<std::string>{};
    weights.assign(shapes.size(), 0);
    rest.clear(), ankles.clear();
    if (!File() || File()->skins.empty()) return;
    const std::vector<int>& joints = File()->skins[0].joints;
    for (const int joint : joints) {
        const Vec3 at = File()->ToModel(joint).origin;
        const int above = File()->nodes[std::size_t(joint)].parent;
        if (at.y < Ankle && above >= 0 && File()->ToModel(above).origin.y > Ankle) ankles.push_back(rest.size());
        rest.push_back(at);
    }
}

std::span<const std::string> Skin::Shapes() const { return Learn(), shapes; }

int Skin::FindShape(std::string_view name) const
{
    Learn();
    const auto fits = [&](const std::string& shape) {
        return shape == name ||
               (shape.ends_with(name) && shape.size() > name.size() && shape[shape.size() - name.size() - 1] == '.');
    };
    const auto found = std::find_if(shapes.begin(), shapes.end(), fits);
    return found == shapes.end() ? -1 : int(found - shapes.begin());
}

float Skin::Weight(int shape) const
{
    Learn();
    return shape >= 0 && shape < int(weights.size()) ? weights[std::size_t(shape)] : 0;
}

void Skin::SetWeight(int shape, float weight)
{
    Learn();
    if (shape >= 0 && shape < int(weights.size())) weights[std::size_t(shape)] = weight;
}

std::vector<Vec3> Skin::Soles() const
{
    Learn();
    Skeleton* skeleton = object.Get<Skeleton>();
    const std::span<const Affine> joints = skeleton ? skeleton->Joints() : std::span<const Affine>{};
    std::vector<Vec3> soles;
    for (const std::size_t i : ankles) {
        const Vec3 ankle = i < joints.size() ? joints[i].Point(rest[i]) : rest[i];
        soles.push_back(object.ToWorld().Point(ankle - Up * rest[i].y));
    }
    return soles;
}

Box Skin::Bounds() const
{
    Learn();
    if (rest.empty()) return Engine::Moved({}, object.ToWorld());
    Skeleton* skeleton = object.Get<Skeleton>();
    const std::span<const Affine> joints = skeleton ? skeleton->Joints() : std::span<const Affine>{};
    Vec3 low = One * 1e6f, high = -low;
    for (std::size_t i = 0; i < rest.size(); i++) {
        const Vec3 at = i < joints.size() ? joints[i].Point(rest[i]) : rest[i];
        low = Least(low, at), high = Most(high, at);
    }
    const Box body = Between(low, high);
    return Engine::Moved({body.centre, body.half + One * AroundJoints}, object.ToWorld());
}

}
