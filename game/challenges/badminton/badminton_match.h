#pragma once

#include "game/challenges/badminton/badminton_court.h"
#include "game/challenges/challenge.h"

namespace KelboGame::Challenges {

/// First to seven, against somebody who plays here every day.
class BadmintonMatch final : public Challenge, BadmintonCourt::Umpire {
public:
    static constexpr float Lasts = 240;                 // seconds
    static constexpr std::int32_t ForEachPoint = 30;    // coins, for who doesn't win

    explicit BadmintonMatch(Round& round);
    ~BadmintonMatch();

    void Tick(float seconds) override;
    bool CanShoot() const override { return !round.result; }
    void Shoot() override;

private:
    void RallyFeedback(bool won, Engine::Vec3 point) override;

    Round& round;
    Engine::Ref<BadmintonCourt> court;
};

}
