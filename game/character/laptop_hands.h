#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Character {

class LaptopStation;

/// Beside the figure of whoever can sit at the laptop: his hands type on it, and he looks at its screen.
class LaptopHands final : public Engine::Component {
public:
    Engine::Ref<LaptopStation> station;    // where he sits; set by it

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Pose(int layer) override;

private:
    void SitOnChair(Engine::Animation::Figure& figure) const;
    void PlaceHand(Engine::Animation::Figure& figure, Engine::Animation::Side side) const;
    void Type(Engine::Animation::Figure& figure, Engine::Animation::Side side) const;
};

}
