#pragma once

#include "engine/core/component.h"
#include "engine/maths/plane.h"
#include "engine/render/texture.h"

namespace Engine::Render {

/// A flat picture in the world that shines by itself, such as a screen on a wall; a camera's live picture too. It shows
/// to those who look along its object's z axis.
class Board final : public Component {
public:
    Vec2 size{1.6f, 0.9f};    // metres, around its object
    TextureRef texture;       // without one nothing is drawn
    bool hidden = false;

    FIELDS(Board, size, hidden)
};

}
