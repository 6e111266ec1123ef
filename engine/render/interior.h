#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/render/rooms.h"

namespace Engine::Render {

/// Tells the picture of a house's rooms: what lies behind walls is not drawn, rooms have their own ambient light, and
/// lamps shine no further than their walls. The house never moves.
class Interior final : public Component {
public:
    Asset<Rooms> rooms;

    FIELDS(Interior, rooms)
};

}
