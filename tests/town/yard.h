#pragma once

#include "engine/data/preferences.h"
#include "engine/physics/body.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/character/on_foot.h"
#include "tests/temp_folder.h"

/// A man beside his family's car, on a wide floor.
struct Yard : OnFoot {
    const TempFolder folder;
    KelboGame::Vehicles::CityVehicle& car = Add<KelboGame::Vehicles::CityVehicle>();
    KelboGame::Town::CityCommerce* town;

    explicit Yard(Engine::Vec3 at = {3, 0, 0})
    {
        Use<Engine::Preferences>(folder / "store");
        car.offerId = "family-trekker";
        car.object.Add<Engine::Physics::Collider>().SetBox({1.8f, 1.4f, 4}, {0, 1, 0});
        car.object.Get<Engine::Physics::Body>()->SetGravity(false);
        man.SetPlace({at, Engine::Turn(30, Engine::Up)});
        town = &Add<KelboGame::Town::CityCommerce>();
        town->player = motor;
        town->Own().familyVehicles = {car};
        Run(0.2);
    }
    void Roll(float kph) { car.object.Get<Engine::Physics::Body>()->SetVelocity(Engine::Forward * (kph / 3.6f)); }
    void Press(Engine::Key key)
    {
        Hold({key});
        Run(0.04);
        Hold({key}, false);
        Run(0.04);
    }
};
