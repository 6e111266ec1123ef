#include "engine/render/made_model.h"

#include "engine/data/scene_file.h"

namespace Engine::Render {

COMPONENT(MadeModel)

Box MadeModel::Bounds() const { return Engine::Moved(mesh ? mesh->Bounds() : Box{}, object.ToWorld()); }

const ModelFile* MadeModel::File() const
{
    if (!mesh || film) return nullptr;
    if (file && file->materials.size() == mesh->Parts()) return file.Get();
    ModelFile plain;
    plain.outline = true;
    plain.materials.resize(mesh->Parts());
    for (ModelFile::Material& material : plain.materials) material.metal = 0;
    file = Asset<ModelFile>(std::move(plain));
    materials.clear();
    return file.Get();
}

}
