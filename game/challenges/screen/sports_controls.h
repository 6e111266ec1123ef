#pragma once

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// For sports that one plays with a button: where to, and when. And whether the phone trembles with it.
class SportsControls {
public:
    void Build(Engine::Ui::Box& safe, std::function<void(float)> aim, std::function<void()> hit);
    void Show(float aim, bool canHit, bool due);    // the button lights up when it is time
    void ShowVibration(bool on);
    void Hide() { panel->SetActive(false); }

private:
    void BuildVibration(Engine::Ui::Box& safe);

    Engine::Ref<Engine::Object> panel, vibration;
    Engine::Ref<Engine::Ui::Slider> aim;
    Engine::Ref<Engine::Ui::Button> hit;
    Engine::Ref<Engine::Ui::Toggle> vibrates;
};

}
