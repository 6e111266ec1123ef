#include "game/street/traffic/onlookers.h"

#include "engine/render/camera.h"

namespace KelboGame::Street {

void Onlookers::Look(Engine::World& world)
{
    views.clear();
    for (const Engine::Render::Camera* camera : Engine::Render::Camera::Drawing(world)) views.push_back(camera->Sees());
}

bool Onlookers::See(Engine::Vec3 middle, float half) const
{
    const Engine::Box box{middle, Engine::One * half};
    return std::ranges::any_of(views, [&](const Engine::View& view) { return view.MayShow(box); });
}

}
