#pragma once

#include "engine/data/asset.h"

namespace KelboGame::Town {

/// Brings vehicles that the phone calls up by code.
class VehicleDelivery {
public:
    virtual ~VehicleDelivery() = default;

    struct Answer {
        bool delivered = false;
        std::string message;    // for the player, in any case
    };
    virtual Answer TrySpawnCodeVehicle(const std::string& number) = 0;
    virtual Answer TrySpawnCodeVehicleById(const std::string& id) = 0;

    /// The codes that need no server.
    static inline bool LegacyDialCodes = true;    // off: there are none
    static bool IsVehicleCode(std::string_view number)
    {
        return LegacyDialCodes &&
               (number == "71537153" ||
                (number == "86498649" && !Engine::Assets::Find("CodeVehicles/RocketRoadster", ".json").empty()));
    }
};

}
