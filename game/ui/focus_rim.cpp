#include "game/ui/focus_rim.h"

namespace KelboGame {

using Engine::Key;

namespace {

/// Else the window itself leads on.
bool Steers(const Engine::Input& input)
{
    constexpr Key ways[] = {Key::Up,    Key::Down,    Key::Left,    Key::Right,
                            Key::PadUp, Key::PadDown, Key::PadLeft, Key::PadRight};
    return Length(input.Stick()) > 0.5f || std::ranges::any_of(ways, [&](Key way) { return input.Pressed(way); });
}

}

/// What lies before the window has a rim of its own.
bool FocusRim::Follow(const Engine::Object& window)
{
    Engine::Ui::Control* on = Engine::Ui::Screens::Of(window.world).focus.On();
    if (on == seen.Get() || (on && !on->object.IsUnder(window))) return false;
    if (seen) seen->Mark(false);
    seen = on;
    marks = on && (marks || Steers(window.world.Use<Engine::Input>()));
    if (marks) on->Mark(true);
    return true;
}

}
