#pragma once

#include "engine/ui/control.h"

namespace KelboGame {

/// Whoever goes through a window with keys or a gamepad sees where he is, also where the window itself leads him on.
/// Fingers see nothing of it.
class FocusRim {
public:
    bool Follow(const Engine::Object& window);    // in each frame; true when it has moved
    Engine::Ui::Control* On() const { return seen.Get(); }

private:
    Engine::Ref<Engine::Ui::Control> seen;
    bool marks = false;
};

}
