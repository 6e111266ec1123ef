#pragma once

#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// A flag on the screen, over the gate that comes next; at the edge when that lies aside.
class NextGate {
public:
    void Build(Engine::Ui::Box& safe);
    void Follow(std::optional<Engine::Vec3> gate);    // none: hidden

private:
    Engine::Ref<Engine::Ui::Box> marker;
};

}
