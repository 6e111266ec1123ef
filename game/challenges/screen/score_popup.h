#pragma once

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// A word that bursts onto the screen when something has happened.
class ScorePopup {
public:
    void Build(Engine::Ui::Box& safe);
    void Show(const std::string& word, bool cheerful);
    void Hide();
    void Animate(float seconds);

private:
    Engine::Ref<Engine::Ui::Label> word, shadow;
    float left = 0;    // seconds
};

}
