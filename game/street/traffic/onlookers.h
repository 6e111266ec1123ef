#pragma once

#include "engine/core/component.h"

namespace KelboGame::Street {

/// The cameras that draw the town, the phone's too. Whoever comes and goes does so where none of them looks.
class Onlookers {
public:
    void Look(Engine::World& world);                                              // anew, before the first question
    bool See(Engine::Vec3 middle, float half) const;                              // a cube round it
    bool SeePast(Engine::World& world, Engine::Vec3 middle, float half) const;    // the same, but not through houses

private:
    struct Sight {
        Engine::View view;
        Engine::Vec3 eye;
    };
    std::vector<Sight> sights;
};

}
