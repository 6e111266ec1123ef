#pragma once

#include "engine/core/component.h"

namespace KelboGame::Street {

/// The cameras that draw the town, the phone's too. Whoever comes and goes does so where none of them looks.
class Onlookers {
public:
    void Look(Engine::World& world);                    // anew, before the first question
    bool See(Engine::Vec3 middle, float half) const;    // a cube round it

private:
    std::vector<Engine::View> views;
};

}
