#include "game/town/owned/own_vehicles.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/town/city_commerce.h"
#include "game/town/coming_ground.h"
#include "game/town/parked_two_wheeler.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"

namespace KelboGame::Town {

using namespace Engine;
using Physics::Space;
using Vehicles::CityVehicle;
using Vehicles::CityVehicleState;

COMPONENT(OwnVehicles)

namespace {

constexpr float Above = 0.5f, Deep = 2.5f;    // metres, of the look for ground under a parked car
constexpr float Steepest = 0.55f;             // height of its normal
constexpr float OffTheGround = 0.3f;          // metres of the car's hull that may touch it
constexpr float Presses = 0.05f;              // metres of it in a wall that it was left at

/// How the ground lies under a car. None: it would fall.
std::optional<Vec3> Ground(const CityVehicle& car, Vec3 at)
{
    const auto ground = [&](const Physics::Collider& c) { return !c.Body() && !c.object.IsUnder(car.object); };
    std::array<Physics::Hit, 16> hits;
    const std::size_t count =
        Space::Of(car.world).Rays(at + Up * Above, -Up, Deep, {Physics::AllLayers, false, ground}, hits);
    const auto end = hits.begin() + count;
    const auto found = std::find_if(hits.begin(), end, [](const auto& hit) { return hit.normal.y > Steepest; });
    return found == end ? std::nullopt : std::optional(found->normal);
}

bool Clear(const CityVehicle& car, const Place& at)
{
    if (!car.Hull()) return false;
    const auto [centre, half] = car.HullBox();
    const float top = centre.y + half.y, low = std::max(centre.y - half.y, OffTheGround);
    if (low >= top) return false;
    const Vec3 middle = at.position + at.rotation * Vec3{centre.x, (top + low) / 2, centre.z};
    const Space& space = Space::Of(car.world);
    const auto other = [&](const Physics::Collider& c) {    // neither who gives way nor its own loose bonnet
        return c.Form() != Physics::Shape::Walker && !c.object.Get<ParkedTwoWheeler>() &&
               !c.object.IsUnder(car.object) && !space.Ignored(c, *car.Hull());
    };
    return space.Free(
        Physics::Volume::Box({middle, at.rotation}, {half.x - Presses, (top - low) / 2, half.z - Presses}),
        {Physics::AllLayers, false, other});
}

/// Level, as the save tells it, or leaning as the ground does, such as on the garage's ramp.
std::optional<Place> Standing(const CityVehicle& car, const Place& level)
{
    const std::optional<Vec3> ground = Ground(car, level.position);
    if (!ground) return {};
    const Place leaning{level.position, FromTo(Up, *ground) * level.rotation};
    return Clear(car, level) ? std::optional(level) : Clear(car, leaning) ? std::optional(leaning) : std::nullopt;
}

/// Keeps a car where it is put, until this ends.
struct Hung {
    Hung(Physics::Body* body, std::vector<Ref<CityVehicle>>& list, Ref<CityVehicle> car)
        : body(body), list(list), car(car), before(body->Kinematic())
    {
        body->SetKinematic(true);
        list.push_back(car);
    }
    ~Hung()
    {
        if (body) body->SetKinematic(before);
        std::erase_if(list, [this](const Ref<CityVehicle>& other) { return !other || other == car; });
    }
    Hung(const Hung&) = delete;

