#pragma once

#include "engine/animation/figure.h"
#include "game/character/busy_hands.h"

#include <optional>

namespace KelboGame::Festival {

/// What somebody sets down: a small thing hangs from his right hand, a wide one is between both, a long one unrolls on the
/// ground. It stands beside his figure, whose clip bends down to the spot.
class CarriedFirework final : public Engine::Component, public Character::BusyHands {
public:
    static constexpr float Seconds = 1.45f;    // until he stands upright again

    /// It stands where it shall stand. `spot` is the ground below its middle, the size is as he sees it.
    void Take(Engine::Object& thing, Engine::Vec3 spot, Engine::Vec3 size);
    void LetGo();    // it stands there
    bool Busy() const override { return load.has_value(); }

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Frame() override;
    void Pose(int) override;
    void LateFrame() override;
    void Disabled() override { LetGo(); }

private:
    struct Load {
        Engine::Ref<Engine::Object> thing;
        Engine::Vec3 there, scale;    // of the thing, as it will stand
        Engine::Vec3 spot, size;
        float seconds = 0;

        bool Wide() const;
        bool Long() const;
        float Grip() const;    // metres above its foot, where one hand holds it
        float Share(float from, float to) const;
    };
    Engine::Vec3 Between() const;    // both hands: the foot of what they hold
    void HoldWithBoth(float weight);

    std::optional<Load> load;

public:
    FIELDS(CarriedFirework, Busy)
};

}
