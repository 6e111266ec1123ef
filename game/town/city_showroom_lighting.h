#pragma once

#include "engine/core/component.h"
#include "engine/maths/bounds.h"

namespace KelboGame::Town {

/// A showroom, as those see it who set the picture's quality. What light people have in there is up to its `Interior`.
class CityShowroomLighting final : public Engine::Component {
public:
    Engine::Box interior;    // set in the scene, in this object's space

    static constexpr bool OnePerObject = true;
    static bool NeedsExtendedShadows(Engine::World& world, Engine::Vec3 position);    // up to a metre before the door

    FIELDS(CityShowroomLighting, interior)
};

}
