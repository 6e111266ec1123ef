#pragma once

#include "game/ads/max_privacy_flags.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace KelboGame::Ads {

/// What the ads service tells about the networks behind it.
struct AdAdapterStatus {
    std::string name;
    bool ready = false;
    std::int64_t latencyMs = 0;
};
struct AdAdapterResponse {
    std::string adapter;    // its class
    int error = 0;          // 0: none
    std::int64_t latencyMs = 0;
};
struct AdResponse {
    std::string adapter;    // that filled it
    std::vector<AdAdapterResponse> tried;
};

/// How ads and privacy behaved since the game started, in a file on this device. Nobody reads it back, and nothing is
/// sent. What goes wrong in here never disturbs an ad.
class AdDiagnostics {
public:
    enum class Format : std::int32_t { Rewarded, Interstitial, AppOpen };
    enum class Event : std::int32_t {
        Watch,
        LoadFailed,
        LoadSucceeded,
        LoadDiscarded,
        Show,
        ShowFailed,
        Impression,
        Reward,
        Cancel,
    };
    static constexpr std::size_t MaxEntries = 128;

    static int Request(Format format, const MaxPrivacyFlags::Decision& decision);    // gives its number
    static void Record(Event event, Format format, int request, int code);
    static void Consent(const std::string& stage, bool success);
    static void Initialized(const std::optional<std::vector<AdAdapterStatus>>& adapters);
    static void Response(int request, Format format, const std::optional<AdResponse>& response);
    static std::string Network(const std::string& adapter);

    static std::string ToJson();
    static void Flush();
    static void Reset();
};

}
