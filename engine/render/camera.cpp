#include "engine/render/camera.h"

#include "engine/data/scene_file.h"
#include "engine/render/picture.h"

namespace Engine::Render {

COMPONENT(Camera)

Camera* Camera::Main(World& world)
{
    Camera* main = nullptr;
    for (Camera* camera : world.All<Camera>())
        if (camera->Live() && (!main || camera->depth > main->depth)) main = camera;
    return main;
}

float Camera::Aspect() const
{
    const Vec2 size = Picture::Of(world).Size();
    return size.x / std::max(size.y, 1.f);
}

View Camera::Sees() const { return {object.WorldPlace(), fieldOfView, Aspect(), closest, farthest}; }

Vec3 Camera::ToView(Vec3 point) const
{
    const Vec3 ahead = object.DirectionToLocal(point - object.Position());
    const float up = std::tan(fieldOfView / DegreesPerRadian / 2) * std::max(std::fabs(ahead.z), 1e-6f);
    return {0.5f + ahead.x / (2 * up * Aspect()), 0.5f + ahead.y / (2 * up), ahead.z};
}

}
