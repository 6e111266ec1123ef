#include "game/street/traffic/onlookers.h"

#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/character/posts.h"

namespace KelboGame::Street {

using namespace Engine;

void Onlookers::Look(World& world)
{
    sights.clear();
    for (const Render::Camera* camera : Render::Camera::Drawing(world))
        sights.push_back({camera->Sees(), camera->object.Position()});
}

bool Onlookers::See(Vec3 middle, float half) const
{
    const Box box{middle, One * half};
    return std::ranges::any_of(sights, [&](const Sight& sight) { return sight.view.MayShow(box); });
}

/// Houses hide what all four corners of its outline lie behind: then no step aside brings it out at once.
bool Onlookers::SeePast(World& world, Vec3 middle, float half) const
{
    const auto stands = [](const Physics::Collider& other) {
        return !other.Body() && !other.object.name.ends_with("window");
    };
    const Physics::Among houses{Physics::WorldLayers & ~(1u << Character::PostLayer), false, stands};
    const Box box{middle, One * half};
    return std::ranges::any_of(sights, [&](const Sight& sight) {
        if (!sight.view.MayShow(box)) return false;
        const Vec3 aside = Normal(Cross(Up, middle - sight.eye)) * half;
        return std::ranges::any_of(std::array{-aside, aside}, [&](Vec3 edge) {
            return std::ranges::any_of(std::array{-half, half}, [&](float height) {
                const Vec3 way = middle + edge + Up * height - sight.eye;
                return !Physics::Space::Of(world).Ray(sight.eye, Normal(way), Length(way), houses);
            });
        });
    });
}

}
