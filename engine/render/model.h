#pragma once

#include "engine/render/drawable.h"
#include "engine/render/mesh.h"

#include <optional>

namespace Engine::Render {

/// The meshes of a model file, standing where its object stands. What the file says of its nodes holds: those that give
/// way to plain twins from a distance on, and the lamps among them.
class Model final : public Drawable {
public:
    std::string part;    // one node of the file with all below it, its origin at the object's; empty: everything
    float lamps = 1;     // how bright its lamps, shades and screens burn
    float shades = 0;    // how much it darkens the ground below it, for what moves: 0 to 1
    std::optional<Place> ground;        // where that is; none: at its own origin, and level with it
    std::vector<NodeChange> changes;    // one for each node; pictures take them over all at once, some frames later

    // A coarse model that stands for a finer one from so many metres on; between both there is never a gap.
    Ref<Model> insteadOf;
    float beyond = 0;
    bool inOpenings =
        false;    // it hangs in those of a building, for those outside who can't look into the room behind

    int lightmap = -1;                           // in Lightmaps; -1: none
    Vec2 lightmapScale{1, 1}, lightmapOffset;    // of the piece of it that is his own

    Box Bounds() const override;
    const Box& Size() const;                      // in its own axes
    MeshRef Bent(std::string_view node) const;    // by `changes`; none: it is as in the file

private:
    mutable std::string measured;    // model and part whose size is known
    mutable Box size;

public:
    FIELDS(Model, model, part, changes, hidden, castsShadow, lamps, shades, insteadOf, beyond, inOpenings, lightmap,
           lightmapScale, lightmapOffset)
};

}
