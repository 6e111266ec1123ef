/*
 * Covers the whole screen with a dark canvas that shows a title, a line of text and a bar sliding
 * to and fro. The constructor builds everything once beneath one root object and takes its sizes
 * from the screen's height at that moment. After that Frame moves the bar, working out its place
 * from the clock alone, so a skipped frame does no harm.
 */
#include "game/ads/ad_cover.h"

#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/screens.h"
#include "game/ui/layers.h"

#include <cmath>

namespace KelboGame::Ads {

using namespace Engine;

namespace {

constexpr Colour Back{0.065f, 0.087f, 0.1f, 1}, Rail{0.16f, 0.21f, 0.23f, 1}, Bar{0.35f, 0.84f, 0.7f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float Letters = 0.048f, Least = 22, Most = 52;    // of the screen's height; pixels
constexpr float Pace = 1.4f;                                // ways in a second

Ui::Picture& Panel(Ui::Box& box, const Colour& colour)
{
    auto& panel = box.Add<Ui::Picture>();
    panel.colour = colour;
    return panel;
}

Ui::Label& Line(Ui::Box& parent, const char* text, float height, float size)
{
    Ui::Box& box = parent.New("Label").Pin(Middle, {0, height}, {0, 1.6f * size});
    box.anchorLow = Vec2{0, 0.5f};
    box.anchorHigh = Vec2{1, 0.5f};
    auto& label = box.Add<Ui::Label>();
    label.text = text;
    label.size = size;
    label.align = Middle;
    label.touchable = false;
    return label;
}

}

AdCover::AdCover(Component& owner, const char* title) : root(owner.world.Create("Ad transition", &owner.object))
{
    auto& canvas = root->Add<Ui::Canvas>();
    canvas.order = Layer::Advertisement;
    canvas.fit = Ui::Fit::Pixels(1);
    Ui::Box& back = canvas.box.New("Background").Fill();
    Panel(back, Back);
    // A screen 720 pixels high gives letters of about 34.6; one of 1440 would give 69 and is held
    // at 52. The other sizes follow from this one.
    const float a = Hold(Letters * Ui::Screens::Of(owner.world).Size().y, Least, Most);
    Line(back, title, 1.8f * a, a).bold = true;
    Line(back, "Loading ad…", 0.32f * a, 0.65f * a);
    const Vec2 size{8 * a, 0.14f * a};
    Ui::Box& rail = back.New("Loading progress").Pin(Middle, {0, -0.75f * a}, size);
    Panel(rail, Rail).touchable = false;
    indicator = rail.New("Moving indicator").Pin(Middle, {}, {0.3f * size.x, size.y});
    Panel(*indicator, Bar).touchable = false;
    // The bar takes 0.3 of the rail, so 0.35 is free on either side: on a rail of 400 it is 120
    // wide and moves 140 each way, just to the ends.
    travel = 0.35f * size.x;
}

void AdCover::Frame()
{
    // Runs from 0 to 2 and starts again. At 0 the bar is at the left, at 1 at the right, at 1.5 in
    // the middle on its way back. Unscaled time keeps it moving while the game stands still.
    const auto x = float(std::fmod(root->world.clock.Unscaled() * Pace, 2));
    indicator->position = Vec2{(2 * (1 - std::fabs(x - 1)) - 1) * travel, 0};
}

}
