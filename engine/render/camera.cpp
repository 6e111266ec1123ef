#include "engine/render/camera.h"

#include "engine/data/scene_file.h"
#include "engine/render/stage.h"

namespace Engine::Render {

COMPONENT(Camera)

void Camera::CopyFrom(const Camera& other)
{
    fieldOfView = other.fieldOfView, closest = other.closest, farthest = other.farthest;
    depth = other.depth, layers = other.layers, target = other.target;
    graded = other.graded, vignette = other.vignette, clear = other.clear;
}

Camera* Camera::Main(World& world)
{
    Camera* main = nullptr;
    for (Camera* camera : world.All<Camera>())
        if (camera->Live() && !camera->target && (!main || camera->depth > main->depth)) main = camera;
    return main;
}

std::vector<Camera*> Camera::Drawing(World& world)
{
    std::vector<Camera*> cameras = world.All<Camera>();
    std::erase_if(cameras, [](const Camera* camera) { return !camera->Live() || !camera->target; });
    std::stable_sort(cameras.begin(), cameras.end(),
                     [](const Camera* a, const Camera* b) { return a->depth < b->depth; });
    if (Camera* main = Main(world)) cameras.push_back(main);
    return cameras;
}

std::vector<Vec3> Camera::Eyes(World& world)
{
    std::vector<Vec3> eyes;
    for (const Camera* camera : Drawing(world)) eyes.push_back(camera->object.Position());
    return eyes;
}

float Camera::Aspect() const
{
    const Vec2 size = target ? Vec2{float(target->Width()), float(target->Height())} : Picture::Of(world).Size();
    return size.x / std::max(size.y, 1.f);
}

Finish Camera::Shown() const
{
    Finish finish = graded ? Grading::At(world, object.Position()) : Finish{};
    finish.vignette *= vignette;
    finish.clear = clear;
    return finish;
}

bool Camera::Draw()
{
    assert(target && target->kind == Texture::Kind::Live);
    const Picture& picture = Picture::Of(world);
    if (picture.stage) picture.stage->DrawTarget(*this, picture.figures);
    return picture.IsOpen();
}

SnapshotRef Camera::Read()
{
    assert(target && target->kind == Texture::Kind::Live);
    const Picture& picture = Picture::Of(world);
    return picture.stage ? picture.stage->Read(*this, picture.figures) : nullptr;
}

SnapshotRef Camera::ReadNow()
{
    SnapshotRef snapshot = Read();
    if (snapshot) Wait(*snapshot);
    return snapshot;
}

void Camera::Wait(const Snapshot& read) const { Picture::Of(world).stage->Wait(read); }

View Camera::Sees() const { return {object.WorldPlace(), fieldOfView, Aspect(), closest, farthest}; }

Vec3 Camera::ToView(Vec3 point) const
{
    const Vec3 ahead = object.DirectionToLocal(point - object.Position());
    const float up = std::tan(fieldOfView / DegreesPerRadian / 2) * std::max(std::fabs(ahead.z), 1e-6f);
    return {0.5f + ahead.x / (2 * up * Aspect()), 0.5f + ahead.y / (2 * up), ahead.z};
}

Vec3 Camera::FromView(Vec3 seen) const
{
    const float up = 2 * std::tan(fieldOfView / DegreesPerRadian / 2) * seen.z;
    return object.Position() + object.Rotation() * Vec3{(seen.x - 0.5f) * up * Aspect(), (seen.y - 0.5f) * up, seen.z};
}

}
