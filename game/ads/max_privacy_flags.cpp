/*
 * Decides from the privacy answers stored on the phone whether the player's data must be
 * restricted. Read fetches them and hands them to Evaluate, which looks for a refusal first, then
 * for the older answers if there are no sections, and otherwise lets the phone decode the GPP
 * text. The outcome is a Reason, from which Decision derives the restriction. Whatever is missing,
 * unclear or can't be read ends in a restricted one.
 */
#include "game/ads/max_privacy_flags.h"

#include "engine/core/at_start.h"
#include "engine/data/text.h"

#include <algorithm>
#include <array>
#include <optional>
#include <stdexcept>

namespace KelboGame::Ads {

namespace {

using enum MaxPrivacyFlags::Reason;
using Reason = MaxPrivacyFlags::Reason;
using Values = MaxPrivacyFlags::Values;

// In the order of Reason: NameOf goes from reason to name by position and Decoded goes back the
// same way. A name at the wrong place would turn one reason into another.
constexpr std::array Names{
    "Missing",         "Malformed", "Unsupported",   "Incomplete",    "OptOut",    "GlobalPrivacyControl", "KnownChild",
    "ServiceProvider", "Allowed",   "NotApplicable", "LegacyAllowed", "ReadError", "StaleNotApplicable"};

constexpr const char *UsPrivacy = "IABUSPrivacy_String", *Tcf = "IABTCF_TCString", *Additional = "IABTCF_AddtlConsent",
                     *Gpp = "IABGPP_HDR_GppString", *GppSections = "IABGPP_GppSID";
constexpr std::string_view GppPrefix = "IABGPP_";

const Engine::AtStart reset(Engine::AtStart::Reset, MaxPrivacyFlags::Reset);

// Gives the first value under this key, or null if there is none. The pointer leads into `values`
// and is good as long as they are unchanged.
const std::string* Find(const Values& values, std::string_view key)
{
    const auto found = std::ranges::find(values, key, &Values::value_type::first);
    return found == values.end() ? nullptr : &found->second;
}
std::string TextOf(const Values& values, std::string_view key)
{
    const std::string* text = Find(values, key);
    return text ? *text : "";
}

bool IsGpp(std::string_view key, std::string_view ending)
{
    return key.starts_with(GppPrefix) && key.ends_with(ending);
}
bool IsOptOut(std::string_view key)
{
    return IsGpp(key, "_SaleOptOut") || IsGpp(key, "_SharingOptOut") || IsGpp(key, "_TargetedAdvertisingOptOut");
}

/// Version, notice given, opted out of sale, covered by the providers' agreement: "1YNN".
bool SaysOfSale(std::string_view usPrivacy, char answer)
{
    // Any text that isn't four letters long or of version 1 says neither yes nor no, so asking for
    // 'Y' and for 'N' can both give false.
    return usPrivacy.size() == 4 && usPrivacy[0] == '1' && usPrivacy[2] == answer;
}
// Not opted out, and told of it beforehand: "1YNN" and "1YN-" pass, "1NNN" doesn't, as no notice
// was given.
bool IsComplete(std::string_view usPrivacy)
{
    return SaysOfSale(usPrivacy, 'N') && usPrivacy[1] == 'Y' &&
           std::string_view("YN-").find(usPrivacy[3]) != std::string_view::npos;
}

/// What the player has refused, by whatever way it was said first.
std::optional<Reason> Refusal(const Values& values)
{
    // The US text is looked at before the GPP keys; among those the first refusal in their order
    // gives the reason. Each of them restricts, so the order matters just for the diagnostics.
    if (SaysOfSale(TextOf(values, UsPrivacy), 'Y')) return OptOut;
    for (const auto& [key, value] : values) {
        if (IsGpp(key, "_Gpc") && (value == "1" || Engine::Text::Lower(value) == "true")) return GlobalPrivacyControl;
        if (IsOptOut(key) && value == "1") return OptOut;
    }
    return std::nullopt;
}

Reason Decoded(const std::string& answer, bool refreshed)
{
    const auto name =
        std::ranges::find(Names, std::string_view(answer), [](const char* name) { return std::string_view(name); });
    // An answer that matches no name counts as Malformed and restricts.
    if (name == Names.end()) return Malformed;
    const auto reason = Reason(name - Names.begin());
    // That no rule applies is believed only when the consent was refreshed in this session; the
    // player may have been elsewhere when it was stored.
    return reason == NotApplicable && !refreshed ? StaleNotApplicable : reason;
}

/// Without sections: an answer counts only if the player was told what it is about.
Reason WithoutSections(const Values& values)
{
    // There is a GPP text but nothing that says which sections apply, so the older answers can't
    // stand in for it.
    if (!TextOf(values, Gpp).empty()) return Missing;
    const std::string usPrivacy = TextOf(values, UsPrivacy);
    if (!usPrivacy.empty() && !IsComplete(usPrivacy)) return Incomplete;
    const auto lacksNotice = [&](const auto& value) {
        // Each opt-out key needs its own notice: the key ending in _SaleOptOut is matched by the
        // same key with Notice behind it, which must be "1".
        return IsOptOut(value.first) && TextOf(values, value.first + "Notice") != "1";
    };
    if (std::ranges::any_of(values, lacksNotice)) return Incomplete;
    // "1YNN" alone gives LegacyAllowed. With nothing stored at all DoNotSell is true, and the
    // reason is Missing.
    return MaxPrivacyFlags::DoNotSell(values) ? Missing : LegacyAllowed;
}

}

std::string MaxPrivacyFlags::NameOf(Reason reason) { return Names.at(std::size_t(reason)); }

// The restriction follows from the reason alone: three reasons allow, all others restrict, and so
// does a new one until it is added here. `legacyRestricted` is carried along without influence on
// it.
MaxPrivacyFlags::Decision::Decision(Reason reason, bool legacyRestricted, bool gppPresent, bool tcfPresent,
                                    bool additionalConsentPresent)
    : reason(reason),
      restricted(reason != Allowed && reason != NotApplicable && reason != LegacyAllowed),
      legacyRestricted(legacyRestricted),
      gppPresent(gppPresent),
      tcfPresent(tcfPresent),
      additionalConsentPresent(additionalConsentPresent)
{}

MaxPrivacyFlags::Decision MaxPrivacyFlags::Read()
{
    try {
        if (!phone) throw std::runtime_error("no phone");
        Values values = phone->Preferences();
        // Keeps just the keys that matter for privacy; the rest of the phone's preferences goes no
        // further.
        std::erase_if(values, [](const auto& value) {
            return value.first != UsPrivacy && value.first != Tcf && value.first != Additional &&
                   !value.first.starts_with(GppPrefix);
        });
        const auto decode = [](const std::string& gpp, const std::string& sections) {
            return phone->Decode(gpp, sections);
        };
        return Evaluate(values, decode, CmpRefreshed);
    } catch (const std::exception&) {
        return {ReadError, true, false, false, false};    // the diagnostics tell of it with the next request
    }
}

// The older rule, strict in doubt. If there are opt-out keys, every one must be "2"; a "0" is
// enough to make it true. Without any, the US text must say 'N' for the sale.
bool MaxPrivacyFlags::DoNotSell(const Values& values)
{
    bool asked = false;
    for (const auto& [key, value] : values) {
        if (!IsOptOut(key)) continue;
        if (value != "2") return true;    // 2 says: did not opt out
        asked = true;
    }
    return !asked && !SaysOfSale(TextOf(values, UsPrivacy), 'N');
}

MaxPrivacyFlags::Decision MaxPrivacyFlags::Evaluate(const Values& values, const Decoder& decode, bool refreshed)
{
    const std::string gpp = TextOf(values, Gpp), sections = TextOf(values, GppSections);
    const std::optional<Reason> refusal = Refusal(values);
    // A refusal comes before everything else, and then nothing is decoded. The decoder runs just
    // when there are sections; if it throws, Read turns that into ReadError.
    const Reason reason = refusal            ? *refusal
                          : sections.empty() ? WithoutSections(values)
                                             : Decoded(decode(gpp, sections), refreshed);
    return {reason, DoNotSell(values), !gpp.empty(), !TextOf(values, Tcf).empty(), !TextOf(values, Additional).empty()};
}

}
