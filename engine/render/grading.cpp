#include "engine/render/grading.h"

#include "engine/data/scene_file.h"
#include "engine/maths/bounds.h"

namespace Engine::Render {

COMPONENT(Grading)

Finish Grading::At(World& world, Vec3 eye)
{
    std::vector<Grading*> all = world.All<Grading>();
    std::erase_if(all, [&](const Grading* g) {
        return !g->Live() || (!g->everywhere && !Box{{}, g->half}.Contains(g->object.PointToLocal(eye)));
    });
    std::stable_sort(all.begin(), all.end(),
                     [](const Grading* a, const Grading* b) { return a->priority < b->priority; });
    Finish finish;
    for (const Grading* g : all)
        for (const auto& [to, part] : {std::pair{&finish.exposure, &g->exposure},
                                       {&finish.contrast, &g->contrast},
                                       {&finish.saturation, &g->saturation},
                                       {&finish.warmth, &g->warmth},
                                       {&finish.vignette, &g->vignette}})
            if (part->set) *to = part->value;
    return finish;
}

}
