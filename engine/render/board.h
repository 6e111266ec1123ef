#pragma once

#include "engine/maths/plane.h"
#include "engine/render/texture.h"
#include "engine/render/visible.h"

namespace Engine::Render {

/// A flat picture in the world that shines by itself, such as a screen on a wall; a camera's live picture too. It shows
/// to those who look along its object's z axis.
class Board final : public Visible {
public:
    Vec2 size{1.6f, 0.9f};    // metres, around its object
    TextureRef texture;       // without one nothing is drawn

    Box Bounds() const override { return Engine::Moved({{}, {size.x / 2, size.y / 2, 0}}, object.ToWorld()); }

    FIELDS(Board, size, hidden)
};

}
