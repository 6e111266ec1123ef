#include "game/ui/focus_rim.h"

namespace KelboGame {

/// What lies before the window has a rim of its own.
bool FocusRim::Follow(const Engine::Object& window)
{
    Engine::Ui::Control* on = Engine::Ui::Screens::Of(window.world).focus.On();
    if (on == seen.Get() || (on && !on->object.IsUnder(window))) return false;
    if (on && seen) on->Mark(true);
    if (seen) seen->Mark(false);
    seen = on;
    return true;
}

}
