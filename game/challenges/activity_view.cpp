#include "game/challenges/activity_view.h"

#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/character/touch_disc.h"
#include "game/ui/layers.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr Vec2 Score{350, 90};
constexpr float Low = -180, High = -63;                   // of the score, below a car's buttons or beside them
constexpr float ButtonsLeft = 540, ButtonsRight = 210;    // units, as far as these reach in
constexpr float WideForInvite = 1480;                     // from which on there is room for that, too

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
    score = Panel(*safe, "Challenge score", {{0, High}, Score, Top}).box;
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
    const float aside = ButtonsLeft + Score.x / 2 - width / 2;
    if (!drives) score->position = Vec2{0, High};
    else if (width - ButtonsLeft - ButtonsRight < Score.x) score->position = Vec2{0, Low};
    else score->position = Vec2{std::max(aside, 0.f), High};
    invite.Layout(width, drives && width < WideForInvite);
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
