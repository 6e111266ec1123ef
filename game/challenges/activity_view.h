#pragma once

#include "game/challenges/challenge.h"
#include "game/challenges/screen/invite_card.h"
#include "game/challenges/screen/next_gate.h"
#include "game/challenges/screen/race_countdown.h"
#include "game/challenges/screen/result_card.h"
#include "game/challenges/screen/score_popup.h"
#include "game/challenges/screen/sports_controls.h"

namespace KelboGame::Challenges {

/// What the screen shows of the town's challenges.
class ActivityView {
public:
    struct Actions {
        std::function<void()> start, cancel, doubleReward, proceed, hit;
        std::function<void(float)> aim;
    };
    void Build(Engine::Object& owner, Actions does);

    /// For what a sport lays over the street: surfaces that swipes begin on, their trail. All cards lie above it.
    Engine::Ui::Box& Court() { return *court; }

    void Invite(const ActivityPoint* spot);    // none: nothing is offered
    void Notice(std::string_view text) { invite.Notice(text); }

    struct Now {
        bool canHit = false, canDouble = false, doubled = false;
        bool unpaid = false;    // a result that the bank couldn't save
    };
    void Refresh(Round& round, Now now);    // in each frame of a challenge, and behind its result
    void Hide();
    void Animate();    // in every frame

private:
    void BuildScore(std::function<void()> cancel);
    void Layout();

    Engine::Ref<Engine::Ui::Box> safe, court, score;
    Engine::Ref<Engine::Ui::Label> title, status;
    InviteCard invite;
    ResultCard result;
    SportsControls sports;
    NextGate gate;
    ScorePopup popup;
    RaceCountdown countdown;
};

}
