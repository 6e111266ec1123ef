#pragma once

#include "game/challenges/activity_point.h"
#include "game/challenges/screen/parts.h"

namespace KelboGame::Challenges {

/// Offers the challenge that is played here.
class InviteCard {
public:
    void Build(Engine::Ui::Box& safe, std::function<void()> start);
    void Show(const ActivityPoint& spot);
    void Notice(std::string_view text);    // for a moment, in place of what one can win
    void Hide();
    void Layout(float width, bool low);    // of the screen, in its units; low: below a car's buttons
    void Pulse();
    bool Shown() const { return card && card->object.IsActive(); }

private:
    Engine::Ref<Engine::Ui::Box> card;
    Engine::Ref<Engine::Ui::Label> title, reward;
    Engine::Ref<ArcadePanel> start;
    double noticeUntil = 0;    // unscaled time
};

}
