#include "game/town/city_showroom_displays.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Town {

COMPONENT(CityShowroomDisplays)

std::optional<CityShowroomDisplays::Display> CityShowroomDisplays::TryFind(const CityPoint& shop,
                                                                           const std::string& offerId)
{
    std::optional<Display> found;
    float nearest = INFINITY;
    for (const CityShowroomDisplays* room : shop.world.All<CityShowroomDisplays>()) {
        const float distance = Engine::Distance(room->object.Position(), shop.object.Position());
        if (room->kind != shop.kind || !room->Live() || distance >= nearest) continue;
        for (const Exhibit& exhibit : room->exhibits) {
            if (!exhibit.vehicle || exhibit.offerId != offerId) continue;
            const Engine::Vec3 towards = Normal(room->object.ToWorld().Vector(exhibit.viewingDirection));
            found = {exhibit.vehicle.Get(), towards};
            nearest = distance;
            break;
        }
    }
    return found;
}

}
