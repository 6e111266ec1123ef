#pragma once

#include "engine/physics/walker.h"
#include "game/character/phone_performance.h"
#include "game/character/third_person_motor.h"
#include "game/vehicles/vehicle_cabin.h"
#include "game/vehicles/vehicle_occupant_pose.h"
#include "tests/vehicles/driven.h"

/// Tavren beside a car.
struct Seat : Driven {
    Engine::Object& man = Create("Tavren");
    KelboGame::Character::ThirdPersonMotor& motor = man.Add<KelboGame::Character::ThirdPersonMotor>();
    Engine::Object& model = NotYet(Create("Model", &man));
    Engine::Animation::Figure& figure = model.Add<Engine::Animation::Figure>();
    KelboGame::Character::PhonePerformance& phone = model.Add<KelboGame::Character::PhonePerformance>();
    KelboGame::Vehicles::VehicleOccupantPose& pose = model.Add<KelboGame::Vehicles::VehicleOccupantPose>();
    KelboGame::Vehicles::VehicleCabin& cabin = *car.object.Below<KelboGame::Vehicles::VehicleCabin>();

    explicit Seat(const std::string& id) : Driven(id)
    {
        man.Get<Engine::Physics::Walker>()->SetCapsule(0.28f, 1.75f, {0, 0.875f, 0});
        man.SetPosition({3, 0, 0});
        figure.model = "models/people/tavren_himalayan-tee", figure.motions = "motions/person";
        model.SetActive(true);
        Run(0.2);
    }
    static Engine::Object& NotYet(Engine::Object& object) { return object.SetActive(false), object; }
    float Misses(bool left) const    // metres from the middle finger's root to the rim, beyond the palm
    {
        const Engine::Object& finger = *figure.Bone(Engine::Animation::Finger(left ? Engine::Animation::LeftSide : Engine::Animation::RightSide, 2, 0));
        return Distance(finger.Position(), cabin.WheelGrip(left));
    }
};
