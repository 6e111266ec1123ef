#pragma once

#include "game/town/city_point.h"

namespace KelboGame::Town {

/// Which vehicles stand in a showroom, and from where each looks best.
class CityShowroomDisplays final : public Engine::Component {
public:
    struct Exhibit {
        std::string offerId;
        Engine::Ref<Engine::Object> vehicle;
        Engine::Vec3 viewingDirection;    // from it to whoever looks, in this object's space

        FIELDS(Exhibit, offerId, vehicle, viewingDirection)
    };

    // set in the scene
    CityPointKind kind = CityPointKind::Cars;
    std::vector<Exhibit> exhibits;

    struct Display {
        const Engine::Object* vehicle;
        Engine::Vec3 towards;    // whoever looks, in the world
    };
    static std::optional<Display> TryFind(const CityPoint& shop,
                                          const std::string& offerId);    // in the nearest showroom

    FIELDS(CityShowroomDisplays, kind, exhibits)
};

}
