#pragma once

#include "engine/maths/rotation.h"

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Family {

class FamilyNpc;
class FamilyRideConversation;

/// What family and garage ask about drives with the player. A component.
class Outings {
public:
    virtual ~Outings() = default;
    virtual FamilyNpc* DriveCompanion() const = 0;
    virtual FamilyRideConversation* RideConversation() const = 0;    // with a member on board
    virtual bool RequestLongDrive(FamilyNpc& member) = 0;            // of the companion: calls it off

    /// The companion gets out and watches how the car is repaired, until he takes up the drive again.
    virtual void WaitAtService(FamilyNpc& member, const Engine::Place& at, Vehicles::CityVehicle& car) = 0;
    virtual void EndServiceWait(FamilyNpc& member) = 0;
};

}
