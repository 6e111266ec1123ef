#pragma once

#include "engine/physics/wheel.h"
#include "engine/render/model.h"
#include "game/town/services/stage_hold.h"
#include "game/vehicles/brake_hold.h"

#include <deque>
#include <optional>

namespace KelboGame::Vehicles {
class VehicleLoosePanel;
}

namespace KelboGame::Town {

/// A vehicle that a truck moves: its wheels roll, and it touches nothing. When this ends, it stands where it was left,
/// or as it was found.
class TowedVehicle {
public:
    explicit TowedVehicle(Vehicles::CityVehicle& vehicle);
    ~TowedVehicle();
    TowedVehicle(const TowedVehicle&) = delete;

    void MoveTo(const Engine::Place& place, float overGround, float seconds);    // metres of its origin
    void LeaveAt(const Engine::Place& place) { end = place; }

private:
    struct Wheel {
        Engine::Ref<Engine::Object> shown;
        Engine::Place rest;
        Engine::Ref<Engine::Physics::Wheel> wheel;
        bool steers;
    };
    struct Shade {    // that it throws on the ground
        Engine::Ref<Engine::Render::Model> part;
        float most;
        std::optional<Engine::Place> ground;
    };
    struct Panel {    // a lid or a door that hangs loose: it stays as it hung
        Panel(Vehicles::VehicleLoosePanel& panel, const Vehicles::CityVehicle& vehicle);
        ~Panel();

        Engine::Ref<Vehicles::VehicleLoosePanel> panel;
        const bool flapped;
        const Engine::Place place;    // in the vehicle's space
        StoodStill still;
    };
    void PutDown(const Engine::Place& at);
    void Roll(const Engine::Place& to);
    void Sag(bool hangs, float seconds);
    void ShadeGround(const Engine::Place& at, float overGround);

    Engine::Ref<Vehicles::CityVehicle> vehicle;
    const Engine::Place start;
    std::optional<Engine::Place> end;
    StoodStill still;
    Vehicles::BrakeHold brake;
    const bool wasHeld;
    std::vector<Wheel> wheels;
    std::vector<Shade> shades;
    std::deque<Panel> panels;
    Engine::Place before;
    float spun = 0;    // degrees
};

}
