#include "game/town/city_showroom_lighting.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityShowroomLighting)

bool CityShowroomLighting::NeedsExtendedShadows(World& world, Vec3 position)
{
    return std::ranges::any_of(world.All<CityShowroomLighting>(), [&](const CityShowroomLighting* room) {
        const Box grown{room->interior.centre, room->interior.half + One};
        return room->Live() && grown.Contains(room->object.PointToLocal(position));
    });
}

}
