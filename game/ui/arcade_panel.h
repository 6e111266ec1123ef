#pragma once

#include "engine/ui/graphic.h"

namespace KelboGame {

/// A panel with cut corners and a thin rim inside its edge.
class ArcadePanel final : public Engine::Ui::Graphic {
public:
    Watched<float> corner{this, 12};    // cut from each side
    Watched<Engine::Colour> edge{this, {0.7f, 0.8f, 0.83f, 0.45f}};

private:
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

}
