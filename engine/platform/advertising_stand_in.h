#pragma once

#include "engine/platform/advertising.h"
#include "engine/platform/device.h"

namespace Engine::Platform {

/// Plays a phone's services as the start options say, and does to the game what a phone would do meanwhile. What it
/// shows is data: others draw its sheet and press its buttons.
class AdvertisingStandIn final : public Advertising {
public:
    AdvertisingStandIn(World& world, const Facts& device) : world(world), device(device) {}

    struct Sheet {
        bool form = false;    // it asks for consent; else an advertisement
        Format format{};
        Ad::Events events{};
        Answer answered{};
        double endsAt = 0;    // real time; what was promised is earned then
        bool ended = false;
    };
    const std::optional<Sheet>& Shown() const { return sheet; }
    int SecondsLeft() const;

    enum class Button { Close, Agree, Refuse };
    void Press(Button button);
    void PullDownNotifications(double seconds);    // only the focus is gone meanwhile
    double opensAfter = 0;                         // seconds more, what the game may show now
    static inline bool late = false;               // six more, and a glance at the notifications before

    struct Told {    // by the game
        std::optional<bool> underAge, doNotSell, mixedAudience;
        std::vector<std::string> dataOptions;
    } told;
    int requests = 0;       // for an ad
    Values stored;          // on the phone
    std::string section;    // what its decoder answers
    Consent status = Consent::Unknown;

    Values Preferences() override { return stored; }
    std::string Decode(const std::string&, const std::string&) override { return section; }

    void UpdateConsent(bool underAge, Answer updated) override;
    Consent Status() const override { return status; }
    bool MayRequestAds() const override { return status == Consent::NotRequired || status == Consent::Obtained; }
    bool OptionsRequired() const override { return status == Consent::Obtained; }
    void ShowForm(Answer closed) override;
    void ShowOptions(Answer closed) override;

    void Start(std::function<void(const Adapters&)> started) override;
    void TagUnderAge(bool on) override { told.underAge = on; }
    void SetDoNotSell(bool on) override { told.doNotSell = on; }
    void SetMixedAudience(bool on) override { told.mixedAudience = on; }
    void SetDataOptions(const std::vector<std::string>& options, int, int) override { told.dataOptions = options; }
    void Load(Format format, const std::string& unit, std::function<void(const Loaded&)> loaded) override;

    bool GameHasFocus() const override { return !sheet && world.HasFocus(); }
    void WhenGameLeaves(std::function<void()> call) override { leaves = std::move(call); }
    void Sample() override;
    void Left() override;

private:
    class Showable;
    struct Due {
        double at;
        std::function<void()> act;
    };

    void After(double seconds, std::function<void()> act);
    void Open(double usuallyAfter, std::function<void()> act);
    void Show(Sheet next);
    void Remember(bool agreed);

    World& world;
    const Facts& device;
    std::vector<Due> due;
    std::optional<Sheet> sheet;
    bool covers = false;    // the game pauses for a sheet
    std::function<void()> leaves;
};

}
