#pragma once

#include "engine/animation/figure.h"
#include "game/character/busy_hands.h"

#include <functional>
#include <optional>

namespace KelboGame::Festival {

/// Two seconds in which Tavren squats down to a firework and lights its fuse. It stands beside his figure; coins, crackers
/// and the firework itself are up to whoever begins it.
class TavrenIgnitionCinematic final : public Engine::Component, public Character::BusyHands {
public:
    // set in the scene
    float Duration = 2;    // seconds, from 1.8 to 2

    bool PreparationActive = false;    // set by whoever brings him to the fuse, until all is over

    bool SettledStanceReady() const;    // he has been brought there and stands still

    /// False: nothing has changed, and nobody will be called. `ignited` comes when the fuse has caught fire; `finished` at
    /// the end, however it comes, and says whether it has.
    bool Begin(Engine::Vec3 fuse, int variant, std::function<void()> ignited, std::function<void(bool)> finished);
    void Cancel() { Finish(); }
    bool Busy() const override { return run.has_value(); }

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Paused(bool on) override;
    void Disabled() override { Finish(); }

private:
    struct Run {
        Engine::Vec3 fuse;
        int variant = 0;
        float length = 0, elapsed = 0;    // seconds
        bool lit = false, leaves = false;
        std::function<void()> ignited;
        std::function<void(bool)> finished;
    };
    void Finish();

    Engine::Ref<Engine::Animation::Figure> figure;
    std::optional<Run> run;

public:
    FIELDS(TavrenIgnitionCinematic, Duration, PreparationActive, SettledStanceReady, Busy)
};

}
