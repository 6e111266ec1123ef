#pragma once

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// What came of a challenge, and the coins for it.
class ResultCard {
public:
    void Build(Engine::Ui::Box& safe, std::function<void()> doubleReward, std::function<void()> proceed);
    void Show(const std::string& title, std::int32_t coins, bool bonus);    // bonus: an advertisement doubles them
    void Hide();

private:
    Engine::Ref<Engine::Ui::Box> card;
    Engine::Ref<Engine::Ui::Label> title, reward;
    Engine::Ref<Engine::Ui::Button> bonus, proceed;
    bool steered = false;    // by keys or gamepad: he sees where he is
};

}
