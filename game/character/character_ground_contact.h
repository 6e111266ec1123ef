#pragma once

#include "engine/animation/figure.h"
#include "engine/physics/query.h"

namespace KelboGame::Town {
class StreetPedestrian;
}

namespace KelboGame::Character {

class ThirdPersonMotor;

/// Tells the figure beside it what lies under its feet. The capsule glides up a stair as if it were a ramp; people take
/// its steps.
class CharacterGroundContact final : public Engine::Component {
public:
    float maxCorrection = 0.4f;    // metres above or below the figure that a foot goes for

    /// Triggers on this layer are the treads of stairs, which only feet meet. They hide the ramp that lies over them.
    static constexpr int TreadLayer = 6;

    void Created() override;
    void Destroyed() override;

private:
    bool Stands() const;
    Engine::Animation::Ground GroundBelow(Engine::Vec3 point) const;

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<Town::StreetPedestrian> pedestrian;

public:
    FIELDS(CharacterGroundContact, maxCorrection)
};

}
