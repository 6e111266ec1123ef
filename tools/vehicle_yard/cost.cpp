#include "tools/vehicle_yard/cost.h"

#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "game/vehicles/vehicle_cabin.h"
#include "game/vehicles/vehicle_occupant_pose.h"

#include <chrono>
#include <cstdio>

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Vehicles;

namespace {

void Run(
    World& world, const char* what, int steps, const std::function<void(int)>& before = [](int) {})
{
    double spent = 0;
    for (int i = 0; i < steps; i++) {
        before(i);
        const auto start = std::chrono::steady_clock::now();
        world.Step(Clocks::StepLength);
        spent += std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
    }
    if (what) std::printf("%s: %.0f us\n", what, spent / steps);
}

std::vector<CityVehicle*> MakeVehicles(World& world, const char* id, std::size_t count)
{
    std::vector<CityVehicle*> vehicles;
    for (std::size_t i = 0; i < count; i++) {
        const Vec3 at{-40 + 25 * float(i % 6), 0.1f, -140 + 60 * float(i / 6)};
        vehicles.push_back(&Make(world, id, {at, Turn(float(i) * 50, Up)}));
    }
    return vehicles;
}

TrafficRiderFall& MakePerson(World& world)
{
    Object& made = world.Create("Person");
    made.SetActive(false);
    auto& figure = made.Add<Animation::Figure>();
    figure.model = "models/street/teacher", figure.motions = "motions/seated", figure.always = true;
    made.Add<Character::PlayerControls>();
    made.Add<VehicleOccupantPose>();
    made.SetActive(true);
    return made.Add<TrafficRiderFall>();
}

void CostOfCars(World& world)
{
    const std::vector<CityVehicle*> cars = MakeVehicles(world, "family-trekker", 30);
    std::vector<Physics::Body*> bodies;
    for (const CityVehicle* car : cars) {    // the same boxes without wheels
        const auto& hull = *car->object.Get<Physics::Collider>();
        Object& box = world.Create("Box");
        box.SetPlace({car->object.Position() + Up * 0.1f, car->object.Rotation()});
        box.Add<Physics::Collider>().SetBox(hull.Size(), Up * hull.Size().y / 2);
        bodies.push_back(&box.Add<Physics::Body>());
        bodies.back()->SetMass(car->profile->massKg);
        car->object.SetActive(false);
    }
    Run(world, "30 boxes slide", 1000, [&](int i) {
        for (Physics::Body* body : bodies) body->SetVelocity({i % 100 < 50 ? 3.f : -3.f, 0, 0});
    });
    for (Physics::Body* body : bodies) Destroy(body->object);
    for (CityVehicle* car : cars) car->object.SetActive(true);
    Run(world, "30 cars drive in circles", 1000, [&](int) {
        for (CityVehicle* car : cars) car->SetTrafficInput({1, car->SpeedKph() < 20 ? 1.f : 0.f});
    });
    for (CityVehicle* car : cars) car->LeaveTraffic();
    Run(world, "they brake", 300);
    Run(world, "they are parked", 1000);
    for (CityVehicle* car : cars) Destroy(car->object);
}

/// In circles, each with his own hands and feet.
void Drive(World& world, const char* what, const char* id, const std::vector<TrafficRiderFall*>& people)
{
    const std::vector<CityVehicle*> vehicles = MakeVehicles(world, id, people.size());
    for (std::size_t i = 0; i < people.size(); i++) {
        Object& person = people[i]->object;
        vehicles[i]->driver = person.Get<Character::PlayerControls>();
        person.Get<VehicleOccupantPose>()->Enter(*vehicles[i]->object.Below<VehicleCabin>(), true);
    }
    const auto steer = [&](int) {
        for (CityVehicle* vehicle : vehicles) vehicle->driver->TouchMove = {1, vehicle->SpeedKph() < 20 ? 1.f : 0.f};
    };
    Run(world, nullptr, 100, steer);
    Run(world, what, 1000, steer);
    for (TrafficRiderFall* person : people) person->object.Get<VehicleOccupantPose>()->Exit({{-14, 0, 0}, {}});
    for (CityVehicle* vehicle : vehicles) Destroy(vehicle->object);
}

void CostOfPeople(World& world)
{
    std::vector<TrafficRiderFall*> people;
    for (int i = 0; i < 10; i++) people.push_back(&MakePerson(world));
    Drive(world, "ten people drive", "family-trekker", people);
    Drive(world, "ten people ride", "baraati", people);
    Run(world, "they stand", 300);
    Run(world, "they begin to fall", 1, [&](int i) {
        for (TrafficRiderFall* person : people) {
            person->object.SetPosition({-14, 0, -150 + 20 * float(i++)});
            person->BeginPedestrian(Turn(float(i) * 36, Up) * Vec3{0, 2.9f, 8});
        }
    });
    Run(world, "they fall", 100);
    Run(world, "they come to rest", 300);
    Run(world, "they lie", 500);
}

}

void Cost(World& world)
{
    Run(world, "the yard alone", 300);
    CostOfCars(world);
    CostOfPeople(world);
}
