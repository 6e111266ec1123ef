#include "game/vehicles/riding/bike_wheel_roll.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Vehicles {

using namespace Engine;

COMPONENT(BikeWheelRoll)

void BikeWheelRoll::Initialize(Object& front, Object& rear)
{
    wheels[0] = {front, front.LocalRotation()};
    wheels[1] = {rear, rear.LocalRotation()};
}

void BikeWheelRoll::Advance(Vec2 degrees)
{
    const auto advance = [](Wheel& wheel, float by) {
        wheel.current += by;
        wheel.current -= 360 * std::floor(wheel.current / 360);
        wheel.previous = wheel.current - by;    // also when that passes a whole turn
    };
    advance(wheels[0], degrees.x), advance(wheels[1], degrees.y);
}

void BikeWheelRoll::Settle()
{
    for (Wheel& wheel : wheels) wheel.previous = wheel.current;
    Render(1);
}

void BikeWheelRoll::LateFrame() { Render(float((Clock().Now() - Clock().Physics()) / Clocks::StepLength)); }

void BikeWheelRoll::Render(float share)
{
    for (const Wheel& wheel : wheels)
        if (wheel.shown)
            wheel.shown->SetLocalRotation(wheel.rest * Turn(Lerp(wheel.previous, wheel.current, share), Right));
}

}
