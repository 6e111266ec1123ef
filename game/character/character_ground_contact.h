#pragma once

#include "engine/animation/figure.h"
#include "engine/physics/query.h"

namespace KelboGame::Character {

class PavementWalker;
class ThirdPersonMotor;

/// Puts the figure beside it on the ground and tells it what lies under its feet. The capsule glides up a stair as if it
/// were a ramp; people take its steps.
class CharacterGroundContact final : public Engine::Component {
public:
    float maxCorrection = 0.22f;    // metres

    /// Triggers on this layer are the treads of stairs, which only feet meet. They hide the ramp that lies over them.
    static constexpr int TreadLayer = 6;

    float Correction() const { return correction; }    // metres that it stands lower than its capsule

    static constexpr int Order = 200;    // after everybody has walked
    void Created() override;
    void Frame() override;
    void Destroyed() override;

private:
    bool Stands() const;
    Engine::Animation::Ground GroundBelow(Engine::Vec3 point) const;

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<PavementWalker> pedestrian;
    float correction = 0;
    bool hidden = false;

public:
    FIELDS(CharacterGroundContact, maxCorrection, Correction)
};

}
