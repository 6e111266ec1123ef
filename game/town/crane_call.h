#pragma once

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"

namespace KelboGame::Town {

/// The button that calls a crane for whoever is stuck. It pops up before him, and goes again by itself.
class CraneCall {
public:
    void Build(Engine::Ui::Box& safe, Engine::Ui::Label& hint, std::function<void()> calls);
    void Show(bool offered);    // in each frame

private:
    Engine::Ref<Engine::Ui::Button> button;
    Engine::Ref<Engine::Ui::Fade> fade;
    double cameAt = 0;    // unscaled time
    bool offers = false;
};

}
