#include "engine/physics/body.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/town/delivery_space.h"
#include "game/town/owned/own_vehicles.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

/// Vehicles that the phone calls up. Nothing of them is saved.
namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Vehicles::CityVehicle;

namespace {

struct CodeVehicle {
    const char *id, *resource, *name;
    bool bike;
};
constexpr CodeVehicle CodeVehicles[] = {{"varnok_2000", "CodeVehicles/Varnok2000", "Varnok 2000cc", true},
                                        {"rocket_roadster", "CodeVehicles/RocketRoadster", "Rocket Roadster", false},
                                        {"raijin_hx", "CodeVehicles/RaijinHX", "Kazeki Raijin HX", true},
                                        {"raijin_kr10", "CodeVehicles/RaijinKR10", "Kazeki Raijin KR-10", true}};
constexpr const char* Catalogues[] = {"CodeVehicles/ShopRides", "CodeVehicles/PackRides"};

constexpr float DeliveryDirections[] = {0, 45, -45, 90, -90, 135, -135, 180};    // degrees from where he looks
constexpr float BikeAhead = 2.65f, CarAhead = 3.35f;                             // metres
constexpr float HighestStep = 0.7f, WheelStep = 0.22f;                           // metres
constexpr Busy Elsewhere = Busy::Recovery | Busy::Activity | Busy::Map | Busy::Shop | Busy::Driving | Busy::PetTalk;

/// None for what the game doesn't have yet.
const Object* ModelAt(World& world, const std::string& resource)
{
    const auto delivery =
        IsThere<CityDeliveryModel>(resource) ? Load<CityDeliveryModel>(resource) : Asset<CityDeliveryModel>();
    return delivery && world.scenes.CanOpen(delivery->vehicle) ? &world.scenes.Template(delivery->vehicle) : nullptr;
}

bool Rolls(const Object* model, bool bike)
{
    const auto* vehicle = model ? model->Get<CityVehicle>() : nullptr;
    return vehicle && vehicle->Feet().size() == (bike ? 2 : 4) && bool(model->Get<Vehicles::BikeRide>()) == bike;
}

bool InUse(const Ref<CityVehicle>& car) { return car && (car->driver || car->SpeedKph() > CityCommerce::SlowKph); }

std::optional<CodeShopRides::Ride> FindCodeRide(const std::string& id)
{
    for (const char* catalogue : Catalogues) {
        const auto listed = Load<CodeShopRides>(catalogue);
        if (!listed) continue;
        const auto found = std::ranges::find(listed->rides, id, &CodeShopRides::Ride::id);
        if (found != listed->rides.end()) return *found;
    }
    return {};
}

}

VehicleDelivery::Answer OwnVehicles::TrySpawnCodeVehicle(const std::string& number)
{
    if (number == "71537153") return TrySpawnCodeVehicleById("varnok_2000");
    if (number == "86498649") return TrySpawnCodeVehicleById("rocket_roadster");
    return {false, "Vehicle code is unavailable."};
}

VehicleDelivery::Answer OwnVehicles::TrySpawnCodeVehicleById(const std::string& id)
{
    for (std::size_t i = 0; i < std::size(CodeVehicles); i++) {
        const CodeVehicle& known = CodeVehicles[i];
        if (id == known.id)
            return DeliverCodeVehicle(called[i], ModelAt(world, known.resource), known.name, known.bike);
    }
    if (const auto ride = FindCodeRide(id)) return DeliverShopRide(*ride);
    return {false, "Update Kelbo Ji to get this vehicle."};
}

bool OwnVehicles::KnowsCodeVehicle(const std::string& id)
{
    return std::ranges::any_of(CodeVehicles, [&](const CodeVehicle& known) { return id == known.id; }) ||
           FindCodeRide(id);
}

/// They all share one place: a new one sends the last one away.
VehicleDelivery::Answer OwnVehicles::DeliverShopRide(const CodeShopRides::Ride& ride)
{
    Ref<Vehicle>& own = called.back();
    const bool same = codeShopRideId == ride.id;
    if (!same && InUse(own))
        return {false, std::string("Park the ") + (own->bike ? "bike" : "car") + " you called before calling another."};
    Ref<Vehicle> slot = same ? own : Ref<Vehicle>();
    Answer answer = DeliverCodeVehicle(slot, ModelAt(world, ride.resource), ride.title, ride.bike);
    if (!answer.delivered || slot == own) return answer;
    if (own) Remove(*own);
    own = slot;
    own->offerId = "code-" + ride.offerId;
    codeShopRideId = ride.id;
    return answer;
}

VehicleDelivery::Answer OwnVehicles::DeliverCodeVehicle(Ref<Vehicle>& slot, const Object* model,
                                                        const std::string& name, bool bike)
{
    const std::string kind = bike ? "bike" : "car";
    if (!town || !town->Live() || !town->Wallet() || !town->player->Live() ||
        Character::Moment::Of(world).Is(Elsewhere))
        return {false, "Step out onto open ground to spawn the " + kind + "."};
    if (InUse(slot)) return {false, "Let the " + kind + " stop before calling it again."};
    if (slot && slot->Live() && !slot->Tipped() &&
        CityCommerce::VehicleWithinReach(town->player->object.Position(), *slot))
        return {true, name + " is already nearby."};
    if (!Rolls(model, bike)) return {false, name + " is unavailable."};
    const std::optional<Place> spot = CallingSpot(*model, slot.Get(), bike ? BikeAhead : CarAhead);
    if (!spot) return {false, "No clear space nearby. Try again on a wider road."};

    if (slot && slot->Live() && !bike) {
        auto& body = *slot->object.Get<Physics::Body>();
        slot->object.SetPlace(*spot);
        body.SetVelocity({});
        body.SetSpin({});
    } else {
        Vehicle& made = *world.Copy(*model, *spot, &object).Get<Vehicle>();
        made.object.name = model->name;
        if (slot) {
            made.dirt = slot->dirt;
            Remove(*slot);
        }
        slot = made;
    }
    return {true, name + (bike ? " is ready to ride." : " is ready to drive.")};
}

/// Level ground round the player, the nearest to where he looks first. The vehicle looks there, too.
std::optional<Place> OwnVehicles::CallingSpot(const Object& model, const Vehicle* old, float distance) const
{
    const auto* planner = object.Get<Vehicles::VehicleRecoveryPlanner>();
    if (!planner) return {};
    const Vehicle& vehicle = *model.Get<Vehicle>();
    const Vehicle& passes = old ? *old : vehicle;
    const std::vector<Vec3> axles = vehicle.Feet();
    const Vec3 feet = town->player->object.Position();
    const Quat facing = Turn(Heading(town->player->object.Rotation() * Forward), Up);
    for (const float direction : DeliveryDirections) {
        const auto ground = planner->Ground(feet + facing * Turn(direction, Up) * (Forward * distance), passes);
        if (!ground || std::fabs(ground->y - feet.y) > HighestStep) continue;
        const auto carries = [&](Vec3 hub) {
            const auto below = planner->Ground(*ground + facing * Vec3{hub.x, 0, hub.z}, passes);
            return below && std::fabs(below->y - ground->y) <= WheelStep;
        };
        const Place there{*ground, facing};
        if (ClearDelivery(model, there, old ? &old->object : nullptr) && std::ranges::all_of(axles, carries) &&
            TrafficStopsBefore(model, there))
            return there;
    }
    return {};
}

}
