#include "game/character/standing_idle_variation.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "game/character/busy_hands.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Character {

using Engine::Dice;

COMPONENT(StandingIdleVariation)

namespace {

constexpr const char *Layer = "Standing idle variation", *Style = "IdleStyle", *Relaxed = "Relaxed variation";
constexpr const char* Gestures[] = {"Rest",         "Look around",  "Shoulder ease",   "Hand fidget",
                                    "Glance right", "Breath reset", "Other hand relax"};
constexpr int WithHands = 3, Count = int(std::size(Gestures));
constexpr float Comes = 2.5f, Goes = 12;    // shares of its weight a second
constexpr float PlayedOut = 0.96f;          // share of a gesture
constexpr float StyleLasts[] = {9, 15};     // seconds, from and to

}

float StandingIdleVariation::IdleRate() const
{
    return Engine::Hold(playbackRate * (motor && motor->automated ? 1.18f : 1.26f), 0.95f, 1.35f);
}

void StandingIdleVariation::Enabled()
{
    motor = object.Get<ThirdPersonMotor>();
    figure = motor ? motor->animator : nullptr;
    layer = figure ? figure->LayerIndex(Layer) : -1;
    if (layer < 0) return;
    varied = figure->Has(Gestures[0], layer);
    weight = 0;
    wasStanding = social = false;
    gesture = 0;
    previousGesture = int(initialPhase * 6) + 1;
    nextChange = initialPhase * 1.1f + 0.7f;
    figure->SetNumber(Style, initialStyle);
    figure->SetNumber("IdlePlayback", IdleRate());
    figure->SetLayerWeight(layer, 0);
    figure->Play(varied ? Gestures[0] : Relaxed, layer, initialPhase);
}

void StandingIdleVariation::Disabled()
{
    if (figure && layer >= 0) figure->SetLayerWeight(layer, 0);
}

bool StandingIdleVariation::Standing() const
{
    return figure->Now().state == "Idle" && (!figure->Fading() || figure->Next().state == "Idle") &&
           (!motor->IsEnabled() || motor->Motion() == "Idle");
}

void StandingIdleVariation::Frame()
{
    if (layer < 0 || !figure || !figure->Live() || figure->Hidden()) return;
    const float dt = Clock().Delta();
    const bool standing = Standing() && !BusyHands::Of(figure->object);
    weight = Engine::Towards(weight, standing ? 1 : 0, (standing ? Comes : Goes) * dt);
    figure->SetLayerWeight(layer, weight);
    const bool stood = std::exchange(wasStanding, standing);
    if (!standing) return;
    if (!stood) {
        if (varied) Play(0, 0.3f);
        nextChange = std::max(nextChange, 0.65f);
    }
    if (!varied) return ChangeStyle(dt);
    if (!talker) talker = object.Below<Talker>(true);
    if (talker && talker->Talking()) return Converse();
    if (std::exchange(social, false)) Rest();
    if (gesture != 0) {
        if (!figure->Fading(layer) && figure->Now(layer).share >= PlayedOut) Rest();
        return;
    }
    nextChange -= dt;
    if (nextChange > 0) return;
    previousGesture = ChooseGesture();
    Play(previousGesture, 0.36f);
    if (gesture == 0) nextChange = 1.5f;
}

void StandingIdleVariation::ChangeStyle(float seconds)
{
    nextChange -= seconds;
    if (nextChange > 0) return;
    figure->SetNumber(Style, 1 - figure->Number(Style));
    nextChange = Dice.Between(StyleLasts[0], StyleLasts[1]);
}

void StandingIdleVariation::Converse()
{
    const int wanted = talker->Speaking() ? WithHands : 0;
    if (!std::exchange(social, true) || gesture != wanted) Play(wanted, 0.45f);
}

void StandingIdleVariation::Play(int next, float seconds)
{
    gesture = next;
    figure->Fade(Gestures[next], seconds, layer);
}

void StandingIdleVariation::Rest()
{
    nextChange = Dice.Between(1.1f, 2.4f);
    Play(0, 0.36f);
}

/// Never the same twice in a row; 0 when there is no other. Alone nobody talks with his hands.
int StandingIdleVariation::ChooseGesture() const
{
    std::array<int, Count> known;
    int count = 0;
    for (int i = 1; i < Count; i++)
        if (i != previousGesture && i != WithHands && figure->Has(Gestures[i], layer)) known[std::size_t(count++)] = i;
    return count ? known[std::size_t(Dice.Below(count))] : 0;
}

}
