#pragma once

#include "game/challenges/race/circuit_progress.h"
#include "game/character/player_controls.h"
#include "game/vehicles/brake_hold.h"

#include <optional>

namespace KelboGame::Challenges {

/// Drives the rival's car round the circuit: looks ahead, slows down for bends, overtakes, and backs out when stuck.
class CircuitOpponent final : public Engine::Component {
public:
    float maxSpeed = 47;    // km/h, on the straights

    void Race(const CircuitProgress& progress);    // which must outlive the race
    void Stop();

    using Needs = Engine::Types<Vehicles::CityVehicle>;
    static constexpr int Order = -70;    // before its car
    void Created() override;
    void PhysicsStep() override;

private:
    struct Course {    // of the road at the next gate
        Engine::Vec3 forward, side;
        float bend = 0;    // degrees to the gate after that
    };
    Course Ahead() const;
    Engine::Vec3 Aim() const;
    void LookForOthers(const Course& course);
    Engine::Vec3 Overtake(Engine::Vec3 aim, const Course& course, float seconds);
    void Drive(Engine::Vec3 aim, float bend, float seconds);
    bool BacksOut(float seconds);
    void Brake(bool on);

    Engine::Ref<Vehicles::CityVehicle> car;
    const CircuitProgress* progress = nullptr;    // none: it waits
    std::optional<Vehicles::BrakeHold> brake;

    Engine::Ref<Vehicles::CityVehicle> blocker;    // that it overtakes
    float passing = 0;                             // metres to the right of its line
    float blocked = 0, reverses = 0;               // seconds that it has hardly moved; that it still backs out

public:
    FIELDS(CircuitOpponent, maxSpeed)
};

}