    Ref<Physics::Body> body;
    std::vector<Ref<CityVehicle>>& list;
    Ref<CityVehicle> car;
    bool before;
};

}

void OwnVehicles::Started()
{
    town = object.Get<CityCommerce>();
    ground = world.First<ComingGround>();
    if (!town || !town->Wallet()) return;
    RestoreFamilyVehicles();
    RestorePurchasedVehicles();
}

bool OwnVehicles::Has(const CityVehicle& vehicle) const
{
    const auto same = [&](const Ref<Vehicle>& own) { return own.Get() == &vehicle; };
    return std::ranges::any_of(purchased, same) || std::ranges::any_of(called, same) ||
           std::ranges::any_of(familyVehicles, same);
}

CityVehicle* OwnVehicles::Nearest(Vec3 to, const std::function<bool(const Vehicle&)>& fits) const
{
    Vehicle* nearest = nullptr;
    float best = INFINITY;
    for (const auto* list : {&purchased, &called, &familyVehicles})
        for (const Ref<Vehicle>& car : *list) {
            if (!car || !car->Live() || !fits(*car)) continue;
            const float way = Distance(to, car->object.Position());
            if (way < best) best = way, nearest = car.Get();
        }
    return nearest;
}

CityWallet& OwnVehicles::Wallet() const { return *town->Wallet(); }

void OwnVehicles::RestoreFamilyVehicles()
{
    for (const Ref<Vehicle>& car : familyVehicles) {
        if (!car) continue;
        const CityVehicleState& state = Wallet().VehicleState(car->offerId);
        Load(*car, state);
        if (state.hasPosition) Start(Park(car, {state.position, Turn(state.yaw, Up)}));
    }
}

/// The car hangs in its place until the street there has come, perhaps for as long as the player stays away. Where no
/// car could stand it goes home.
Sequence OwnVehicles::Park(Ref<Vehicle> car, Place spot)
{
    const Place home = car->object.WorldPlace();
    auto* body = car->object.Get<Physics::Body>();
    if (!body) co_return;
    const Hung hung(body, hanging, car);
    car->object.SetPlace(spot);
    co_await Until([this, car, at = spot.position] { return !car || !ground || ground->GroundThere(at); });
    if (!car) co_return;
    const std::optional<Place> stands = Standing(*car, spot);
    car->object.SetPlace(stands ? *stands : FreeAtHome(*car, home));
    if (!stands) Wallet().VehicleState(car->offerId).hasPosition = false;
}

/// Another car may have been left in its place.
Place OwnVehicles::FreeAtHome(const Vehicle& car, const Place& home) const
{
    const auto free = [&](const Place& at) { return Clear(car, at); };
    const auto other = std::ranges::find_if(homePurchaseParking, free);
    return free(home) || other == homePurchaseParking.end() ? home : *other;
}

void OwnVehicles::Load(CityVehicle& car, const CityVehicleState& state)
{
    car.condition = state.condition;
    car.dirt = state.dirt;
    if (auto* damage = car.object.Get<Vehicles::VehicleDamage>()) damage->LoadFrom(state);
    car.LoadFuel(&state);
}

CityVehicleState& OwnVehicles::Snapshot(const CityVehicle& car)
{
    CityVehicleState& state = Wallet().VehicleState(car.offerId);
    state.condition = car.condition;
    state.dirt = car.dirt;
    if (const auto* damage = car.object.Get<Vehicles::VehicleDamage>()) damage->SaveTo(state);
    car.SaveFuel(state);
    return state;
}

void OwnVehicles::RecordParking(const CityVehicle& car)
{
    const Vec3 at = car.object.Position();
    if (!Ground(car, at)) return;    // in the air, or on another car
    CityVehicleState& state = Wallet().VehicleState(car.offerId);
    state.hasPosition = true;
    state.position = at;
    state.yaw = Heading(car.object.Rotation() * Forward);
}

void OwnVehicles::Sync()
{
    for (const Ref<Vehicle>& car : familyVehicles)
        if (car && std::ranges::find(hanging, car) == hanging.end()) Snapshot(*car), RecordParking(*car);
    for (const Ref<Vehicle>& car : purchased)
        if (car) Snapshot(*car);
    if (!current) return;
    CitySave& save = Wallet().data;
    save.vehicleId = current->offerId;
    save.vehiclePosition = current->object.Position();
    save.vehicleYaw = Heading(current->object.Rotation() * Forward);
    save.condition = current->condition;
    save.dirt = current->dirt;
}

}
