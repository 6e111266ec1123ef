/*
 * Leads the player through an ad he asked for, and hands him its reward. Watch() makes an Attempt,
 * which keeps the reward, the card, the ad and the hold on the game, and Play() takes it through
 * its stages until Finish() or Fail() closes it. Offer() and the age question are attempts of
 * their own, with a card but no ad. End() destroys the attempt and returns its reward, and only
 * then do the caller's functions for completed or unavailable run; the grant alone is called
 * earlier, while the ad is still there.
 */
#include "game/ads/rewarded_ads.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/platform/device.h"
#include "game/ads/mobile_ad_units.h"
#include "game/ads/resume_app_open_ads.h"
#include "game/base/creator_edition.h"
#include "game/base/phone_notices.h"

#include <cstdio>

namespace KelboGame::Ads {

using namespace Engine;
using Character::TakenOver;
using Platform::Device;
using Format = AdDiagnostics::Format;

COMPONENT(RewardedAds)

namespace {

constexpr double SettlesAfterwards = 0.35;    // seconds between an ad's end and the game
// Both tables are indexed by Stage and must keep its order: these names go to the log, the texts
// below to the card.
constexpr const char* StageNames[] = {"Consent", "ConsentForm", "Initialize", "Load",
                                      "Ready",   "Show",        "Offer",      "AgeCheck"};
constexpr const char* StageTexts[] = {"Checking ad privacy...",
                                      "Checking privacy choices...",
                                      "Preparing ad service...",
                                      "Loading ad...",
                                      "Ad ready...",
                                      "Showing ad...",
                                      "Watch a short ad to unlock your reward.",
                                      "Select your age range."};
constexpr const char *OnPhones = "Rewarded ads are available on Android.", *Saved = "Reward saved.",
                     *NotNow = "Ad unavailable. Please try again later.",
                     *Without = "No ad available. Continuing this time.",
                     *Left = "Ad not completed. No reward was granted.",
                     *NotSaved = "Unable to save reward. Please try again.",
                     *NoOptions = "Privacy options unavailable. Please try again.";

}

RewardedAds::Attempt::Attempt(RewardedAds& ads, Reward reward)
    : reward(std::move(reward)),
      number(++ads.attempts),
      began(ads.Clock().Real()),
      still(*ads.player, TakenOver::Time | TakenOver::Sound)
{}

void RewardedAds::Started()
{
    // Supported() asks for the same two, so what lies behind that check can use eligibility and
    // preparation.
    auto* service = Device::Of(world).advertising.get();
    if (!service || !player) return;
    phone = world.First<PhoneNotices>();
    eligibility.emplace(world, *service);
    preparation = object.Add<AdServicePreparation>();
    preparation->player = player;
    Character::Moment::Of(world).Ask(*this, Character::Busy::Advertisement, [this] { return Busy(); });
}

/// A developer's run does without consent, focus and report.
bool RewardedAds::Editor() const { return Device::Of(world).development; }

bool RewardedAds::Supported() const
{
    return player && Device::Of(world).advertising && !MobileAdUnits::Rewarded.empty();
}
// A form can also be opened from the privacy options, where there is no attempt.
bool RewardedAds::FlowActive() const { return attempt || (preparation && preparation->FormSeen()); }
bool RewardedAds::Busy() const { return FlowActive() || (unasked && unasked->Busy()); }
bool RewardedAds::AwaitsAge() const { return eligibility->Choice() == MaxAdEligibility::Age::Unknown; }

/// Whoever asks while something runs asked by mistake, and hears nothing.
bool RewardedAds::Free() const { return !Busy() && (Editor() || !AwaitsAge()); }

void RewardedAds::Begin(Reward reward) { attempt = std::make_unique<Attempt>(*this, std::move(reward)); }

/// Everything is given back before anything of the caller's runs, so that he may begin anew.
RewardedAds::Reward RewardedAds::End()
{
    Reward reward = std::move(attempt->reward);
    // The pointer is already null while the old attempt is destroyed, so nothing that runs during
    // its clean-up finds a half-dead one.
    std::exchange(attempt, nullptr);
    return reward;
}

void RewardedAds::Enter(Stage stage)
{
    // The card must have been made by now. Begin() alone leaves it empty.
    attempt->stage = stage;
    attempt->card->Tell(StageTexts[int(stage)]);
}

void RewardedAds::Watch(Reward reward)
{
    if (CreatorEdition::Enabled) return CreatorEdition::CompleteReward(reward.grant, reward.completed);
    if (!Supported()) return Notice(OnPhones);
    if (!Free()) return;
    if (AwaitsAge()) return AskAge([this, reward] { Watch(reward); });
    AdDiagnostics::Record(AdDiagnostics::Event::Watch, Format::Rewarded, 0, 0);
    Begin(std::move(reward));
    // The text comes from the attempt, as the parameter has been moved from. The card also has to
    // exist before Play() starts, which enters a stage at once.
    attempt->card.emplace(*this, AdCard::Kind::Loading, "REWARDED AD", attempt->reward.text,
                          std::vector<AdCard::Option>{}, [this] { Cancel(); });
    flow = Start(Play());
}

void RewardedAds::Offer(Reward reward)
{
    if (CreatorEdition::Enabled) return CreatorEdition::CompleteReward(reward.grant, reward.completed);
    if (!Supported() || !Free()) return;
    Begin(std::move(reward));
    // End() runs before Watch() is entered: it closes the offer and hands its reward on. With the
    // offer still open, Busy() would make Watch() return without a word.
    const std::vector<AdCard::Option> watch{{"Watch Ad", [this] { Watch(End()); }}};
    attempt->card.emplace(*this, AdCard::Kind::Offer, "UNLOCK & PLAY", attempt->reward.text, watch,
                          [this] { Cancel(); });
    Enter(Stage::Offer);
}

void RewardedAds::AskAge(std::function<void()> then)
{
    using Age = MaxAdEligibility::Age;
    const auto answer = [this, then = std::move(then)](Age age) {
        return [this, then, age] {
            // Saved first, so that whatever follows finds the choice, and ended before it follows,
            // so that it may begin an attempt of its own.
            eligibility->Save(age);
            End();
            then();
        };
    };
    Begin({});
    const std::vector<AdCard::Option> answers{{"Under 18", answer(Age::Under18)},
                                              {"18 or older", answer(Age::Adult)},
                                              {"Prefer not to say", answer(Age::Undisclosed)}};
    // There is no way to cancel, and Cancel() refuses this stage too: one of the answers has to be
    // given. Not wanting to say is an answer of its own, distinct from the Unknown that
    // AwaitsAge() looks for.
    attempt->card.emplace(*this, AdCard::Kind::Question, "AGE RANGE", "You can keep playing with any choice.", answers,
                          nullptr);
    Enter(Stage::AgeCheck);
}

void RewardedAds::PrepareAtStartup()
{
    // The exchange stands last, so a call that fails an earlier test doesn't use up the one
    // preparation.
    if (CreatorEdition::Enabled || !Supported() || Editor() || std::exchange(prepared, true)) return;
    if (AwaitsAge()) AskAge([this] { preparation->Begin(); });
    else preparation->Begin();
}

/// From the player's wish to his reward. Loading may take any time: he can cancel.
Sequence RewardedAds::Play()
{
    using Step = AdServicePreparation::Step;
    preparation->Begin();
    // The stage is entered anew each frame, so the card follows the preparation from step to step.
    for (; preparation->Running(); co_await NextFrame())
        Enter(preparation->Phase() == Step::Form         ? Stage::ConsentForm
              : preparation->Phase() == Step::Initialize ? Stage::Initialize
                                                         : Stage::Consent);
    if (!preparation->Ready())
        co_return Fail(preparation->Error().empty() ? "Privacy authorization is no longer available."
                                                    : preparation->Error());

    Enter(Stage::Load);
    const auto age = eligibility->Choice();
    std::optional<ServedAd>& ad = attempt->ad;
    if (!Asks("Ad load failed: ", [&] { ad.emplace(world, Format::Rewarded, MobileAdUnits::Rewarded); })) co_return;
    co_await Until([&ad] { return ad->Came(); });
    // The ad was requested for the age range and consent of that moment. If either has changed
    // while it loaded, it is not shown.
    if (!ad->Usable() || !preparation->HasConsent() || eligibility->Choice() != age)
        co_return Fail("Ad load failed: " + ad->Error());

    Enter(Stage::Ready);
    co_await Until([this] { return world.HasFocus() || Editor(); });
    // Waiting for the focus may have taken long, so ad and consent are asked once more.
    if (!ad->Usable() || !preparation->HasConsent()) co_return Fail("The loaded ad is no longer available.");
    // From this stage on Cancel() does nothing, so it has to be entered before the ad is shown.
    Enter(Stage::Show);
    attempt->card->Commit();
    // Grant() can count on the attempt: ending it destroys the ad, and a destroyed ad passes no
    // more messages on.
    if (!Asks("Ad presentation exception: ", [&] { ad->Show([this] { Grant(); }); })) co_return;
    for (; !ad->Over(); co_await NextFrame())
        if (ad->Displayed()) attempt->card->Hide();
    if (ad->Failed()) co_return Fail("Ad presentation failed: " + ad->Error());

    const double earliest = Clock().Real() + SettlesAfterwards;
    co_await Until([this, earliest] { return Clock().Real() >= earliest && (world.HasFocus() || Editor()); });
    Finish();
}

/// What the service throws ends the attempt.
template<class Call> bool RewardedAds::Asks(const char* otherwise, Call call)
{
    try {
        call();
        return true;
    } catch (const std::exception& e) {
        // Fail() has destroyed the attempt, and with it the ad that Play() refers to. After false
        // the caller must return at once.
        Fail(otherwise + std::string(e.what()));
        return false;
    }
}

/// While the ad still runs: whatever happens to it then, the reward is his.
void RewardedAds::Grant()
{
    attempt->reported = true;
    // Without a grant, or with one that returns false, the ad is reported but not earned. Finish()
    // then says that the reward was not saved, instead of that the ad was left.
    Log::Guarded("A reward", [this] { attempt->earned = attempt->reward.grant && attempt->reward.grant(); });
}

void RewardedAds::Finish()
{
    // Copied, because End() destroys the attempt they stand in.
    const bool reported = attempt->reported, earned = attempt->earned;
    const Reward reward = End();
    if (!earned) Notice(reported ? NotSaved : Left);
    else if (reward.completed) reward.completed();
}

/// Where nothing was shown, it holds up nobody.
void RewardedAds::Fail(const std::string& why)
{
    char elapsed[32];
    std::snprintf(elapsed, sizeof elapsed, "%.2f", Clock().Real() - attempt->began);
    Log::Warning("[RewardedAds] attempt=" + std::to_string(attempt->number) +
                 " stage=" + StageNames[int(attempt->stage)] + " elapsed=" + elapsed + " " + why);
    // A report counts as seen even if the ad never said that it opened.
    const bool earned = attempt->earned, seen = attempt->reported || (attempt->ad && attempt->ad->Displayed());
    const Reward reward = End();
    // An earned reward is completed in spite of the failure. If the ad was seen but nothing
    // earned, nobody is called and the player reads NotNow. If nothing was seen, the caller's
    // unavailable runs, as when the load fails; without one it is NotNow again.
    const auto& next = earned ? reward.completed : seen ? nullptr : reward.unavailable;
    Notice(earned ? Saved : next ? Without : NotNow);
    if (next) next();
}

void RewardedAds::Cancel()
{
    if (!attempt || attempt->stage == Stage::Show || attempt->stage == Stage::AgeCheck) return;
    AdDiagnostics::Record(AdDiagnostics::Event::Cancel, Format::Rewarded, 0, 0);
    // Play() must not go on once its attempt is gone. The reward that End() returns is dropped, so
    // the caller hears nothing of a cancelled attempt.
    flow.Stop();
    End();
}

bool RewardedAds::PrivacyOptionsRequired() const
{
    return !CreatorEdition::Enabled && Supported() && !Editor() && Device::Of(world).advertising->OptionsRequired();
}

void RewardedAds::ShowPrivacyOptions()
{
    if (PrivacyOptionsRequired() && !Busy() && !preparation->Running()) Start(ChangeOptions());
}

Sequence RewardedAds::ChangeOptions()
{
    preparation->ShowOptions();
    co_await Until([this] { return !preparation->Running(); });
    if (preparation->Error().empty()) co_return;
    co_await Until([this] { return !Character::Moment::Of(world).Is(Character::Busy::Settings); });    // they cover it
    Notice(NoOptions);
}

void RewardedAds::Notice(const char* text) const
{
    if (phone) phone->Notify(text);
    else Log::Message(text);
}

void RewardedAds::Frame()
{
    if (!attempt) return;
    attempt->card->Frame();
    auto& input = world.Use<Input>();
    // Both are taken before they are compared: an || between the two calls would leave the second
    // key lying whenever the first was pressed.
    const bool escape = input.Take(Key::Escape), east = input.Take(Key::PadEast);    // neither is left for others
    if (escape || east) Cancel();
}

void RewardedAds::Paused(bool on)
{
    // A phone may kill a game in the background without another call, so this is the time to
    // write.
    if (on && !Editor()) AdDiagnostics::Flush();
}

void RewardedAds::Quitting() { Paused(true); }

/// Nobody is there any more whom its end could tell something.
void RewardedAds::Disabled() { attempt.reset(); }

}
