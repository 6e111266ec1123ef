#pragma once

#include "engine/ui/label.h"
#include "engine/ui/picture.h"

#include <array>

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

class VehicleSpeedometer;

/// What a driver reads: the dial, his speed and gear, how the vehicle is, and its fuel.
class VehicleInstruments {
public:
    static constexpr Engine::Vec2 Size{444, 112};

    void Build(Engine::Ui::Box& parent, bool onPhone);
    void Stand(Engine::Vec2 at, float scale);    // from the parent's lower left corner
    void Show(const Vehicles::CityVehicle& vehicle, double now);

private:
    void BuildDial(Engine::Vec2 at, float scale);
    void BuildFuel(Engine::Vec2 at, float width);
    void ShowDial(const Vehicles::CityVehicle& vehicle);
    void ShowCondition(const Vehicles::CityVehicle& vehicle);
    void ShowFuel(const Vehicles::CityVehicle& vehicle);

    using Text = Engine::Ref<Engine::Ui::Label>;
    Engine::Ref<Engine::Ui::Box> all;
    Engine::Ref<VehicleSpeedometer> dial;
    Text speed, gear, rpm, name, condition, fuel;
    Engine::Ref<Engine::Ui::Picture> fuelFill;
    std::array<Text, 5> numbers;    // on the dial
    float limit = 0;                // that they show, km/h
    double next = 0;                // when the texts are written again: nobody reads faster
};

}
