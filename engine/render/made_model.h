#pragma once

#include "engine/render/drawable.h"
#include "engine/render/film.h"
#include "engine/render/mesh.h"

namespace Engine::Render {

/// Shows a mesh that code has made, where its object stands. It is solid and wears a material for each part, or it is
/// a film: marks on a road, a sheet of light.
class MadeModel final : public Drawable {
public:
    MeshRef mesh;             // may be shared: whoever changes it changes all
    Asset<Film> film;         // none: solid
    bool twoSided = false;    // when it is solid

    Box Bounds() const override;
    const ModelFile* File() const override;    // its materials alone, white at first

    FIELDS(MadeModel, mesh, hidden, castsShadow, film, twoSided)
};

}
