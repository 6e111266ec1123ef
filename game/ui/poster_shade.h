#pragma once

#include "engine/ui/graphic.h"

namespace KelboGame {

/// Fades a picture on the left into dark ink, on which texts stand.
class PosterShade final : public Engine::Ui::Graphic {
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

}
