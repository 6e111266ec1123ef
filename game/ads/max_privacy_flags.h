#pragma once

#include "engine/platform/advertising.h"

namespace KelboGame::Ads {

/// May the player's data be sold or shared for ads? Read from what consent tools leave on the phone, in the forms of
/// the IAB. In doubt it may not.
class MaxPrivacyFlags {
public:
    enum class Reason : std::int32_t {
        Missing,
        Malformed,
        Unsupported,
        Incomplete,
        OptOut,
        GlobalPrivacyControl,
        KnownChild,
        ServiceProvider,
        Allowed,
        NotApplicable,
        LegacyAllowed,
        ReadError,
        StaleNotApplicable,
    };
    static std::string NameOf(Reason reason);

    struct Decision {
        Decision(Reason reason, bool legacyRestricted, bool gppPresent, bool tcfPresent, bool additionalConsentPresent);

        Reason reason;
        bool restricted;
        bool legacyRestricted;    // by the opt-outs alone
        bool gppPresent, tcfPresent, additionalConsentPresent;
    };

    using Phone = Engine::Platform::PrivacyStrings;
    using Values = Phone::Values;
    /// Gives the name of a reason for a GPP string and the sections that apply.
    using Decoder = std::function<std::string(const std::string& gpp, const std::string& sections)>;

    /// Each decision asks it anew, so that a changed mind counts from the next ad on.
    static inline Phone* phone = nullptr;    // none: ReadError

    static inline bool CmpRefreshed = false;    // the consent form was completed since the last refresh
    static void Reset() { CmpRefreshed = false; }

    static Decision Read();
    static bool ReadDoNotSell() { return Read().restricted; }
    static Decision Evaluate(const Values& values, const Decoder& decode, bool refreshed);
    static bool DoNotSell(const Values& values);
};

}
