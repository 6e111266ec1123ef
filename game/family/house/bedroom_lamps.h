#pragma once

#include "engine/render/interior.h"

namespace KelboGame::Family {

class FamilyLife;

/// The lamps of a room are out while everybody in it sleeps.
class BedroomLamps final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<FamilyLife> life;
    Engine::Ref<Engine::Render::Interior> interior;

    void Frame() override;
    void Disabled() override;

private:
    double nextLook = 0;

public:
    FIELDS(BedroomLamps, life, interior)
};

}
