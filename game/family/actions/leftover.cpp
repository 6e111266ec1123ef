#include "game/family/actions/leftover.h"

#include "engine/data/scene_file.h"
#include "game/family/household/watched.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(Leftover)

void Leftover::Leave(Object& thing, double seconds)
{
    auto& left = thing.Add<Leftover>();
    left.until = left.Clock().Now() + seconds;
}

void Leftover::Frame()
{
    constexpr float Size = 0.2f;    // metres
    if (Clock().Now() >= until && !Watched(world, {object.Position(), One * Size})) Destroy(Ref(object));
}

}
