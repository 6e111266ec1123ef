#pragma once

#include "engine/data/preferences.h"
#include "engine/net/http.h"

namespace KelboGame::Devices {

/// Asks the game's server which vehicle a code stands for, and keeps its answers for times without a network.
class VehicleCodeServer {
public:
    static constexpr const char* ProductionEndpoint = "";    // there is none yet, so that codes are unavailable
    static constexpr const char* EditorEndpointKey = "KelboCodeServer.Endpoint";    // a preference of developers
    static constexpr const char* CacheKey = "kelbo.vehicleCodes.v1";
    static constexpr int VehicleSet = 12;    // the vehicles that this build knows
    static constexpr double TimeoutSeconds = 8;

    enum class Outcome { Ok, Invalid, RateLimited, Offline, Unavailable, UpdateRequired, Expired };
    struct Result {
        Outcome outcome = Outcome::Unavailable;
        std::string id, name;    // of the vehicle
    };

    /// Where codes are asked for: a developer's game may ask a server of his own.
    static std::string Endpoint(Engine::Preferences& store, bool development);
    explicit VehicleCodeServer(Engine::Preferences& store, std::string endpoint = ProductionEndpoint);

    static bool LooksLikeCode(std::string_view number);
    static std::string CodeIn(std::string_view copied);    // however it was divided; empty when there is none
    bool Available() const { return !endpoint.empty(); }
    Engine::Net::Request Ask(const std::string& code) const;
    Result Parse(const Engine::Net::Request& finished, const std::string& code);

    // without a network
    const std::string* TryCached(std::string_view code) const;    // the vehicle's id; none when it isn't valid
    bool WasExpired(std::string_view code) const;

    /// What it keeps.
    struct CacheEntry {
        std::string code, id, name;
        std::int64_t until = 0;    // milliseconds since 1970 on the server's clock, like all times here

        FIELDS(CacheEntry, code, id, name, until)
    };
    struct CacheData {
        std::int64_t serverOffset = 0;    // its clock minus ours
        std::vector<CacheEntry> entries;

        FIELDS(CacheData, serverOffset, entries)
    };

private:
    struct RedeemResponse;

    Result ParseResponse(const std::string& json, const std::string& code);
    void Learn(std::int64_t serverTime);
    std::int64_t ServerNow() const;
    void SaveCache();

    Engine::Preferences& store;
    std::string endpoint;
    CacheData cache;
};

}
