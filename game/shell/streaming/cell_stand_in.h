#pragma once

#include "engine/core/component.h"

namespace Engine::Render {
class Model;
}

namespace KelboGame::Streaming {

/// On the coarse look of a cell, which the player's own scene holds: it shows until the cell itself can be seen.
class CellStandIn final : public Engine::Component {
public:
    // set in the scene
    std::string cell;    // "scenes/Town/Market"

    void LateFrame() override;

private:
    Engine::Ref<Engine::Render::Model> real;    // the look of the cell while its scene is open

public:
    FIELDS(CellStandIn, cell)
};

}
