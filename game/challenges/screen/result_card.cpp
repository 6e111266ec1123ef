#include "game/challenges/screen/result_card.h"

#include "game/base/creator_edition.h"
#include "game/town/city_wallet.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

void ResultCard::Build(Ui::Box& safe, Actions does)
{
    card = Panel(safe, "Challenge result", {{}, {420, 300}}).box;
    Icon(*card, "trophy", {0, 75}, 35, Mint);
    title = Label(*card, "Result", {{0, 27}, {320, 48}}, {.size = 24, .centred = true});
    reward = Label(*card, "Reward", {{0, -22}, {320, 30}}, {.size = 19, .colour = Mint, .centred = true});
    bonus = Action(*card, Ads::CreatorEdition::Enabled ? "Claim 2x coins" : "Watch Ad: 2x coins", {{0, -72}, {372, 43}},
                   std::move(does.doubleReward));
    proceed = Action(*card, "Continue", {{0, -124}, {372, 38}}, std::move(does.proceed));
    leave = Action(*card, "", {{180, 120}, {44, 44}}, std::move(does.leave));
    leave->object.name = "Leave challenge";
    Icon(leave->box, "x", {}, 20, Ink);
    bonus->down = proceed, proceed->up = bonus;
    proceed->down = leave, leave->up = proceed;
}

void ResultCard::Show(const std::string& text, std::int32_t coins, bool doubles, bool unpaid)
{
    title->text = text;
    reward->text = "+" + Town::Coins(coins);
    bonus->object.SetActive(doubles);
    leave->object.SetActive(unpaid);
    Ui::Focus& focus = Ui::Screens::Of(card->world).focus;
    const bool comes = !card->object.IsActive();
    card->object.SetActive(true);
    if (comes) steered = false;
    if (comes || !focus.On()) focus.Set(proceed.Get());    // the button that had it may have left
    steered |= focus.Below(bonus->object) || focus.Below(leave->object);
    for (const Ui::Button* button : {bonus.Get(), proceed.Get(), leave.Get()})
        button->target->colour = steered && focus.On() == button ? White : Mint;
}

void ResultCard::Hide()
{
    Ui::Focus& focus = Ui::Screens::Of(card->world).focus;
    if (focus.Below(card->object)) focus.Set(nullptr);
    card->object.SetActive(false);
}

}
