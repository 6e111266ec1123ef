/*
 * Puts a full-screen ad before the player when he comes back from the background, or after new
 * settings were applied. A Visit holds the time and sound it took over, the cover and the ad, and
 * Play() leads it from the privacy preparation through loading to the ad's end. Until the ad is
 * shown, Frame(), Paused(), Focused() and LowMemory() can break it off, and destroying the Visit
 * gives everything back. Initialize() has to come first: without it no visit begins.
 */
#include "game/ads/resume_app_open_ads.h"

#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/net/network.h"
#include "engine/platform/device.h"
#include "game/ads/mobile_ad_units.h"
#include "game/ads/resume_ad_policy.h"
#include "game/ads/rewarded_ads.h"

#include <charconv>

namespace KelboGame::Ads {

using namespace Engine;
using Character::TakenOver;
using Platform::Device;

COMPONENT(ResumeAppOpenAds)

namespace {

constexpr const char* LastAppOpenKey = "Ads.Resume.LastAppOpen";
constexpr double LoadTimeout = 12, BetweenRequests = 60, SettlesIn = 0.5;    // seconds
constexpr const char* Titles[] = {"Returning to Kelbo Ji…", "Settings applied"};
constexpr AdDiagnostics::Format Formats[] = {AdDiagnostics::Format::AppOpen, AdDiagnostics::Format::Interstitial};

std::int64_t UnixSeconds() { return (Dates::Utc() - Dates::Unix) / Dates::Second; }

const std::string& UnitOf(ResumeAppOpenAds::Placement placement)
{
    return placement == ResumeAppOpenAds::Placement::Apply ? MobileAdUnits::SettingsInterstitial
                                                           : MobileAdUnits::AppOpen;
}

}

ResumeAppOpenAds::Visit::Visit(ResumeAppOpenAds& ads, Placement placement)
    : placement(placement),
      began(ads.Clock().Real()),
      still(*ads.rewarded->player, TakenOver::Time | TakenOver::Sound),
      cover(ads, Titles[int(placement)])
{}

void ResumeAppOpenAds::Initialize(RewardedAds& ads, std::function<bool()> ready)
{
    rewarded = ads;
    ads.unasked = *this;
    gameReady = std::move(ready);
    // The service gets the shared counter and not this object, so its call may come on another
    // thread, or after the component is gone.
    Device::Of(world).advertising->WhenGameLeaves([departures = departures] { ++*departures; });
    std::int64_t last = 0;
    if (auto* store = world.Made<Preferences>()) {
        const std::string text = store->Text(LastAppOpenKey);
        std::from_chars(text.data(), text.data() + text.size(), last);
    }
    // Unix time carries the pause from one run to the next, real time counts within a run. If the
    // last ad was 100 seconds ago, 200 of the 300 remain. Without a readable entry, last stays 0
    // and nothing is waited for.
    nextAppOpen = Clock().Real() + double(ResumeAdPolicy::SecondsUntilNextAppOpen(UnixSeconds(), last));
}

bool ResumeAppOpenAds::May(Placement placement) const
{
    const double now = Clock().Real();
    const bool due = placement == Placement::Apply ? !appliedShown : now >= nextAppOpen;
    // Busy() of the rewarded ads asks back for our own visit, so a second one can't begin during
    // the first.
    return rewarded && !rewarded->Busy() && !rewarded->AwaitsAge() && !world.InBackground() && due &&
           now >= retry[int(placement)] && !UnitOf(placement).empty() &&
           Net::Network::Reach() != Net::Network::Reachability::None && Device::Of(world).HasHeadroom();
}

void ResumeAppOpenAds::Begin(Placement placement)
{
    if (!May(placement)) return;
    visit = std::make_unique<Visit>(*this, placement);
    flow = Start(Play());
}

bool ResumeAppOpenAds::Presentable() const
{
    return rewarded->Preparation().Ready() && world.HasFocus() && Device::Of(world).HasHeadroom();
}

Sequence ResumeAppOpenAds::Play()
{
    co_await Until([this] { return world.HasFocus(); });
    AdServicePreparation& preparation = rewarded->Preparation();
    preparation.Begin();
    co_await Until([&preparation] { return !preparation.Running(); });
    if (!Presentable()) co_return End();

    const Placement placement = visit->placement;
    std::optional<ServedAd>& ad = visit->ad;
    // Set before the request, so that a failed load counts too: asked at 100, this placement may
    // try again from 160.
    retry[int(placement)] = Clock().Real() + BetweenRequests;
    if (!Asks("Load", [&] { ad.emplace(world, Formats[int(placement)], UnitOf(placement)); })) co_return;
    co_await Until([&ad] { return ad->Came(); });
    if (!ad->Usable() || !Presentable()) co_return End();
    // Must be set before Show(): the ad itself takes the focus and may send the game to the
    // background, which would otherwise end the visit.
    visit->shows = true;
    if (!Asks("Show", [&] { ad->Show({}); })) co_return;
    while (!ad->Over()) {
        NoteOpened();
        co_await NextFrame();
    }
    // Opening and closing may both arrive between two frames. The loop then ends without having
    // noted the ad.
    NoteOpened();
    End();
}

template<class Call> bool ResumeAppOpenAds::Asks(const char* what, Call call)
{
    try {
        call();
        return true;
    } catch (const std::exception& e) {
        Log::Warning(std::string("[FullscreenAds] ") + what + ": " + e.what());
        End();
        return false;
    }
}

/// Only what he has seen counts.
void ResumeAppOpenAds::NoteOpened()
{
    if (!visit->ad->Displayed() || std::exchange(visit->opened, true)) return;
    if (visit->placement == Placement::Apply) {
        appliedShown = true;
        return;
    }
    nextAppOpen = Clock().Real() + double(ResumeAdPolicy::AppOpenCooldownSeconds);
    auto* store = world.Made<Preferences>();
    if (!store) return;
    store->Set(LastAppOpenKey, std::to_string(UnixSeconds()));
    Log::Guarded("The time of the last ad", [store] { store->Flush(LastAppOpenKey); });
}

void ResumeAppOpenAds::End() { visit.reset(); }

void ResumeAppOpenAds::Frame()
{
    if (!visit) return;
    visit->cover.Frame();
    const bool late = Clock().Real() > visit->began + LoadTimeout;
    if (!visit->shows && (late || Net::Network::Reach() == Net::Network::Reachability::None)) Disabled();
}

void ResumeAppOpenAds::Paused(bool inBackground)
{
    if (!rewarded) return;
    if (inBackground) {
        // Worked out before the visit is broken off below, while Busy() still counts it. On the
        // way back, an ad needs this flag and also a departure told by the service.
        leftGame = !suppressDeparture && !rewarded->Busy() && gameReady();
        if (visit && !visit->shows) Disabled();
    } else if (const bool away = departures->exchange(0) > 0; std::exchange(leftGame, false) && away && gameReady())
        Begin(Placement::Return);
    suppressDeparture = false;
}

void ResumeAppOpenAds::Focused(bool on)
{
    if (!rewarded) return;
    if (on) suppressDeparture = false;
    else if (rewarded->Busy()) suppressDeparture = true;
    // Before the ad is requested, a lost focus is let pass, since a privacy form may have taken
    // it.
    if (!on && visit && visit->ad && !visit->shows) Disabled();
}

/// Phones complain once more when a game comes back.
void ResumeAppOpenAds::LowMemory()
{
    if (!visit || visit->shows) return;
    // A warning 0.3 seconds after the start is ignored while there is headroom; one after 0.6
    // seconds ends the visit.
    if (Clock().Real() - visit->began > SettlesIn || !Device::Of(world).HasHeadroom()) Disabled();
}

void ResumeAppOpenAds::Disabled()
{
    // The flow stops first, because Play() holds a reference to the ad inside the visit.
    flow.Stop();
    End();
}

}
