#pragma once

#include "engine/core/component.h"
#include "game/town/city_offer.h"

namespace KelboGame::Town {

class CityWallet;

enum class CityPointKind { Cars, Bikes, Clothing, Plot, Repair, Wash, Fuel };    // the last three are services

/// A shop or a service in town, for whoever stands in it.
class CityPoint final : public Engine::Component {
public:
    // set in the scene
    std::string title;
    CityPointKind kind = CityPointKind::Cars;
    float radius = 3;    // metres
    std::vector<CityOffer> offers;
    std::vector<CityOffer> collectionOnlyVehicles;    // no longer on sale, but owners can still have them delivered
    Engine::Ref<Engine::Object> delivery;             // where and how a bought vehicle is put down
    std::vector<Engine::Vec2> deliveryOverflow;       // other places, in metres to the right and ahead of that one
    Engine::Ref<Engine::Object> ownedBoard;           // shown while the first offer is owned

    std::vector<const CityOffer*> AllOffers() const;
    std::vector<const CityOffer*> AvailableOffers(const CityWallet& wallet) const;
    bool IsCollectionOnly(const CityOffer& offer) const;    // one of this point
    bool Contains(Engine::Vec3 position) const;

    FIELDS(CityPoint, title, kind, radius, offers, collectionOnlyVehicles, delivery, deliveryOverflow, ownedBoard)
};

}
