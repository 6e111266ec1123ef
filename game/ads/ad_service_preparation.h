#pragma once

#include "engine/platform/advertising.h"
#include "game/ads/reply.h"
#include "game/character/player_controls.h"

namespace KelboGame::Ads {

/// Settles what must be clear before any ad is requested: the player's consent, and that the ads service runs. Whoever
/// needs it calls `Begin` and waits while it is `Running`, alone or with others.
class AdServicePreparation final : public Engine::Component {
public:
    enum class Step { Idle, Consent, Form, Initialize, Options };

    void Begin();          // only what is still missing
    void ShowOptions();    // the player may change his mind
    bool Running() const { return step != Step::Idle || formSeen; }
    Step Phase() const { return step; }
    bool Ready() const { return HasConsent() && initialized; }
    bool HasConsent() const;                              // asked anew each time
    const std::string& Error() const { return error; }    // of the last run; empty: it went well
    bool FormSeen() const { return formSeen; }            // the game stands still beneath it

    Engine::Ref<Character::PlayerControls> player;    // who is asked

private:
    using Service = Engine::Platform::Advertising;
    using Closed = Reply<Service::Outcome>;

    Engine::Sequence Prepare();
    Engine::Sequence ChangeOptions();
    Engine::Sequence RefreshConsent();
    Engine::Sequence AskWith(void (Service::*form)(Service::Answer));
    Engine::Sequence StandStill(Closed closed);
    Engine::Sequence Initialize();
    template<class Call> bool Asks(const char* otherwise, Call call);
    Service& Services() const;
    bool SkipsConsent() const;

    Step step = Step::Idle;
    std::string error;
    bool consentChecked = false, initialized = false;
    bool wanted = false;                        // by an ad, while he changes his mind
    bool formSeen = false, formGone = false;    // gone: without an answer
    Engine::Flow still;

public:
    FIELDS(AdServicePreparation, player, Running, Ready, FormSeen, Error)
};

}
