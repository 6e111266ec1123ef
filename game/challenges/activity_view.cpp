#include "game/challenges/activity_view.h"

#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/character/touch_disc.h"
#include "game/ui/beside_head.h"
#include "game/ui/layers.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr Vec2 Score{350, 90};
constexpr float Margin = 32;    // units beside the invitation on the narrowest screen
struct Heights {
    float beside, below;    // a car's buttons
};
constexpr Heights ScoreHeights{-63, -180}, InviteHeights{-100, -240};
constexpr float ButtonsLeft = 540;                         // units, as far as these reach in
constexpr float ButtonsRight = 210, WithSettings = 280;    // the settings are closed to whoever plays

/// As near to the middle as a car's buttons leave room, so that the road ahead is seen.
Vec2 BesideButtons(float width, float card, float right, Heights heights)
{
    if (width - ButtonsLeft - right < card) return {0, heights.below};
    return {std::max(ButtonsLeft + card / 2 - width / 2, 0.f), heights.beside};
}

}

void ActivityView::Build(Object& owner, Actions does)
{
    auto& canvas = owner.world.Create("Activity overlay", &owner).Add<Ui::Canvas>();
    canvas.order = Layer::Challenge;
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    court = safe->New("Court").Fill();
    invite.Build(*safe, std::move(does.start));
    BuildScore(does.cancel);
    result.Build(*safe, {.doubleReward = std::move(does.doubleReward),
                         .proceed = std::move(does.proceed),
                         .leave = std::move(does.cancel)});
    sports.Build(*safe, std::move(does.aim), std::move(does.hit));
    gate.Build(*safe);
    popup.Build(*safe);
    countdown.Build(*safe);
    Hide();
}

void ActivityView::BuildScore(std::function<void()> cancel)
{
    score = Panel(*safe, "Challenge score", {{0, ScoreHeights.beside}, Score, Top}).box;
    title = Label(*score, "Title", {{-15, 21}, {292, 25}}, {});
    status = Label(*score, "Progress", {{0, -13}, {330, 28}}, {.size = 18, .colour = Mint});
    Ui::Button& close = Action(*score, "", {{151, 23}, {32, 32}}, std::move(cancel));
    close.object.name = "Leave challenge";
    Icon(close.box, "x", {}, 18, Ink);
}

void ActivityView::Layout()
{
    const float width = safe->Size().x;
    const bool drives = Character::Moment::Of(safe->world).Is(Character::Busy::Driving);
    const auto at = [&](float card, float right, Heights heights) {
        return drives ? BesideButtons(width, card, right, heights) : Vec2{0, heights.beside};
    };
    score->position = at(Score.x, ButtonsRight, ScoreHeights);
    const auto beside = drives ? std::nullopt : BesideHead::For(InviteCard::Size.x, width);
    if (beside) invite.Layout(beside->scale, {beside->offset, InviteHeights.beside});
    else invite.Layout((width - Margin) / InviteCard::Size.x, at(InviteCard::Size.x, WithSettings, InviteHeights));
}

void ActivityView::Invite(const ActivityPoint* spot)
{
    if (!spot) return invite.Hide();
    Layout();
    invite.Show(*spot);
}

void ActivityView::Refresh(Round& round, Now now)
{
    Layout();
    invite.Hide();
    score->object.SetActive(!round.result);
    title->text = round.spot.title;
    status->text = round.phase == "Countdown" ? "GRID READY  /  3 LAPS" : round.message;
    if (round.result)
        result.Show(round.message, round.result->coins * (now.doubled ? 2 : 1), now.canDouble, now.unpaid);

    const ActivityKind kind = round.spot.kind;
    const bool plays = !round.result, hits = plays && kind == ActivityKind::Badminton;
    hits ? sports.Show(round.aim, now.canHit, round.due) : sports.Hide();
    sports.ShowVibration(plays && !round.spot.Driven());
    gate.Follow(plays ? round.gate : std::nullopt);
    countdown.Follow(round.phase, round.message);
    for (const Round::Word& word : std::exchange(round.words, {})) popup.Show(word.text, word.cheerful);
    if (round.result) popup.Hide();    // the card tells
}

void ActivityView::Hide()
{
    invite.Hide();
    score->object.SetActive(false);
    result.Hide();
    sports.Hide();
    sports.ShowVibration(false);
    gate.Follow({});
    popup.Hide();
    countdown.Hide();
}

void ActivityView::Animate()
{
    if (invite.Shown()) invite.Pulse();
    popup.Animate(safe->Clock().Delta());
    countdown.Animate();
}

}
