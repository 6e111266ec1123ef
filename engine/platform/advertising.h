#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine::Platform {

/// What tools that ask for consent leave on a phone, in the forms of the IAB.
class PrivacyStrings {
public:
    using Values = std::vector<std::pair<std::string, std::string>>;    // in the phone's order

    virtual ~PrivacyStrings() = default;
    virtual Values Preferences() = 0;
    virtual std::string Decode(const std::string& gpp, const std::string& sections) = 0;    // the name of a reason
};

/// Advertisements and the consent to them: foreign services, which a phone brings along. They answer on any thread,
/// late, twice or never, but not after their end.
class Advertising : public PrivacyStrings {
public:
    struct Failure {
        int code = 0;
        std::string text;
    };
    using Outcome = std::optional<Failure>;    // none: it went well
    using Answer = std::function<void(const Outcome&)>;

    // Consent. A form that nobody has to see is closed at once.
    enum class Consent : std::int32_t { Unknown, NotRequired, Required, Obtained };
    virtual void UpdateConsent(bool underAge, Answer updated) = 0;
    virtual Consent Status() const = 0;
    virtual bool MayRequestAds() const = 0;
    virtual bool OptionsRequired() const = 0;
    virtual void ShowForm(Answer closed) = 0;
    virtual void ShowOptions(Answer closed) = 0;

    // The service, and the two networks behind it that need to be told of their own.
    struct Adapter {
        std::string name;
        bool ready = false;
        std::int64_t latencyMs = 0;
    };
    using Adapters = std::optional<std::vector<Adapter>>;    // none: it doesn't tell
    virtual void Start(std::function<void(const Adapters&)> started) = 0;
    virtual void TagUnderAge(bool on) = 0;
    virtual void SetDoNotSell(bool on) = 0;        // the first network
    virtual void SetMixedAudience(bool on) = 0;    // this and all below: the second
    virtual void SetDataOptions(const std::vector<std::string>& options, int country, int state) = 0;

    enum class Format : std::int32_t { Rewarded, Interstitial, AppOpen };
    class Ad {    // its destructor frees it
    public:
        struct Events {
            std::function<void()> opened, seen, rewarded, closed;
            std::function<void(const Failure&)> failed;
        };
        virtual ~Ad() = default;
        virtual bool CanShow() const = 0;
        virtual void Show(Events events) = 0;
    };
    struct Tried {
        std::string adapter;    // its class
        int error = 0;          // 0: none
        std::int64_t latencyMs = 0;
    };
    struct Response {
        std::string adapter;    // that filled it
        std::vector<Tried> tried;
    };
    struct Loaded {
        std::shared_ptr<Ad> ad;    // none: there is none, or it failed
        Outcome failure;
        std::optional<Response> response;
    };
    virtual void Load(Format format, const std::string& unit, std::function<void(const Loaded&)> loaded) = 0;

    virtual bool GameHasFocus() const = 0;                          // the game's own window, and nothing before it
    virtual void WhenGameLeaves(std::function<void()> call) = 0;    // for the background, not for an ad

    virtual void Sample() {}    // in each frame
    virtual void Left() {}      // the game is in the background now
};

}
