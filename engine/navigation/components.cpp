#include "engine/data/scene_file.h"
#include "engine/navigation/navigation.h"
#include "engine/navigation/walkable.h"

namespace Engine::Navigation {

COMPONENT(Ground)
COMPONENT(Marker)
COMPONENT(Passage)

void Ground::Enabled() { added = Map::Of(world).Add(Load<Walkable>(mesh)); }
void Ground::Disabled() { Map::Of(world).Remove(std::exchange(added, 0)); }

}
