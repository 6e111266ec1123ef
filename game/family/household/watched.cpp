#include "game/family/household/watched.h"

#include "engine/render/camera.h"

namespace KelboGame::Family {

using Engine::Render::Camera;

bool Watched(Engine::World& world, const Engine::Box& what)
{
    return std::ranges::any_of(Camera::Drawing(world),
                               [&](const Camera* camera) { return camera->Sees().MayShow(what); });
}

}
