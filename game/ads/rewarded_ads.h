#pragma once

#include "game/ads/ad_card.h"
#include "game/ads/ad_service_preparation.h"
#include "game/ads/max_ad_eligibility.h"
#include "game/ads/served_ad.h"
#include "game/base/advertisements.h"
#include "game/character/moment.h"

namespace KelboGame {
class PhoneNotices;
}

namespace KelboGame::Ads {

class ResumeAppOpenAds;

/// Ads that the player watches for a reward, one at a time. Meanwhile the game stands still. Before the first one he is
/// asked for his age range.
class RewardedAds final : public Advertisements {
public:
    // set in the scene
    Engine::Ref<Character::PlayerControls> player;

    bool Supported() const override;
    bool Busy() const override;
    void Watch(Reward reward) override;
    void Offer(Reward reward) override;
    void PrepareAtStartup() override;
    bool PrivacyOptionsRequired() const override;
    void ShowPrivacyOptions() override;

    // for the ads that nobody asks for
    Engine::Ref<ResumeAppOpenAds> unasked;
    bool FlowActive() const;    // something of this class, or a form
    bool AwaitsAge() const;     // he has not told his age range
    AdServicePreparation& Preparation() { return *preparation; }

    static constexpr int Order = -400;    // before all that takes keys
    void Started() override;
    void Frame() override;
    void Paused(bool on) override;
    void Quitting() override;
    void Disabled() override;

private:
    enum class Stage { Consent, ConsentForm, Initialize, Load, Ready, Show, Offer, AgeCheck };
    struct Attempt {    // and what its end gives back
        Attempt(RewardedAds& ads, Reward reward);

        Reward reward;
        const int number;
        const double began;    // real time
        const Character::TakenOver still;
        Stage stage{};
        std::optional<AdCard> card;
        std::optional<ServedAd> ad;
        bool reported = false, earned = false;    // the reward: by the service; it was given and saved
    };

    bool Editor() const;
    bool Free() const;
    void Begin(Reward reward);
    Reward End();
    void Enter(Stage stage);
    void AskAge(std::function<void()> then);
    Engine::Sequence Play();
    template<class Call> bool Asks(const char* otherwise, Call call);
    void Grant();
    void Finish();
    void Fail(const std::string& why);
    void Cancel();
    Engine::Sequence ChangeOptions();
    void Notice(const char* text) const;

    Engine::Ref<AdServicePreparation> preparation;
    Engine::Ref<PhoneNotices> phone;
    std::optional<StoredEligibility> eligibility;
    std::unique_ptr<Attempt> attempt;
    Engine::Flow flow;        // of the attempt
    int attempts = 0;         // begun so far
    bool prepared = false;    // at start-up

public:
    FIELDS(RewardedAds, player, Busy, Supported)
};

}
