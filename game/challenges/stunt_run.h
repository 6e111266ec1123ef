#pragma once

#include "game/challenges/challenge.h"

namespace KelboGame::Challenges {

/// Two minutes for all coins of the yard.
class StuntRun final : public Challenge {
public:
    static constexpr float Lasts = 120;     // seconds
    static constexpr float Reach = 2.2f;    // metres from the car's way to a coin

    explicit StuntRun(Round& round);
    void Tick(float seconds) override;
    void After(float seconds) override;

private:
    struct Pickup {
        Engine::Vec3 at;
        Engine::Ref<Engine::Object> coin;
        bool taken = false;
        float gone = 0;    // share of its way up and out of sight
    };
    void Collect(Engine::Vec3 from, Engine::Vec3 to);

    Round& round;
    std::vector<Pickup> pickups;
    std::size_t collected = 0;
    Engine::Vec3 before;    // where the car was a frame ago
};

}
