/*
 * Builds and drives the card that invites the player to a nearby activity. Build has to come
 * first, since the other methods use the card, labels and button it stores. Show fills in title
 * and reward for a spot, while Notice borrows the reward line for a short message that Show leaves
 * alone until its time is up. Layout fits the card to the screen, and Pulse animates the button's
 * colour.
 */
#include "game/challenges/screen/invite_card.h"

#include "game/base/advertisements.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Parts;

namespace {

constexpr Vec2 Size{548, 190};
constexpr float Low = -240, High = -100;
constexpr float Margin = 32;    // units beside it on the narrowest screen
constexpr Colour Bright{1, 0.92f, 0.57f, 1};
constexpr double NoticeLasts = 2;    // seconds
constexpr const char *Start = "START CHALLENGE", *WatchFirst = "<size=18>WATCH AD</size>\nSTART CHALLENGE";

struct Offer {    // what is played, and what one gets for it
    const char *before, *after;
};
// Indexed by the kind of the spot, so the entries must keep the order of that enumeration, and a
// new kind needs one here.
constexpr Offer Offers[] = {{"3 laps  |  1 rival  |  ", " coins"},
                            {"5 shots  |  ", " coins / score"},
                            {"120 seconds  |  ", " coins / pickup"},
                            {"First to 7  |  ", " coins"},
                            {"5 shots  |  ", " coins / score"}};

}

void InviteCard::Build(Ui::Box& safe, std::function<void()> press)
{
    auto& panel = Panel(safe, "Nearby activity", {{0, -110}, Size, Top});
    panel.touchable = false;    // he plays on behind it
    card = panel.box;
    Icon(*card, "trophy", {-231, 21}, 42, Mint);
    title = Label(*card, "Activity", {{29, 34}, {412, 38}}, {.size = 26, .bold = true, .italic = true});
    reward = Label(*card, "Reward", {{29, 0}, {412, 26}}, {.size = 18, .colour = Muted});
    Icon(*card, "flag", {-228, -42}, 22, Cyan);
    Label(*card, "Challenge label", {{-110, -44}, {180, 54}}, {.size = 18, .colour = Cyan}).text = "LOCAL\nCHALLENGE";

    Ui::Button& button = Action(*card, Start, {{119, -42}, {268, 58}}, std::move(press));
    button.offered = true;
    start = button.object.Get<ArcadePanel>();
    Icon(button.box, "play", {111, 0}, 20, Ink);
    auto& words = *button.object.Child("Label")->Get<Ui::Label>();
    words.box.extra = Vec2{220, 54};
    words.box.position = Vec2{-12, 0};
    words.markup = true;
    // Decided once, while building; Show does not look again.
    words.text = Ads::Wanted(safe.world) ? WatchFirst : Start;
}

void InviteCard::Show(const ActivityPoint& spot)
{
    card->object.SetActive(true);
    title->text = spot.title;
    // The title changes at once, but a notice keeps the reward line for its 2 seconds. A later
    // call puts the offer back, so Show has to be called repeatedly.
    if (card->Clock().Unscaled() < noticeUntil) return;
    const Offer& offer = Offers[std::size_t(spot.kind)];
    reward->text = offer.before + std::to_string(spot.reward) + offer.after;
}

void InviteCard::Notice(std::string_view text)
{
    reward->text = std::string(text);
    // Measured in unscaled time, like the test in Show; the two must use the same clock.
    noticeUntil = card->Clock().Unscaled() + NoticeLasts;
}

void InviteCard::Hide() { card->object.SetActive(false); }

void InviteCard::Layout(float width, bool low)
{
    card->position = Vec2{0, low ? Low : High};
    // Shrinks but never grows: a width of 306 leaves 274 units and gives 0.5, and from 580 on it
    // stays 1.
    const float scale = std::min((width - Margin) / Size.x, 1.f);
    card->scale = Vec2{scale, scale};
}

void InviteCard::Pulse()
{
    // Moves the sine from -1..1 to 0..1; one full pulse takes about 3.1 seconds.
    const float pulse = std::sin(2 * float(card->Clock().Unscaled())) * 0.5f + 0.5f;
    const bool chosen = Ui::Screens::Of(card->world).focus.Below(start->object);    // its rim is yellow, too
    start->colour = chosen ? White : Lerp(Mint, Bright, pulse);
}

}
