#pragma once

#include "engine/maths/plane.h"

#include <string>
#include <vector>

namespace Engine {
class World;
}
namespace Engine::Ui {
class Control;
}

namespace KelboGame {

/// What the screen shows now, but eyes can't read at arm's length or thumbs can't press.
class ScreenCheck {
public:
    explicit ScreenCheck(Engine::World& world);

    std::vector<std::string> Faults();

private:
    void Controls();
    Engine::Vec2 Felt(const Engine::Ui::Control& control, Engine::Vec2 middle) const;
    void Texts();
    std::string Millimetres(float pixels) const;

    Engine::World& world;
    const float millimetre;    // in pixels
    std::vector<std::string> faults;
};

}
