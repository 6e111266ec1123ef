#include "game/ads/max_privacy_flags.h"

#include <gtest/gtest.h>

using namespace KelboGame::Ads;

namespace {

using enum MaxPrivacyFlags::Reason;
using Values = MaxPrivacyFlags::Values;

struct Phone final : MaxPrivacyFlags::Phone {
    Values values;
    std::string answer = "Allowed";

    Phone() { MaxPrivacyFlags::phone = this; }
    ~Phone() override { MaxPrivacyFlags::phone = nullptr; }
    Values Preferences() override { return values; }
    std::string Decode(const std::string&, const std::string&) override
    {
        return answer.empty() ? throw std::runtime_error("no such class") : answer;
    }
};

const std::pair<std::string, std::string> Gpp{"IABGPP_HDR_GppString", "DBABLA~BVQqAAAAAgA.QA"}, Sections{"IABGPP_GppSID", "7"};

}

TEST(MaxPrivacyFlags, AllowsOnlyWhatIsClear)
{
    const auto us = [](const char* text) { return Values{{"IABUSPrivacy_String", text}}; };
    const struct {
        const char* name;
        Values values;
        MaxPrivacyFlags::Reason reason;
        bool restricted;
        const char* decoded = "Allowed";
        bool refreshed = false;
    } cases[] = {
        {"nothing", {}, Missing, true},
        {"other settings", {{"volume", "1"}}, Missing, true},
        {"told and agreed", us("1YNN"), LegacyAllowed, false},
        {"opted out", us("1YYN"), OptOut, true},
        {"never told", us("1NNN"), Incomplete, true},
        {"no answer", us("1---"), Incomplete, true},
        {"cut short", us("1YN"), Incomplete, true},
        {"a GPP string without sections", {Gpp}, Missing, true},
        {"decoded", {Gpp, Sections}, Allowed, false},
        {"a child", {Gpp, Sections}, KnownChild, true, "KnownChild"},
        {"in small letters", {Gpp, Sections}, Malformed, true, "allowed"},
        {"not here, says an old form", {Gpp, Sections}, StaleNotApplicable, true, "NotApplicable"},
        {"not here", {Gpp, Sections}, NotApplicable, false, "NotApplicable", true},
        {"the decoder fails", {Gpp, Sections}, ReadError, true, ""},
        {"a signal of the browser", {Gpp, Sections, {"IABGPP_7_Gpc", "TRUE"}}, GlobalPrivacyControl, true},
        {"opted out of sharing", {Gpp, Sections, {"IABGPP_7_SharingOptOut", "1"}}, OptOut, true},
        {"agreed without notice", {{"IABGPP_7_SaleOptOut", "2"}}, Incomplete, true},
        {"agreed", {{"IABGPP_7_SaleOptOut", "2"}, {"IABGPP_7_SaleOptOutNotice", "1"}}, LegacyAllowed, false},
        {"not asked", {{"IABGPP_7_SaleOptOut", "0"}, {"IABGPP_7_SaleOptOutNotice", "1"}}, Missing, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Phone phone;
        phone.values = c.values;
        phone.answer = c.decoded;
        MaxPrivacyFlags::CmpRefreshed = c.refreshed;
        const MaxPrivacyFlags::Decision decision = MaxPrivacyFlags::Read();
        EXPECT_EQ(decision.reason, c.reason) << MaxPrivacyFlags::NameOf(decision.reason);
        EXPECT_EQ(decision.restricted, c.restricted);
    }
    EXPECT_EQ(MaxPrivacyFlags::Read().reason, ReadError) << "no phone";
}
