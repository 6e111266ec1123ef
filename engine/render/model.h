#pragma once

#include "engine/render/drawable.h"

namespace Engine::Render {

/// The meshes of a model file, standing where its object stands. What the file says of its nodes holds: those to be
/// hidden from a distance on, their plain twins, and the lamps among them.
class Model final : public Drawable {
public:
    std::string part;    // one node of the file with all below it, its origin at the object's; empty: everything
    float lamps = 1;     // how bright its lamps, shades and screens burn

    Box Bounds() const override;

    FIELDS(Model, model, part, hidden, castsShadow, lamps)
};

}
