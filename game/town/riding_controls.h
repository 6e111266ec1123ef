#pragma once

#include "game/town/dashboard_parts.h"

namespace KelboGame::Vehicles {
class CityVehicle;
class MotorcycleExhaustPop;
}

namespace KelboGame::Town {

class VehicleHud;

/// What a rider has on the screen besides his pedals: he lifts the front wheel, burns the rear tyre, and makes the exhaust
/// crack.
class RidingControls {
public:
    void Build(Engine::Ui::Box& safe, Engine::Ui::Label& hint, VehicleHud& hud);
    void Show(const Vehicles::CityVehicle& vehicle, bool deviceOpen);

private:
    struct Held {    // as long as a finger is there
        Engine::Ref<Engine::Ui::Box> box;
        Engine::Ref<Engine::Ui::Picture> icon;

        void Show(bool on, bool lit) const;
    };
    static Held BuildHeld(Engine::Ui::Box& row, VehicleHud& hud, const char* caption, const char* icon, float across,
                          int control);

    Engine::Ref<Engine::Ui::Box> tricks;
    Held wheelie, burnout;
    ChargedButton pop;
    Engine::Ref<Vehicles::MotorcycleExhaustPop> exhaust;    // of the vehicle that shows
};

}
