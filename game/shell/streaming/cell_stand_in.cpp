#include "game/shell/streaming/cell_stand_in.h"

#include "engine/data/scene_file.h"
#include "engine/render/model.h"

using Engine::Render::Model;

namespace KelboGame::Streaming {

COMPONENT(CellStandIn)

void CellStandIn::LateFrame()
{
    Model* own = object.Get<Model>();
    if (!own) return;
    if (!real) {
        own->hidden = false;
        if (const Engine::Scene* scene = world.scenes.At(cell))
            for (const auto& root : scene->Roots())
                if (Model* model = root->Below<Model>()) real = model;
    }
    if (real && real->Seen()) own->hidden = true;    // it is read and drawn some frames after its scene has opened
}

}
