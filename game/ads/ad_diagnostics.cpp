/*
 * Counts what happens to ads, consent and networks in this session and keeps the latest events, to
 * be written to the device as JSON. The recording methods share one session and do their work
 * inside Safe. Request comes first for an ad, and the number it gives ties the later Record and
 * Response entries to it. All of this stays in memory until Flush is called, which writes a file
 * if anything has been added since the last one.
 */
#include "game/ads/ad_diagnostics.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "game/ads/max_ad_eligibility.h"

#include <deque>
#include <limits>
#include <map>

namespace KelboGame::Ads {

namespace {

using Age = MaxAdEligibility::Age;

constexpr const char* Formats[] = {"Rewarded", "Interstitial", "AppOpen"};
// Looked up by the number of the Event, as the formats and ages are by theirs, so the order here
// must be that of the enum. A new event needs its name at the same place.
constexpr const char* Events[] = {"Watch",      "LoadFailed", "LoadSucceeded", "LoadDiscarded", "Show",
                                  "ShowFailed", "Impression", "Reward",        "Cancel"};
constexpr const char* Ages[] = {"Unknown", "Under18", "Adult", "Undisclosed"};
// The first name also serves while there is no player to ask.
constexpr const char* Consents[] = {"Unknown", "NotRequired", "Required", "Obtained"};
constexpr const char* Other = "Other";

struct Entry {
    int request = 0;
    std::string kind, format, network, age, privacy, consent;
    bool restricted = false, legacyRestricted = false, canRequestAds = false;
    bool gppPresent = false, tcfPresent = false, additionalConsentPresent = false;
    int code = 0;
    std::int64_t latencyMs = 0;

    FIELDS(Entry, request, kind, format, network, age, privacy, consent, restricted, legacyRestricted, canRequestAds,
           gppPresent, tcfPresent, additionalConsentPresent, code, latencyMs)
};

struct Counter {
    std::string name;
    std::int64_t count = 0;

    FIELDS(Counter, name, count)
};

struct Report {
    int schema = 1;
    std::string appVersion = Engine::Platform::Device::given.appVersion, channel = "production", startedUtc;
    std::string scope = "Local session; request counts are not unique users. US permission is not proof of "
                        "personalized-ad eligibility.";
    std::vector<Counter> counters;
    std::vector<Entry> recent;

    FIELDS(Report, schema, appVersion, channel, startedUtc, scope, counters, recent)
};

// What has been gathered since the last Reset. The counts cover the whole session, while the
// entries are just its latest part, so the two need not add up.
struct Session {
    std::map<std::string, std::int64_t> counts;
    std::deque<Entry> recent;
    std::string started;
    int nextRequest = 0;
    bool dirty = false;    // not in the file yet

