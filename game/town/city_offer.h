#pragma once

#include "engine/core/world.h"
#include "game/vehicles/vehicle_profile.h"

namespace KelboGame::Town {

/// A vehicle packaged for itself.
struct CityDeliveryModel {
    std::string vehicle;    // its template

    FIELDS(CityDeliveryModel, vehicle)
};

/// Something on sale. What it sells is told by the fields that are set: a vehicle, clothes, or neither: a plot.
struct CityOffer {
    std::string id;    // also of the owned thing in the city's save
    std::string title;
    std::int32_t price = 0;
    std::string vehicleTemplate;
    std::string deliveryResource;    // a CityDeliveryModel, when there is no template
    Engine::Asset<Vehicles::VehicleProfile> deliveryProfile;
    std::string deliveryModelName;
    std::string preview;    // a picture, which only the shop's screen loads
    std::string category;
    std::string outfitId, eyewearId;

    bool HasVehicle() const { return !vehicleTemplate.empty() || !deliveryResource.empty(); }
    bool Wearable() const { return !outfitId.empty() || !eyewearId.empty(); }

    const Engine::Object* LoadVehicle(Engine::World& world) const;    // for World::Copy; none when there is none
    Engine::Asset<Vehicles::VehicleProfile> Profile(Engine::World& world) const;
    std::string ModelName(Engine::World& world) const;

    FIELDS(CityOffer, id, title, price, vehicleTemplate, deliveryResource, deliveryProfile, deliveryModelName, preview,
           category, outfitId, eyewearId)
};

/// Vehicles that the phone calls up by code.
struct CodeShopRides {
    struct Ride {
        std::string id;         // what the phone asks for
        std::string offerId;    // the delivered one is "code-" and this
        std::string title;
        std::string resource;    // a CityDeliveryModel
        bool bike = false;

        FIELDS(Ride, id, offerId, title, resource, bike)
    };
    std::vector<Ride> rides;

    FIELDS(CodeShopRides, rides)
};

}
