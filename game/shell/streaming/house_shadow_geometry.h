#pragma once

#include "engine/core/component.h"
#include "engine/render/model.h"

namespace KelboGame::Streaming {

/// What throws large shadows on a house, and what may lie in them.
class HouseShadowGeometry final : public Engine::Component {
public:
    struct Surface {
        Engine::Ref<Engine::Render::Model> renderer;
        Engine::Vec3 a, b, c, d;    // corners in the world; only the side of (b - a) x (c - a) throws a shadow
        bool quad = true;           // without it `d` doesn't count

        FIELDS(Surface, renderer, a, b, c, d, quad)
    };

    // set in the scene
    std::vector<Surface> surfaces;
    std::vector<Engine::Ref<Engine::Render::Model>> casters;

    FIELDS(HouseShadowGeometry, surfaces, casters)
};

}
