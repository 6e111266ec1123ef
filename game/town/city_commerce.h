#pragma once

#include "engine/core/component.h"

namespace KelboGame::Family {
class FamilyNpc;
class FamilyRideConversation;
}
namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

class CityWallet;

/// What others ask about the player's errands in town.
class CityCommerce : public Engine::Component {
public:
    virtual bool PointOpen() const = 0;
    virtual bool RepairInProgress() const = 0;
    virtual bool RecoveryInProgress() const = 0;
    virtual bool NavigationOpen() const = 0;
    virtual bool ActivityBusy() const = 0;
    virtual CityWallet* Wallet() = 0;
    virtual void ClearRoadsideSuggestion() {}    // to call for help: he has just been moved

    virtual Vehicles::CityVehicle* DrivingVehicle() const = 0;
    virtual Family::FamilyNpc* DriveCompanion() const = 0;
    virtual Family::FamilyRideConversation* RideConversation() const = 0;    // with a member on board
    virtual bool RequestLongDrive(Family::FamilyNpc& member) = 0;            // of the companion: calls it off

    static bool RequiresDrivingPass(std::string_view offerId)
    {
        return offerId == "tavren-porvanta" || offerId == "tavren-k580" || offerId == "tavren-atv" ||
               offerId == "family-ridgeback";
    }
};

}
