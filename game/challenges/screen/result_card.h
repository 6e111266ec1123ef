#pragma once

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// What came of a challenge, and the coins for it.
class ResultCard {
public:
    struct Actions {
        std::function<void()> doubleReward, proceed, leave;
    };
    void Build(Engine::Ui::Box& safe, Actions does);

    /// `bonus`: an advertisement doubles the coins. `unpaid`: they couldn't be saved, so going on may lead nowhere.
    void Show(const std::string& title, std::int32_t coins, bool bonus, bool unpaid);
    void Hide();

private:
    Engine::Ref<Engine::Ui::Box> card;
    Engine::Ref<Engine::Ui::Label> title, reward;
    Engine::Ref<Engine::Ui::Button> bonus, proceed, leave;
    bool steered = false;    // by keys or gamepad: he sees where he is
};

}
