#include "game/ads/resume_ad_policy.h"
#include "tests/ads/phone_with_ads.h"

#include "engine/data/dates.h"

using namespace KelboGame::Ads;
using Button = PhoneWithAds::StandIn::Button;

namespace {

std::int64_t start = Engine::Dates::Unix + 100000 * Engine::Dates::Second;
const Engine::World* clockOf = nullptr;

/// With a clock on the wall, which goes on between two starts of the game.
class ReturnTest : public testing::Test {
protected:
    ReturnTest()
    {
        clockOf = &*phone.world;
        Engine::Dates::machine = [] { return start + std::int64_t(clockOf->clock.Real() * double(Engine::Dates::Second)); };
        Play();
    }
    ~ReturnTest() override { Engine::Dates::machine = nullptr; }

    void Play()
    {
        unasked = &phone.world->Add<ResumeAppOpenAds>();
        unasked->Initialize(*phone.ads, [] { return true; });
    }
    void Restart(double seconds)    // and so long nobody plays
    {
        start += std::int64_t((phone.world->clock.Real() + seconds) * double(Engine::Dates::Second));
        phone.Begin(PhoneWithAds::Age::Adult);
        clockOf = &*phone.world;
        Play();
    }
    void Leave(double seconds)
    {
        phone.world->Pause(true);
        phone.world->Step(seconds);
        phone.world->Pause(false);
    }
    bool AdComes()
    {
        const bool comes = phone.UntilShown(5);
        phone.world->Run(1);
        if (comes) phone.service->Press(Button::Close);
        phone.world->Run(1);
        return comes;
    }

    PhoneWithAds phone;
    ResumeAppOpenAds* unasked;
};

}

TEST_F(ReturnTest, ShowsAnAdAfterSomeTimeAway)
{
    Leave(600);
    EXPECT_TRUE(phone.ads->Busy());
    EXPECT_EQ(phone.world->clock.scale, 0);
    EXPECT_TRUE(AdComes());
    EXPECT_TRUE(phone.Free());
    Leave(290);
    EXPECT_FALSE(AdComes()) << "too early";
    Leave(10);
    EXPECT_TRUE(AdComes());
    Restart(100);
    Leave(190);
    EXPECT_FALSE(AdComes()) << "the rest of the time still counts";
    Leave(10);
    EXPECT_TRUE(AdComes());
}

TEST_F(ReturnTest, ShowsOneAdForNewSettings)
{
    unasked->AfterSettingsApplied();
    EXPECT_TRUE(AdComes());
    phone.world->Run(100);
    unasked->AfterSettingsApplied();
    EXPECT_FALSE(AdComes());
}

TEST_F(ReturnTest, IsNoReturnFromAnAd)
{
    phone.Watch();
    ASSERT_TRUE(phone.UntilShown());
    Leave(600);
    phone.service->Press(Button::Close);
    phone.world->Run(2);
    EXPECT_TRUE(phone.Free());
    EXPECT_FALSE(AdComes());
}

TEST_F(ReturnTest, GivesTheGameBackWhateverGoesWrong)
{
    auto& device = Engine::Platform::Device::Of(*phone.world);
    struct { const char* name; std::function<void()> happens; } cases[] = {
        {"too slow", [&] { phone.world->Run(12); }},
        {"no network", [&] { Engine::Net::Network::pretended = Engine::Net::Network::Reachability::None; }},
        {"he leaves", [&] { Leave(1); }},
        {"another window", [&] { phone.world->Focus(false), phone.world->Focus(true); }}};
    device.ads = PhoneWithAds::Facts::Ads::Hang;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Engine::Net::Network::pretended = Engine::Net::Network::Reachability::Local;
        Leave(61);
        EXPECT_TRUE(phone.ads->Busy());
        phone.world->Run(1);
        c.happens();
        phone.world->Run(0.5);
        EXPECT_TRUE(phone.Free());
    }
}

TEST(ResumeAdPolicy, KeepsAdsApart)
{
    struct { const char* name; std::int64_t last, left; } cases[] = {
        {"never", 0, 0}, {"long ago", 500, 0}, {"just over", 700, 0}, {"recently", 900, 200}, {"now", 1000, 300},
        {"the clock was set back", 5000, 300}};
    for (const auto& c : cases) EXPECT_EQ(ResumeAdPolicy::SecondsUntilNextAppOpen(1000, c.last), c.left) << c.name;
}
