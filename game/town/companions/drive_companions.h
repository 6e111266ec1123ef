#pragma once

#include "engine/core/component.h"
#include "game/family/household/outings.h"
#include "game/family/household/passenger_talk.h"
#include "game/vehicles/brake_hold.h"

#include <optional>

namespace KelboGame::Vehicles {
class VehicleCabin;
class VehicleOccupantPose;
}

namespace KelboGame::Town {

class CityCommerce;

/// Who comes along when the player drives: follows him to the car, gets in after him, out with him, and follows again.
class DriveCompanions final : public Engine::Component, public Family::Outings {
public:
    Vehicles::CityVehicle* DrivingVehicle() const override;
    bool VehicleAtHand() const override;
    bool CompanionBoarding() const override;

    Family::FamilyNpc* DriveCompanion() const override { return companion.Get(); }
    bool RequestLongDrive(Family::FamilyNpc& member) override;
    Family::FamilyRideConversation* RideConversation() const override;
    void StopRideConversation() override { talk.reset(); }
    void WaitAtService(Family::FamilyNpc& member, const Engine::Place& at, Vehicles::CityVehicle& car) override;
    void EndServiceWait(Family::FamilyNpc& member) override;

    Family::FamilyPet* PetCompanion() const override { return pet.Get(); }
    bool RequestPetDrive(Family::FamilyPet& dog) override;
    void ReleasePetCompanion(const Family::FamilyPet& dog) override;

    const Engine::Object* Company() const;            // whoever it is; none: he drives alone
    void StandBeside(const Engine::Place& player);    // at once, who walks along

    // As the player gets in and out.
    bool MayEnter(const Vehicles::CityVehicle& vehicle);    // else he is told what is missing
    void Board(Vehicles::CityVehicle& vehicle);             // in the line after him
    void GetOut(const Vehicles::CityVehicle* vehicle, const Engine::Place& player, bool goesOn);    // beside him

    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override;

private:
    struct Boarding {
        Boarding(Vehicles::VehicleCabin& cabin, std::vector<Engine::Vec3> way, double until);

        Engine::Ref<Vehicles::VehicleCabin> cabin;
        Vehicles::BrakeHold brake;
        std::vector<Engine::Vec3> way;    // left of it, in the car's space
        double until = 0, last = 0;       // longer while it comes nearer
        double beside = 0;                // seconds that it has been at the car
    };

    bool ComesAlong() const;
    void CancelLongDrive();
    void KeepBoarding();
    bool MissesCar() const;
    void SitDown();
    void KeepPassenger();
    void GetUp(Vehicles::CityVehicle& bike);
    Engine::Vec3 StandingRoom(const Vehicles::CityVehicle* vehicle, const Engine::Place& player) const;

    Engine::Ref<CityCommerce> town;
    Engine::Ref<Family::FamilyNpc> companion;    // or the dog, never both
    Engine::Ref<Family::FamilyPet> pet;
    std::optional<Boarding> boarding;
    Engine::Ref<Vehicles::VehicleOccupantPose> passenger;    // once it sits
    std::unique_ptr<Family::PassengerTalk> talk;

public:
    FIELDS(DriveCompanions, CompanionBoarding)
};

}
