#include "tools/figure_view/close_ups.h"

using namespace Engine;

namespace {

constexpr float MetresHigh = 0.34f;
constexpr float Before = 0.16f;    // metres before the hand: what is nearer to the eye would hide it
constexpr float Headings[] = {15, 105, -75};

}

CloseUps::CloseUps(float from, float to, float step)
    : from(from),
      to(to),
      step(step),
      size(Moments() > 4 ? 250 : 480),
      sketch(std::min(Across, Moments()) * size, (Moments() + Across - 1) / Across * Sides * size)
{}

void CloseUps::Look(float time, const Actor& actor, const Flesh& flesh)
{
    if (drawn == Moments() || time < from + float(drawn) * step - 0.001f) return;
    const int x = drawn % Across * size, y = drawn / Across * Sides * size;
    drawn++;
    for (int side = 0; side < Sides; side++) {
        sketch.Aim(x, y + side * size, size, size, actor.HandPoint(), Headings[side], 12, MetresHigh, Before);
        flesh.Draw(sketch);
        actor.DrawThings(sketch);
    }
}
