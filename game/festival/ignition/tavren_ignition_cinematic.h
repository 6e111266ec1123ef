#pragma once

#include "engine/animation/figure.h"
#include "engine/particles/emitter.h"
#include "game/character/busy_hands.h"
#include "game/festival/ignition/held_lighter.h"
#include "game/festival/ignition/ignition_shot.h"

#include <functional>
#include <optional>

namespace KelboGame::Character {
class ThirdPersonMotor;
}

namespace KelboGame::Festival {

/// Two seconds in which Tavren goes down on a knee before a firework, lights its fuse and steps back. It stands beside his
/// figure; coins, crackers and the firework itself are up to whoever begins it.
class TavrenIgnitionCinematic final : public Engine::Component, public Character::BusyHands {
public:
    // set in the scene
    Engine::Ref<HeldLighter> lighter;
    Engine::Ref<Engine::Particles::Emitter> ember;    // the fuse's end, until it burns by itself
    float Duration = 2;                               // seconds, from 1.8 to 2

    bool PreparationActive = false;    // he is brought to the fuse; set by whoever does, until all is over
    float FireHeight = 0.35f;          // metres above the ground: of what one will want to see when it burns

    bool SettledStanceReady() const;    // he has been brought there and stands still

    /// False: nothing has changed, and nobody will be called. `ignited` comes when the fuse has caught fire; `finished` at
    /// the end, however it comes, and says whether it has.
    bool Begin(Engine::Vec3 fuse, int variant, std::function<void()> ignited, std::function<void(bool)> finished);
    void Cancel() { Finish(); }
    bool Busy() const override { return run.has_value(); }
    float IgnitionContactError() const { return contactError; }    // metres between flame and fuse, in the last run

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Pose(int) override;
    void LateFrame() override;
    void Paused(bool on) override;
    void Disabled() override;

private:
    struct Run {
        Engine::Vec3 fuse, facing;
        float length = 0, elapsed = 0;    // seconds
        float back = 0;                   // metres that he has stepped
        bool touched = false, lit = false, leaves = false;
        std::function<void()> ignited;
        std::function<void(bool)> finished;

        float Share() const { return Engine::Hold01(elapsed / length); }
    };
    void TakeLighter(bool on);
    float Reaches() const;    // 0 to 1: his hand, for the fuse
    Engine::Place Aim() const;
    void StepBack();
    void Finish();

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Character::ThirdPersonMotor> motor;
    std::optional<Run> run;
    std::optional<IgnitionShot> shot;
    float grip = 0;    // of his hand round the lighter
    float contactError = INFINITY;

public:
    FIELDS(TavrenIgnitionCinematic, lighter, ember, Duration, PreparationActive, SettledStanceReady, Busy,
           IgnitionContactError)
};

}
