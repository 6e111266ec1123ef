#include "game/devices/vehicle_code_server.h"

#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/record.h"
#include "engine/data/text.h"

#include <algorithm>

namespace KelboGame::Devices {

namespace {

constexpr std::size_t MostEntries = 24;
constexpr std::int64_t Millisecond = Engine::Dates::Second / 1000;
constexpr std::int64_t LastTime = (Engine::Dates::Last - Engine::Dates::Unix) / Millisecond;

std::int64_t NowMs() { return (Engine::Dates::Utc() - Engine::Dates::Unix) / Millisecond; }

}

struct VehicleCodeServer::RedeemResponse {
    bool ok = false;
    std::string id, name, type;
    std::int64_t validUntil = 0, serverTime = 0;
    std::string error;

    FIELDS(RedeemResponse, ok, id, name, type, validUntil, serverTime, error)
};

std::string VehicleCodeServer::Endpoint(Engine::Preferences& store, bool development)
{
    return development ? store.Text(EditorEndpointKey, ProductionEndpoint) : ProductionEndpoint;
}

VehicleCodeServer::VehicleCodeServer(Engine::Preferences& store, std::string address)
    : store(store), endpoint(std::move(address))
{
    endpoint.erase(endpoint.find_last_not_of('/') + 1);
    Engine::Log::Guarded("Vehicle codes that were kept are gone", [&] { Engine::Read(store.Text(CacheKey), cache); });
    cache.serverOffset = std::clamp(cache.serverOffset, -LastTime, LastTime);
}

bool VehicleCodeServer::LooksLikeCode(std::string_view number)
{
    return number.size() == 8 && number.find_first_not_of("0123456789") == number.npos;
}

std::string VehicleCodeServer::CodeIn(std::string_view copied)
{
    std::string code;
    std::size_t start = 0;
    for (const std::size_t end : Engine::Text::Breaks(copied, Engine::Text::Between::Characters)) {
        const std::string_view sign = copied.substr(start, end - start);
        if (sign != "-" && !Engine::Text::Blank(sign)) code += sign;
        start = end;
    }
    return LooksLikeCode(code) ? code : "";
}

std::int64_t VehicleCodeServer::ServerNow() const { return NowMs() + cache.serverOffset; }

const std::string* VehicleCodeServer::TryCached(std::string_view code) const
{
    const auto known = std::ranges::find(cache.entries, code, &CacheEntry::code);
    return known != cache.entries.end() && ServerNow() < known->until ? &known->id : nullptr;
}

bool VehicleCodeServer::WasExpired(std::string_view code) const
{
    return std::ranges::any_of(cache.entries,
                               [&](const CacheEntry& e) { return e.code == code && e.until <= ServerNow(); });
}

Engine::Net::Request VehicleCodeServer::Ask(const std::string& code) const
{
    return Engine::Net::Http::Get(endpoint + "/v1/redeem?code=" + code, {"X-Kelbo-Game: " + std::to_string(VehicleSet)},
                                  TimeoutSeconds);
}

VehicleCodeServer::Result VehicleCodeServer::Parse(const Engine::Net::Request& finished, const std::string& code)
{
    if (finished.Status() == 429) return {Outcome::RateLimited};
    if (finished.Result() == Engine::Net::HttpResult::NoConnection) return {Outcome::Offline};
    return ParseResponse(finished.Body(), code);
}

VehicleCodeServer::Result VehicleCodeServer::ParseResponse(const std::string& json, const std::string& code)
{
    RedeemResponse answer;
    try {
        if (!Engine::Read(json, answer)) return {Outcome::Unavailable};
    } catch (const Engine::BadData&) {
        return {Outcome::Unavailable};    // some proxy's page, or half an answer
    }
    const auto known = std::ranges::find(cache.entries, code, &CacheEntry::code);
    if (answer.ok && !answer.id.empty()) {
        Learn(answer.serverTime);
        if (known != cache.entries.end()) cache.entries.erase(known);
        cache.entries.push_back({code, answer.id, answer.name, answer.validUntil});
        if (cache.entries.size() > MostEntries)
            cache.entries.erase(cache.entries.begin(), cache.entries.end() - MostEntries);
        SaveCache();
        return {Outcome::Ok, answer.id, answer.name};
    }
    if (answer.error == "invalid" || answer.error == "expired") {
        if (known == cache.entries.end()) return {answer.error == "expired" ? Outcome::Expired : Outcome::Invalid};
        Learn(answer.serverTime);
        known->until = std::min(known->until, ServerNow());
        SaveCache();
        return {Outcome::Expired};
    }
    if (answer.error == "rate_limited") return {Outcome::RateLimited};
    return {answer.error == "update_required" ? Outcome::UpdateRequired : Outcome::Unavailable};
}

void VehicleCodeServer::Learn(std::int64_t serverTime)
{
    if (serverTime > 0 && serverTime <= LastTime) cache.serverOffset = serverTime - NowMs();
}

void VehicleCodeServer::SaveCache()
{
    Engine::Log::Guarded("A vehicle code is only kept until the game ends", [&] {
        store.Set(CacheKey, Engine::Write(cache));
        store.Flush(CacheKey);
    });
}

}
