#include "game/ads/ad_diagnostics.h"

#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/platform/device.h"
#include "game/ads/max_ad_eligibility.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Ads;

namespace {

using enum AdDiagnostics::Format;
using enum AdDiagnostics::Event;

struct Player final : MaxAdEligibility {
    Age age = Age::Adult;

    Player() { MaxAdEligibility::Player = this; }
    ~Player() override { MaxAdEligibility::Player = nullptr; }
    Age Choice() const override { return age; }
    Consent Status() const override { return Consent::Obtained; }
    bool CanRequestAds() const override { return false; }
};

class DiagnosticsTest : public testing::Test, protected LogLines {
protected:
    DiagnosticsTest()
    {
        Engine::Platform::Device::given.dataFolder = folder / "";
        AdDiagnostics::Reset();
    }

    /// "name count" of each counter, in the order of the report.
    static std::vector<std::string> Counters()
    {
        const Engine::JsonText report(AdDiagnostics::ToJson());
        std::vector<std::string> counters;
        for (const Engine::Json& counter : *report.Root().Find("counters"))
            counters.push_back(std::string(counter.Find("name")->text) + " " + std::string(counter.Find("count")->text));
        return counters;
    }

    const TempFolder folder;
    const std::string file = folder / "AdDiagnostics/latest-session.json";
    const MaxPrivacyFlags::Decision allowed{MaxPrivacyFlags::Reason::Allowed, true, true, false, false};
};

}

TEST_F(DiagnosticsTest, CountsWhatHappens)
{
    Player player;
    EXPECT_EQ(AdDiagnostics::Request(Rewarded, allowed), 1);
    player.age = MaxAdEligibility::Age::Under18;
    EXPECT_EQ(AdDiagnostics::Request(AppOpen, allowed), 2);
    player.age = MaxAdEligibility::Age::Adult;
    AdDiagnostics::Record(Watch, Rewarded, 0, 0);
    AdDiagnostics::Consent("form", true);
    AdDiagnostics::Initialized(std::nullopt);
    AdDiagnostics::Initialized({{{"com.google.Ads", true, 12}, {"Unheard", true, 1}}});
    AdDiagnostics::Response(1, Rewarded, std::nullopt);
    AdDiagnostics::Response(1, Rewarded, {{"GOOGLE.AppLovinAdapter", {{"Unheard", 3, 50}, {"metaaudience", 0, 9}}}});
    EXPECT_EQ(Counters(), (std::vector<std::string>{
                              "Rewarded.Watch 1", "adapter_response.Meta 1", "adapter_response.Other 1",
                              "adult.consent_not_ready 1", "adult.legacy_us_restriction_removed 1", "adult.requests 1",
                              "consent.form.ok 1", "loaded.AppLovin 1", "nonadult.requests 1", "privacy.Allowed 2",
                              "requests.AppOpen 1", "requests.Rewarded 1", "response.missing 1",
                              "sdk.Ads service.Ready 1", "sdk.status_missing 1"}));

    const Engine::JsonText report(AdDiagnostics::ToJson());
    const Engine::Json& child = *++report.Root().Find("recent")->begin();
    EXPECT_EQ(child.Find("age")->text, "Under18");
    EXPECT_EQ(child.Find("restricted")->text, "true") << "whatever the privacy strings allow";
    EXPECT_EQ(child.Find("consent")->text, "Obtained");
}

TEST_F(DiagnosticsTest, KeepsTheLast128Entries)
{
    for (int request = 1; request <= 129; request++) AdDiagnostics::Record(Show, AppOpen, request, 0);
    const Engine::JsonText report(AdDiagnostics::ToJson());
    const Engine::Json& recent = *report.Root().Find("recent");
    EXPECT_EQ(std::distance(recent.begin(), recent.end()), 128);
    EXPECT_EQ((*recent.begin()).Find("request")->text, "2");
    EXPECT_EQ(Counters(), std::vector<std::string>{"AppOpen.Show 129"});
}

TEST_F(DiagnosticsTest, WritesOnlyNews)
{
    AdDiagnostics::Flush();
    EXPECT_FALSE(std::filesystem::exists(file)) << "the last run's report stays";
    AdDiagnostics::Record(Cancel, Rewarded, 0, 0);
    {
        const FullDisk full(10);
        AdDiagnostics::Flush();
    }
    AdDiagnostics::Flush();
    EXPECT_EQ(Engine::Files::Read(file), AdDiagnostics::ToJson());
    std::filesystem::remove(file);
    AdDiagnostics::Flush();
    EXPECT_FALSE(std::filesystem::exists(file));
}
