/*
 * Runs the steps before the first ad one after the other: bring consent up to date, show the form,
 * then start the ads service. Begin and ShowOptions each start a sequence, and `step` tells how
 * far it is and keeps a second one from starting. A step that fails leaves its reason in `error`,
 * which ends the run; the next Begin does just what is still missing. Beside them StandStill
 * watches the focus and holds the game while a form lies over it.
 */
#include "game/ads/ad_service_preparation.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "game/ads/ads_mediation.h"
#include "game/ads/max_ad_eligibility.h"
#include "game/character/moment.h"

namespace KelboGame::Ads {

using namespace Engine;
using Character::TakenOver;
using Platform::Advertising;
using Platform::Device;

COMPONENT(AdServicePreparation)

namespace {

constexpr double NetworkTimeout = 15, FormTimeout = 15;    // seconds
constexpr double AfterFocus = 0.75;                        // seconds, in which a closed form may still answer
constexpr double Glance = 1;                               // seconds at the notifications, at most

std::string Told(const char* what, const Advertising::Failure& failure)
{
    return what + std::to_string(failure.code) + " " + failure.text;
}

}

Advertising& AdServicePreparation::Services() const { return *Device::Of(world).advertising; }
bool AdServicePreparation::SkipsConsent() const { return Device::Of(world).development; }

bool AdServicePreparation::HasConsent() const
{
    // Both are needed: the service may still allow ads from earlier, but in this session consent
    // must have been looked at first.
    return consentChecked && (SkipsConsent() || Services().MayRequestAds());
}

void AdServicePreparation::Begin()
{
    // While the player changes his options a new run can't start. The wish is kept, and
    // ChangeOptions prepares the ads once he is done.
    wanted |= step == Step::Options;
    if (Running() || Ready()) return;
    error.clear();
    Start(Prepare());
}

void AdServicePreparation::ShowOptions()
{
    if (Running()) return;
    error.clear();
    Start(ChangeOptions());
}

Sequence AdServicePreparation::Prepare()
{
    // Puts the old step back however the sequence ends: Idle after Begin, Options within
    // ChangeOptions. Without it Running would stay true and block every later run.
    const Restore running(step, Step::Consent);
    if (!HasConsent()) co_await RefreshConsent();
    if (error.empty() && !initialized) co_await Initialize();
}

/// What he answers counts from the next ad on.
Sequence AdServicePreparation::ChangeOptions()
{
    const Restore running(step, Step::Options);
    wanted = false;
    co_await AskWith(&Service::ShowOptions);
    // What was known is out of date now. The next preparation asks for consent anew, and until
    // then a stored NotApplicable counts as stale.
    MaxPrivacyFlags::CmpRefreshed = consentChecked = false;
    if (!wanted) co_return;
    // A failed options form must not hold up the ad that is waiting, for Prepare goes on to
    // Initialize just when there is no error.
    error.clear();
    co_await Prepare();
}

/// A service that can't even be asked is one that doesn't answer.
template<class Call> bool AdServicePreparation::Asks(const char* otherwise, Call call)
{
    try {
        call();
        return true;
    } catch (const std::exception& e) {
        error = otherwise + std::string(e.what());
        return false;
    }
}

Sequence AdServicePreparation::RefreshConsent()
{
    consentChecked = SkipsConsent();
    if (consentChecked) co_return;
    step = Step::Consent;
    MaxPrivacyFlags::CmpRefreshed = false;
    const auto* asked = MaxAdEligibility::Player;
    // In doubt he is treated as a child: with no player to ask, or any answer but Adult.
    const bool child = !asked || asked->Choice() != MaxAdEligibility::Age::Adult;
    const Closed updated(world);
    if (!Asks("Privacy check failed: ", [&] { Services().UpdateConsent(child, updated.Taker()); })) co_return;
    const double latest = Clock().Real() + NetworkTimeout;
    const auto answered = [&updated, latest, this] { return updated.Came() || Clock().Real() > latest; };
    co_await Until(answered);
    if (!updated.Came()) {
        error = "Privacy check timed out.";
        co_return;
    }
    const auto& failure = *updated;
    AdDiagnostics::Consent("update", !failure);
    if (failure) error = Told("Privacy update failed: ", *failure);
    else {
        step = Step::Form;
        co_await AskWith(&Service::ShowForm);
        MaxPrivacyFlags::CmpRefreshed = error.empty();
        AdDiagnostics::Consent("form", error.empty());
    }
    // Asked even if the update or the form failed, since an earlier consent may still hold; then
    // the error is dropped. After a timeout this isn't reached, so consent counts as unchecked and
    // is asked for again.
    consentChecked = Services().MayRequestAds();    // perhaps from an earlier day
    if (consentChecked) error.clear();
    else if (error.empty()) error = "Privacy authorization is unavailable.";
}

Sequence AdServicePreparation::AskWith(void (Service::*form)(Service::Answer))
{
    const Closed closed(world);
    if (!Asks("Consent form unavailable: ", [&] { (Services().*form)(closed.Taker()); })) co_return;
    // An older watcher may still be waiting for a form that came late. It has to end before
    // `formGone` is cleared, or it could set it for this form.
    still.Stop();
    formGone = false;
    still = Start(StandStill(closed));
    const double latest = Clock().Real() + FormTimeout;
    const auto over = [&closed, latest, this] {
        // The time limit holds until the form is seen. After that the player may take as long as
        // he likes, and the end is his answer or the form's going without one.
        return closed.Came() || formGone || (!formSeen && Clock().Real() > latest);
    };
    co_await Until(over);
    if (!closed.Came()) error = "Consent form unavailable: it didn't answer";
    else if (*closed) error = Told("Consent form failed: ", **closed);
}

/// While it loads the game runs. It may come after everybody has given up waiting for it, and what takes the focus
/// before may be something else.
Sequence AdServicePreparation::StandStill(Closed closed)
{
    const auto comes = [&closed, this] {
        return closed.Came() || !Services().GameHasFocus() || (step == Step::Idle && HasConsent());
    };
    while (true) {
        co_await Until(comes);
        // Answered before it took the focus, or consent came in another way: there is nothing to
        // stand still for.
        if (closed.Came() || Services().GameHasFocus()) co_return;
        const double came = Clock().Real();
        double left = came;
        {
            const Restore seen(formSeen, true);
            const TakenOver taken(*player, TakenOver::Time | TakenOver::Sound);
            // `left` is the last moment without focus. The game is held until the answer comes or
            // the focus has been back for more than 0.75 seconds, as the answer may come a little
            // after the form closes.
            for (; !closed.Came() && Clock().Real() - left <= AfterFocus; co_await NextFrame())
                if (!Services().GameHasFocus()) left = Clock().Real();
        }
        // Away for 0.4 seconds is a glance, and the loop waits on for the form. Away for 5 seconds
        // without an answer means the form is gone, which ends the wait in AskWith.
        formGone |= left - came >= Glance;
    }
}

Sequence AdServicePreparation::Initialize()
{
    step = Step::Initialize;
    if (!Device::Of(world).HasHeadroom()) {
        error = "Ads initialization deferred: low memory";
        co_return;
    }
    const Reply<Advertising::Adapters> started(world);
    const auto start = [&] {
        // The privacy settings must be in place before the service starts, so both are in one
        // call, and a failure in either one is reported the same way.
        AdsMediation::ApplyPrivacy(Services());
        Services().Start(started.Taker());
    };
    if (!Asks("Ads initialization failed: ", start)) co_return;
    const auto answered = [&started] { return started.Came(); };
    co_await Until(answered);
    AdDiagnostics::Initialized(*started);
    initialized = true;
    // Consent may have changed while the service was starting. The service stays initialized, so
    // the next run only has to settle the consent.
    if (!HasConsent()) error = "Privacy authorization changed.";
}

}
