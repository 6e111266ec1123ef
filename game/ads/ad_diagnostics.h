#pragma once

#include "game/ads/max_privacy_flags.h"

namespace KelboGame::Ads {

/// How ads and privacy behaved since the game started, in a file on this device. Nobody reads it back, and nothing is
/// sent. What goes wrong in here never disturbs an ad.
class AdDiagnostics {
public:
    using Service = Engine::Platform::Advertising;
    using Format = Service::Format;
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
    static void Initialized(const Service::Adapters& adapters);
    static void Response(int request, Format format, const std::optional<Service::Response>& response);
    static std::string Network(const std::string& adapter);

    static std::string ToJson();
    static void Flush();
    static void Reset();
};

}
