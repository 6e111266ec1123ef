#include "game/town/city_point.h"

#include "engine/data/scene_file.h"
#include "game/town/city_wallet.h"
#include "game/vehicles/services/fuel_station.h"

namespace KelboGame::Town {

COMPONENT(CityPoint)

std::vector<const CityOffer*> CityPoint::AllOffers() const
{
    std::vector<const CityOffer*> all;
    for (const auto* list : {&offers, &collectionOnlyVehicles})
        for (const CityOffer& offer : *list) all.push_back(&offer);
    return all;
}

std::vector<const CityOffer*> CityPoint::AvailableOffers(const CityWallet& wallet) const
{
    std::vector<const CityOffer*> available = AllOffers();
    std::erase_if(available,
                  [&](const CityOffer* offer) { return IsCollectionOnly(*offer) && !wallet.Owns(offer->id); });
    return available;
}

bool CityPoint::IsCollectionOnly(const CityOffer& offer) const
{
    return std::ranges::any_of(collectionOnlyVehicles, [&](const CityOffer& known) { return &known == &offer; });
}

bool CityPoint::Contains(Engine::Vec3 position) const
{
    const auto* station = kind == CityPointKind::Fuel ? object.Get<Vehicles::FuelStation>() : nullptr;
    return station ? station->Contains(position) : Engine::Distance(object.Position(), position) < radius;
}

}
