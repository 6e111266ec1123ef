#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/render/probes.h"

namespace Engine::Render {

/// Tells the picture of a building's rooms: what lies behind walls is not drawn, rooms have their own ambient light, and
/// lamps shine no further than their walls. There may be any number; they come and go, but never move.
class Interior final : public Component {
public:
    Asset<Rooms> rooms;
    Asset<Probes> probes;    // the light in them, and around the building

    std::vector<int> dark;    // rooms whose lamps are out, by their place among `rooms`

    FIELDS(Interior, rooms, probes)
};

}
