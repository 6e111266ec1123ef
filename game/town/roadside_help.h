#pragma once

#include <string>

namespace KelboGame::Town {

/// Fetches the player's vehicle from where it stands. Whatever is asked of it, it answers with a message for him.
class RoadsideHelp {
public:
    virtual ~RoadsideHelp() = default;

    virtual std::string RoadsideVehicleName() const = 0;    // of the one that it would fetch
    virtual bool RoadsideIsBike() const = 0;

    virtual std::string TryRequestRecovery(bool toGarage) = 0;    // else to clear ground nearby
    virtual std::string TryRequestFuelRecovery() = 0;             // to a fuel station
    virtual void WatchGarageTow() = 0;    // an advertisement pays for the garage; its message comes to the phone later
};

}
