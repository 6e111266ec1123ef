#pragma once

#include "engine/audio/mixer.h"
#include "engine/data/preferences.h"
#include "engine/net/network.h"
#include "engine/platform/advertising_stand_in.h"
#include "game/ads/resume_app_open_ads.h"
#include "game/ads/rewarded_ads.h"
#include "tests/shell/test_phone.h"
#include "tests/temp_folder.h"
#include "tests/ui/fixture/screen_world.h"

/// A player whose phone shows ads, as the stand-in plays them.
class PhoneWithAds {
public:
    using Facts = Engine::Platform::Facts;
    using StandIn = Engine::Platform::AdvertisingStandIn;
    using Age = KelboGame::Ads::MaxAdEligibility::Age;

    explicit PhoneWithAds(Facts::Ads ads = Facts::Ads::Filled, Facts::Consent consent = Facts::Consent::NotNeeded,
                          Age age = Age::Adult)
    {
        Engine::Platform::Device::given = {.phone = true, .android = true, .ads = ads, .consent = consent, .dataFolder = folder / ""};
        Engine::Net::Network::pretended = Engine::Net::Network::Reachability::Local;
        KelboGame::Ads::AdDiagnostics::Reset();
        Begin(age);
    }
    ~PhoneWithAds()
    {
        world.reset();
        Engine::Platform::Device::given = {};
        Engine::Net::Network::pretended.reset();
    }

    void Begin(Age age)
    {
        world.reset();
        world.emplace();
        auto& store = world->Use<Engine::Preferences>(folder / "store");
        if (age != Age::Unknown) store.Set("Ads.Max.AgeChoice.v1", std::int32_t(age));
        auto& player = world->Add<KelboGame::Character::PlayerControls>();
        phone = &world->Add<TestPhone>();
        ads = &world->Add<KelboGame::Ads::RewardedAds>();
        ads->player = player;
        service = static_cast<StandIn*>(Engine::Platform::Device::Of(*world).advertising.get());
        world->Step(0);
    }

    /// Grants are counted, what follows is noted.
    void Watch(bool saves = true) { ads->Watch(Prize(saves)); }
    KelboGame::Ads::Advertisements::Reward Prize(bool saves = true)
    {
        return {.text = "A prize",
                .placement = "test",
                .grant = [this, saves] { return grants++, saves; },
                .completed = [this] { Note("completed"); },
                .unavailable = [this] { Note("went on without"); }};
    }
    void Note(const char* what)
    {
        after += what;
        ranFreely &= Free();
    }
    bool Free()    // time and sound are the player's
    {
        return world->clock.scale == 1 && !Engine::Audio::Mixer::Of(*world).paused && !ads->Busy();
    }
    bool UntilShown(double seconds = 30)
    {
        for (; !service->Shown() && seconds > 0; seconds -= TestWorld::Frame) world->Step(TestWorld::Frame);
        return service->Shown().has_value();
    }
    std::string Notice() const { return phone->notices.empty() ? "" : phone->notices.back(); }

    const TempFolder folder;
    std::optional<ScreenWorld> world;
    TestPhone* phone;
    KelboGame::Ads::RewardedAds* ads;
    StandIn* service;
    int grants = 0;
    std::string after;
    bool ranFreely = true;
};
