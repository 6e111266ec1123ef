#include "game/town/city_offer.h"

#include "engine/core/component.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using Engine::Object;

namespace {

/// What can't be read is logged, and sells no vehicle.
const Object* TemplateOf(Engine::World& world, const std::string& name)
{
    const Object* found = nullptr;
    Engine::Log::Guarded(name, [&] { found = &world.scenes.Template(name); });
    return found;
}

}

const Object* CityOffer::LoadVehicle(Engine::World& world) const
{
    if (!vehicleTemplate.empty()) return TemplateOf(world, vehicleTemplate);
    if (deliveryResource.empty()) return nullptr;
    const auto model = Engine::Load<CityDeliveryModel>(deliveryResource);
    return model ? TemplateOf(world, model->vehicle) : nullptr;
}

Engine::Asset<Vehicles::VehicleProfile> CityOffer::Profile(Engine::World& world) const
{
    if (vehicleTemplate.empty()) return deliveryProfile;
    const Object* found = TemplateOf(world, vehicleTemplate);
    const auto* vehicle = found ? found->Get<Vehicles::CityVehicle>() : nullptr;
    return vehicle ? vehicle->profile : Engine::Asset<Vehicles::VehicleProfile>();
}

std::string CityOffer::ModelName(Engine::World& world) const
{
    if (vehicleTemplate.empty()) return deliveryModelName;
    const Object* found = TemplateOf(world, vehicleTemplate);
    return found ? found->name : "";
}

}
