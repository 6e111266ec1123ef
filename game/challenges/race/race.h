#pragma once

#include "game/challenges/challenge.h"
#include "game/challenges/race/circuit_opponent.h"
#include "game/character/moment.h"

namespace KelboGame::Challenges {

/// Three laps against one rival, from a standing start.
class Race final : public Challenge {
public:
    static constexpr float Countdown = 3, Longest = 600;    // seconds

    /// Nobody else's car stands where the two begin.
    static bool GridFree(const ActivityPoint& spot, const Vehicles::CityVehicle& car);

    explicit Race(Round& round);
    void Tick(float seconds) override;
    void After(float seconds) override;

private:
    struct Grid {    // what both wait for, and its end lets go of
        Grid(Vehicles::CityVehicle& car, Character::PlayerControls& player)
            : brake(car, "on the grid"), player(player, Character::TakenOver::Input | Character::TakenOver::Camera)
        {}
        Vehicles::BrakeHold brake;
        Character::TakenOver player;
        float left = Countdown;
    };
    void LineUp();
    void SeatRival();
    void PaintRival();
    void SetGates();
    void Go();
    void Judge();
    void ShowGrid();

    Round& round;
    const Engine::Place line;    // looking along the road
    Engine::Ref<CircuitOpponent> rival;
    std::optional<CircuitProgress> player, opponent;
    std::optional<Grid> grid;    // none: they race
    bool painted = false;        // the rival's car, once it is read
};

}
