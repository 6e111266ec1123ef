#pragma once

#include "engine/core/component.h"

namespace KelboGame::Vehicles {

/// Spreads how far a motorcycle's wheels turned in a physics step over the pictures until the next one.
class BikeWheelRoll final : public Engine::Component {
public:
    void Initialize(Engine::Object& front, Engine::Object& rear);
    void Advance(Engine::Vec2 degrees);    // front and rear, in each physics step
    void Settle();                         // shows at once how far they are

    static constexpr bool OnePerObject = true;
    void LateFrame() override;

private:
    struct Wheel {
        Engine::Ref<Engine::Object> shown;
        Engine::Quat rest;
        float previous = 0, current = 0;    // degrees, before and after the latest step
    };
    void Render(float share);

    Wheel wheels[2];

public:
    FIELDS(BikeWheelRoll)
};

}
