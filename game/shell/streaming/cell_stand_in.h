#pragma once

#include "engine/core/component.h"

namespace Engine::Render {
class Model;
}

namespace KelboGame::Streaming {

/// On the coarse look of a cell, which the player's own scene holds: it shows while the cell isn't there or is far, as one
/// drawing instead of many that look the same from there.
class CellStandIn final : public Engine::Component {
public:
    // set in the scene
    std::string cell;      // "scenes/Town/Market"
    float beyond = 150;    // metres from the cell

    void LateFrame() override;

private:
    void Find();

    Engine::Ref<Engine::Render::Model> real;    // the "Town" of the cell while its scene is open
    bool read = false;                          // by a worker

public:
    FIELDS(CellStandIn, cell, beyond)
};

}
