#pragma once

#include "game/ads/ad_cover.h"
#include "game/ads/served_ad.h"
#include "game/base/advertisements.h"
#include "game/character/moment.h"

#include <atomic>

namespace KelboGame::Ads {

class RewardedAds;

/// The two ads that come unasked: when the player returns after some time, and once after he has applied new settings.
/// Whatever is wrong with one, he just goes on playing.
class ResumeAppOpenAds final : public BetweenParts {
public:
    enum class Placement { Return, Apply };

    void Initialize(RewardedAds& ads, std::function<bool()> gameReady);    // somebody plays
    bool Busy() const { return visit != nullptr; }
    void AfterSettingsApplied() override { Begin(Placement::Apply); }

    static constexpr int Order = -390;    // after those he asks for
    void Frame() override;
    void Paused(bool inBackground) override;
    void Focused(bool on) override;
    void LowMemory() override;
    void Disabled() override;

private:
    struct Visit {    // and what its end gives back
        Visit(ResumeAppOpenAds& ads, Placement placement);

        const Placement placement;
        const double began;    // real time
        const Character::TakenOver still;
        AdCover cover;
        std::optional<ServedAd> ad;
        bool shows = false, opened = false;
    };

    void Begin(Placement placement);
    bool May(Placement placement) const;
    bool Presentable() const;
    Engine::Sequence Play();
    template<class Call> bool Asks(const char* what, Call call);
    void NoteOpened();
    void End();

    Engine::Ref<RewardedAds> rewarded;
    std::function<bool()> gameReady;
    std::unique_ptr<Visit> visit;
    Engine::Flow flow;    // of the visit

    const std::shared_ptr<std::atomic<int>> departures = std::make_shared<std::atomic<int>>();    // told by the service
    bool leftGame = false;             // he was playing when it went to the background
    bool suppressDeparture = false;    // an ad has taken the focus, and may take the game there
    bool appliedShown = false;         // in this run
    double nextAppOpen = 0;            // this and below in real time
    double retry[2] = {};              // of each placement

public:
    FIELDS(ResumeAppOpenAds, Busy)
};

}
