#pragma once

#include "engine/core/component.h"

namespace KelboGame::Town {

/// A nozzle that hangs at its pump with its hose. While somebody has both in hand, its object is put away.
class PumpNozzle final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> nozzle;    // as it hangs
    Engine::Vec3 hoseHome;                 // where the hose leaves the pump, in its own space

    FIELDS(PumpNozzle, nozzle, hoseHome)
};

}
