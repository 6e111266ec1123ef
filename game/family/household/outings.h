#pragma once

#include "engine/maths/rotation.h"

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Family {

class FamilyNpc;
class FamilyPet;
class FamilyRideConversation;

/// What family and garage ask about drives with the player. A component. Either somebody of the family comes along, or
/// the dog.
class Outings {
public:
    virtual ~Outings() = default;
    virtual Vehicles::CityVehicle* DrivingVehicle() const = 0;    // the player
    virtual bool VehicleAtHand() const = 0;                       // that he could get into
    virtual bool CompanionBoarding() const = 0;                   // the vehicle waits for whoever comes along

    virtual FamilyNpc* DriveCompanion() const = 0;
    virtual bool RequestLongDrive(FamilyNpc& member) = 0;            // of the companion: calls it off
    virtual FamilyRideConversation* RideConversation() const = 0;    // with a member on board
    virtual void StopRideConversation() = 0;                         // for the rest of the ride

    virtual FamilyPet* PetCompanion() const = 0;
    virtual bool RequestPetDrive(FamilyPet& pet) = 0;
    virtual void ReleasePetCompanion(const FamilyPet& pet) = 0;

    /// The companion gets out and watches how the car is repaired, until he takes up the drive again.
    virtual void WaitAtService(FamilyNpc& member, const Engine::Place& at, Vehicles::CityVehicle& car) = 0;
    virtual void EndServiceWait(FamilyNpc& member) = 0;
};

}