    void Touch()
    {
        // The session's start is the time of the first thing recorded, not that of the game's
        // start. A report made before that has an empty start.
        if (started.empty()) started = Engine::Dates::Write(Engine::Dates::Utc());
        dirty = true;
    }
    void Count(const std::string& name)
    {
        Touch();
        std::int64_t& count = counts[name];
        // Stays at the largest number instead of overflowing.
        if (count < std::numeric_limits<std::int64_t>::max()) count++;
    }
    void Add(Entry entry)
    {
        Touch();
        // Makes room before adding, so there are at most 128: the 129th entry pushes out the
        // first.
        if (recent.size() == AdDiagnostics::MaxEntries) recent.pop_front();
        recent.push_back(std::move(entry));
    }
} session;

const Engine::AtStart reset(Engine::AtStart::Reset, AdDiagnostics::Reset);

// Everything that may fail while recording goes through here, so that the failure ends in the log
// and not at the caller, who is busy with an ad.
template<class Call> void Safe(Call&& call) { Engine::Log::Guarded("Ad diagnostics", call); }

std::string NameOf(AdDiagnostics::Format format) { return Formats[int(format)]; }

Age PlayerAge() { return MaxAdEligibility::Player ? MaxAdEligibility::Player->Choice() : Age::Unknown; }

bool CanRequestAds() { return MaxAdEligibility::Player && MaxAdEligibility::Player->CanRequestAds(); }

/// With what is known of the player now.
Entry About(const std::string& kind)
{
    Entry entry{.kind = kind, .age = Ages[int(PlayerAge())], .canRequestAds = CanRequestAds()};
    entry.consent = Consents[MaxAdEligibility::Player ? int(MaxAdEligibility::Player->Status()) : 0];
    return entry;
}

}

int AdDiagnostics::Request(Format format, const MaxPrivacyFlags::Decision& decision)
{
    // Taken outside of Safe, so the caller gets a number of its own even if recording the request
    // fails. The first is 1; entries that belong to no request keep 0.
    const int request = ++session.nextRequest;
    Safe([&] {
        // Whoever isn't known to be an adult counts as restricted, whatever the decision says. An
        // age that is unknown or undisclosed is therefore counted with the children.
        const bool adult = PlayerAge() == Age::Adult, restricted = !adult || decision.restricted;
        session.Count("requests." + NameOf(format));
        session.Count(adult ? "adult.requests" : "nonadult.requests");
        // The second case counts adults whom the older rule would have restricted and the present
        // one doesn't. With a refreshed NotApplicable and no US answers stored, restricted is
        // false and legacyRestricted true, so it is counted there.
        if (adult && restricted) session.Count("adult.restricted");
        else if (adult && decision.legacyRestricted) session.Count("adult.legacy_us_restriction_removed");
        session.Count("privacy." + MaxPrivacyFlags::NameOf(decision.reason));

        Entry entry = About("Request");
        entry.request = request;
        entry.format = NameOf(format);
        entry.privacy = MaxPrivacyFlags::NameOf(decision.reason);
        entry.restricted = restricted;
        entry.legacyRestricted = !adult || decision.legacyRestricted;
        entry.gppPresent = decision.gppPresent;
        entry.tcfPresent = decision.tcfPresent;
        entry.additionalConsentPresent = decision.additionalConsentPresent;
        session.Add(std::move(entry));
    });
    return request;
}

void AdDiagnostics::Record(Event event, Format format, int request, int code)
{
    Safe([&] {
        const std::string kind = Events[int(event)];
        session.Count(NameOf(format) + "." + kind);
        // Age, privacy and consent stay empty here; they are found in the entry of the request
        // with the same number.
        session.Add({.request = request, .kind = kind, .format = NameOf(format), .code = code});
    });
}

void AdDiagnostics::Consent(const std::string& stage, bool success)
{
    Safe([&] {
        session.Count("consent." + stage + (success ? ".ok" : ".failed"));
        // The form went through or failed, yet ads still may not be requested for an adult. For
        // others this isn't counted, nor for the other stages.
        if (stage == "form" && PlayerAge() == Age::Adult && !CanRequestAds()) session.Count("adult.consent_not_ready");
        session.Add(About("Consent:" + stage));
    });
}

void AdDiagnostics::Initialized(const Service::Adapters& adapters)
{
    Safe([&] {
        if (!adapters) return session.Count("sdk.status_missing");
        for (const Service::Adapter& adapter : *adapters) {
            const std::string network = Network(adapter.name), state = adapter.ready ? "Ready" : "NotReady";
            // Adapters of unknown networks leave neither a count nor an entry here, unlike the
            // ones tried in Response.
            if (network == Other) continue;
            session.Count("sdk." + network + "." + state);
            session.Add({.kind = "Initialize:" + state, .network = network, .latencyMs = adapter.latencyMs});
        }
    });
}

void AdDiagnostics::Response(int request, Format format, const std::optional<Service::Response>& response)
{
    Safe([&] {
        if (!response) return session.Count("response.missing");
        // The network that delivered the ad is counted if it is known. Below, each adapter that
        // was tried gets an entry, unknown ones under Other, with its error and how long it took.
        if (const std::string network = Network(response->adapter); network != Other)
            session.Count("loaded." + network);
        for (const Service::Tried& tried : response->tried) {
            const std::string network = Network(tried.adapter);
            session.Count("adapter_response." + network);
            session.Add({.request = request,
                         .kind = "AdapterResponse",
                         .format = NameOf(format),
                         .network = network,
                         .code = tried.error,
                         .latencyMs = tried.latencyMs});
        }
    });
}

// Looks for a known part anywhere in the adapter's name, in small letters, and gives the first hit
// in the order of the list. "FacebookAdapter" becomes Meta; a name with none of the parts becomes
// Other, so that no unknown name gets into the report.
std::string AdDiagnostics::Network(const std::string& adapter)
{
    const std::string name = Engine::Text::Lower(adapter);
    for (const auto& [part, network] :
         {std::pair{"applovin", "AppLovin"}, {"facebook", "Meta"}, {"metaaudience", "Meta"}, {"google", "Ads service"}})
        if (name.find(part) != name.npos) return network;
    return Other;
}

// Copies the session into a report without changing it. The counters come out sorted by name,
// since the map keeps them so; the entries run from oldest to newest.
std::string AdDiagnostics::ToJson()
{
    Report report{.startedUtc = session.started, .recent = {session.recent.begin(), session.recent.end()}};
    for (const auto& [name, count] : session.counts) report.counters.push_back({name, count});
    return Engine::Write(report, Engine::JsonWriter::Style::Indented);
}

void AdDiagnostics::Flush()
{
    if (!session.dirty) return;
    Safe([] {
        Engine::Files::Replace(Engine::Platform::Device::given.dataFolder + "/AdDiagnostics/latest-session.json",
                               ToJson());
        // Comes after the writing: if that throws, the session stays dirty and the next Flush
        // tries again.
        session.dirty = false;
    });
}

// Also sets the request numbers back, so the next request is 1 again. The file of the session
// before stays until the next Flush replaces it.
void AdDiagnostics::Reset() { session = {}; }

}
