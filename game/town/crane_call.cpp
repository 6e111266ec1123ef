#include "game/town/crane_call.h"

#include "game/town/dashboard_parts.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Vec2 At{0.5f, 0.58f};
constexpr Colour Back{0.09f, 0.11f, 0.12f, 0.76f};
constexpr float Pops = 0.38f, Small = 0.82f, Large = 1.07f;    // seconds; scales
constexpr float Shown = 0.9f, Fades = 5;                       // alpha, and its change in a second

}

void CraneCall::Build(Ui::Box& safe, Ui::Label& hint, std::function<void()> calls)
{
    Ui::Picture& back = Plate(safe, "Call crane", At, {0, 20}, {122, 90});
    back.colour = Back;
    fade = back.box.Add<Ui::Fade>();
    fade->alpha = 0;
    Sign(back.box, "tow-truck", {0, 9}, {40, 40});
    Words(back.box, "Call crane label", {0, -25}, {100, 22}, 12).text = "CALL CRANE";
    Explain(back.box, "Call crane", hint);
    button = back.box.Add<Ui::Button>();
    button->target = back;
    button->clicked = std::move(calls);
    back.object.SetActive(false);
}

void CraneCall::Show(bool offered)
{
    const Clocks& clock = button->Clock();
    if (offered && !offers) cameAt = clock.Unscaled();
    offers = offered;
    fade->alpha = Towards(fade->alpha, offered ? Shown : 0, Fades * clock.UnscaledDelta());
    fade->usable = fade->blocks = button->offered = offered;
    button->object.SetActive(offered || fade->alpha > 0);
    const float share = 2 * Hold01(float(clock.Unscaled() - cameAt) / Pops);
    const float scale = share < 1 ? Lerp(Small, Large, Smooth(share)) : Lerp(Large, 1, Smooth(share - 1));
    button->box.scale = Vec2{scale, scale};
}

}
