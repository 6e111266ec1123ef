/*
 * Acts as a restless player: a test that is asked again and again, does at most one step per call,
 * and gives a text while it goes on and nothing once it is done. One finger taps controls or drags
 * to walk, and when the time is up Escape goes down and up by turns until the player is free. Each
 * step sets the time before which further calls do nothing.
 */
#include "engine/input/input.h"
#include "engine/maths/random.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/screens.h"
#include "game/base/tour_word.h"
#include "game/character/moment.h"

#include <cstdio>

/// A player who presses whatever he sees, in search of traps.
namespace KelboGame {

using namespace Engine;

namespace {

using Character::Busy;

constexpr double Pause = 0.5, Tap = 0.1, Stroll = 1.5;     // seconds
constexpr double Patience = 90;                            // for the way out, with all that has to end first
constexpr Busy Anywhere{~std::uint32_t(Busy::Driving)};    // but in his car
constexpr int FirstFinger = 7;
constexpr int StrollsAfter = 8;    // taps

class Fidget {
public:
    Fidget(World& world, double seconds, std::uint64_t chance)
        : world(world), input(world.Use<Input>()), random(chance), ends(Now() + seconds)
    {}

    std::optional<std::string> operator()()
    {
        if (Now() < next) return "he still presses things";
        // Comes before the check for the end, so the finger no longer lies on the screen when
        // Escape starts.
        if (down) return Lift();
        next = Now() + Pause;
        if (Now() > ends) return Leave();
        // Turns 8, 16, 24 and so on walk; a turn that finds nothing to press counts too.
        if (++taps % StrollsAfter == 0) Walk();
        else Press();
        return "he still presses things";
    }

private:
    double Now() const { return world.clock.Unscaled(); }

    void Down(Vec2 from, Vec2 to, double seconds)
    {
        input.FeedTouch(FirstFinger, PointerStep::Kind::Pressed, from);
        if (!(from == to)) input.FeedTouch(FirstFinger, PointerStep::Kind::Moved, to);
        at = to;
        down = true;
        next = Now() + seconds;
    }

    std::optional<std::string> Lift()
    {
        input.FeedTouch(FirstFinger, PointerStep::Kind::Lifted, at);
        down = false;
        next = Now() + Pause;
        return "he still presses things";
    }

    void Walk()
    {
        // On a screen of 2000 x 1000 the thumb lands at (280, 230), and the random push is scaled
        // by 130 pixels.
        const Vec2 screen = Ui::Screens::Of(world).Size(), thumb = screen * Vec2{0.14f, 0.23f};
        Down(thumb, thumb + random.InDisc() * (0.13f * screen.y), Stroll);
    }

    /// What he has pressed least.
    void Press()
    {
        Ui::Screens& screens = Ui::Screens::Of(world);
        const Ui::Control* best = nullptr;
        Vec2 there;
        float least = INFINITY;
        for (const Ui::Control* control : world.All<Ui::Control>()) {
            const Ui::Canvas* canvas = control->box.OnCanvas();
            if (!control->object.InPlay() || !control->Usable() || !canvas) continue;
            const auto corners = control->box.Corners();
            const Vec2 middle = canvas->ToScreen((corners[0] + corners[2]) * 0.5f);
            // Leaves out a control when a touch on its middle would mean another one, as when
            // something covers it.
            if (screens.pointers.Meant(middle) != control) continue;
            // Chance adds at most 1.5, so a control pressed once may beat a new one (1 + 0.1
            // against 0 + 1.3), but one pressed twice can't.
            const float worth = float(pressed[NameOf(*control)]) + random.Between(0, 1.5f);
            if (worth < least) least = worth, best = control, there = middle;
        }
        if (!best) return;
        const std::string name = NameOf(*best);
        pressed[name]++;
        std::printf("%7.1f %s\n", Now(), name.c_str());
        Down(there, there, Tap);
    }

    // Presses are counted by name rather than by pointer, so a control that is built anew keeps
    // its count, and namesakes under parents of the same name share one.
    static std::string NameOf(const Ui::Control& control)
    {
        return control.object.name + " of " + (control.object.Parent() ? control.object.Parent()->name : "");
    }

    /// A phone's key for going back leads out of everything.
    std::optional<std::string> Leave()
    {
        if (!Character::Moment::Of(world).Is(Anywhere)) return {};
        if (Now() > ends + Patience) throw std::runtime_error("he is trapped");
        // Flips with each call, half a second apart, because the game needs separate presses to go
        // back several steps.
        input.Feed(Key::Escape, leaving = !leaving);
        return "he is still on his way out";
    }

    // Must stay ahead of `ends`, whose initialiser reads the clock through it.
    World& world;
    Input& input;
    Random random;
    std::map<std::string, int> pressed;
    double next = 0;
    const double ends;
    Vec2 at;
    int taps = 0;
    bool down = false, leaving = false;
};

const TourWord fidget("fidget", "SECONDS [CHANCE]: presses whatever he sees, then goes back until he is free", 1,
                      [](World& world, const TourWord::Words& words) -> TourWord::Test {
                          const float chance = words.size() > 1 ? TourWord::Number(words[1]) : 1;
                          return Fidget(world, double(TourWord::Number(words[0])), std::uint64_t(chance));
                      });

}

}
