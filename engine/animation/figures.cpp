#include "engine/animation/figures.h"

#include "engine/animation/figure.h"
#include "engine/core/log.h"

namespace Engine::Animation {

void Figures::Animate()
{
    std::erase_if(all, [](const Ref<Figure>& figure) { return !figure; });
    for (std::size_t i = 0; i < all.size(); i++)    // by number: Pose hooks may bring in new ones
        if (Figure* figure = all[i].Get(); figure && figure->Live()) figure->Animate(world.clock.Delta());
}

}
