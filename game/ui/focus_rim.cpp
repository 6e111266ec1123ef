#include "game/ui/focus_rim.h"

namespace KelboGame {

bool FocusRim::Follow(Engine::World& world)
{
    Engine::Ui::Control* on = Engine::Ui::Screens::Of(world).focus.On();
    if (on == seen.Get()) return false;
    if (on && seen) on->Mark(true);
    if (seen) seen->Mark(false);
    seen = on;
    return true;
}

}
