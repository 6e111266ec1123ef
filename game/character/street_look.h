#pragma once

#include "engine/core/component.h"

namespace KelboGame::Character {

/// Which clothes, skin and hair one of the street's people has: each of their pictures holds three.
class StreetLook final : public Engine::Component {
public:
    int look = 0;    // set in the scene, or before its first frame
    void Wear(int other);

    void Started() override { Wear(look); }

    FIELDS(StreetLook, look)
};

}
