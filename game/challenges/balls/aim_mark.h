#pragma once

#include "engine/ui/box.h"

#include <optional>

namespace KelboGame::Challenges {

/// A cross where the ball would go, from his aiming until it leaves him.
class AimMark {
public:
    void Build(Engine::Ui::Box& court);
    void Follow(std::optional<Engine::Vec3> target);    // in the world; none: hidden

private:
    Engine::Ref<Engine::Ui::Box> mark;
};

}
