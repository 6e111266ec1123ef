/*
 * Carries one ad from its request to its end. The service's answers are posted to the main thread
 * and change a State there, which they share with the ServedAd and which may outlive it. The owner
 * polls: Came() and Usable() after the request, then Show(), then Over() each frame. Destroying
 * the object makes later messages count for nothing.
 */
#include "game/ads/served_ad.h"

#include "engine/core/world.h"
#include "engine/platform/device.h"
#include "game/ads/ads_mediation.h"

namespace KelboGame::Ads {

using namespace Engine;
using Platform::Advertising;
using enum AdDiagnostics::Event;

namespace {

constexpr double FirstLook = 5, AfterFocus = 0.75, BetweenLooks = 1;    // seconds
constexpr double Glance = 1, OpensWithin = 20;                          // seconds: at the notifications, at most

Advertising& ServiceOf(World& world) { return *Platform::Device::Of(world).advertising; }

}

/// Only the main thread reads and writes it.
struct ServedAd::State {
    Format format{};
    int request = 0;
    bool dropped = false, displayed = false, earned = false, closed = false;
    std::optional<Advertising::Loaded> loaded;
    std::optional<Advertising::Failure> failure;

    void Take(const Advertising::Loaded& answer)
    {
        // An answer with both an ad and a failure counts as failed.
        const bool came = answer.ad && !answer.failure;
        AdDiagnostics::Record(came ? LoadSucceeded : LoadFailed, format, request,
                              answer.failure ? answer.failure->code : 0);
        AdDiagnostics::Response(request, format, answer.response);
        if (dropped || loaded) AdDiagnostics::Record(LoadDiscarded, format, request, 0);
        else loaded = answer;
    }
};

ServedAd::ServedAd(World& world, Format format, const std::string& unit)
    : world(world), state(std::make_shared<State>())
{
    state->format = format;
    if (unit.empty()) {    // this place is switched off
        // An empty answer makes Came() true and Usable() false, so whoever waits for it goes on at
        // once.
        state->loaded.emplace();
        return;
    }
    state->request = AdsMediation::CreateRequest(ServiceOf(world), format);
    ServiceOf(world).Load(format, unit, [&world, state = state](const Advertising::Loaded& answer) {
        world.Post([state, answer] { state->Take(answer); });
    });
}

ServedAd::~ServedAd()
{
    state->dropped = true;
    // Freed here, since the service's callbacks may keep the State itself alive for longer.
    if (state->loaded) state->loaded->ad.reset();
}

bool ServedAd::Came() const { return state->loaded.has_value(); }

bool ServedAd::Usable() const
{
    // CanShow() is asked anew on each call, so ask right before showing. Show() relies on there
    // being an ad.
    return Came() && state->loaded->ad && !state->loaded->failure && state->loaded->ad->CanShow();
}

std::string ServedAd::Error() const
{
    if (state->failure) return state->failure->text;
    return Came() && state->loaded->failure ? state->loaded->failure->text : "No eligible ad available.";
}

void ServedAd::Show(std::function<void()> rewarded)
{
    latest = world.clock.Real() + OpensWithin;
    AdDiagnostics::Record(AdDiagnostics::Event::Show, state->format, state->request, 0);
    // Wraps a handler for the service: the facts are copied and posted, and dropped is read only
    // on the main thread, so an ad destroyed in between is noticed.
    const auto told = [this](auto happened) {
        return [&world = world, state = state, happened](const auto&... facts) {
            world.Post([state, happened, facts...] {
                if (!state->dropped) happened(*state, facts...);
            });
        };
    };
    state->loaded->ad->Show({
        .opened = told([](State& ad) { ad.displayed = true; }),
        .seen = told([](State& ad) {
            ad.displayed = true;
            AdDiagnostics::Record(Impression, ad.format, ad.request, 0);
        }),
        .rewarded = told([rewarded = std::move(rewarded)](State& ad) {
            ad.displayed = true;
            // A second report of the same reward ends here, so it is granted once.
            if (std::exchange(ad.earned, true)) return;
            AdDiagnostics::Record(Reward, ad.format, ad.request, 0);
            rewarded();
        }),
        .closed = told([](State& ad) { ad.displayed = ad.closed = true; }),    // not each one says that it opened
        .failed = told([](State& ad, const Advertising::Failure& failure) {
            AdDiagnostics::Record(ShowFailed, ad.format, ad.request, failure.code);
            if (!ad.failure) ad.failure = failure;
        }),
    });
}

bool ServedAd::Displayed() const { return state->displayed; }
bool ServedAd::Failed() const { return state->failure.has_value(); }

/// Not each one says that it has come, or gone. Then the focus tells, which the game loses to other things, too.
bool ServedAd::Over()
{
    if (state->closed || state->failure) return true;
    const double now = world.clock.Real();
    if (state->displayed && !std::exchange(seen, true)) nextLook = now + FirstLook;
    // Each change of focus, either way, puts off the next look by 0.75 seconds.
    if (world.HasFocus() != focused) focused = !focused, turned = now, nextLook = now + AfterFocus;
    if (!focused) {
        // A shorter loss, such as a glance at the notifications, is not taken for an ad.
        covered |= now - turned >= Glance;
        return false;
    }
    // Shown at 100 without any sign, it gets until 120. If it opened at 101, took the focus at
    // 101.5 and gave it back at 130, the service is asked from 130.75 on, at most once a second.
    if (now < (seen || covered ? nextLook : latest)) return false;
    nextLook = now + BetweenLooks;
    if (!ServiceOf(world).GameHasFocus()) return false;
    if (!seen) state->failure = {0, "It didn't open."};
    return true;
}

}
