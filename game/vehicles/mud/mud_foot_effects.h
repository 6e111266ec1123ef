#pragma once

#include "engine/particles/emitter.h"

namespace KelboGame::Character {
class ThirdPersonMotor;
}

namespace KelboGame::Vehicles {

/// Footprints and splashes of whoever walks through the mud before the house: of the player, on whose object this stands.
class MudFootEffects final : public Engine::Component {
public:
    static constexpr float PrintLife = 9;    // seconds

    using Needs = Engine::Types<Character::ThirdPersonMotor>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

private:
    Engine::Particles::Emitter& Build(const char* name, const char* film, int budget);
    void Step(Engine::Vec3 way);
    void Print(Engine::Vec3 foot, Engine::Vec3 way, float softness);
    void Splash(Engine::Vec3 foot, Engine::Vec3 way, float softness);

    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Engine::Particles::Emitter> splash, prints;
    Engine::Vec3 lastStep;
    bool leftFoot = false;
    bool armed = false;    // lastStep counts: he has been on his feet since

public:
    FIELDS(MudFootEffects)
};

}
