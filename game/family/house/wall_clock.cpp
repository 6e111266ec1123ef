#include "game/family/house/wall_clock.h"

#include "engine/data/scene_file.h"
#include "game/base/day_light.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(WallClock)

void WallClock::Frame()
{
    const auto light = DayLight::Instance;
    if (!light || !hourHand || !minuteHand) return;
    const int now = int(light->Hour() * 60);
    if (now == shown) return;
    shown = now;
    minuteHand->SetLocalRotation(Turn(float(now % 60) * 6, Forward));
    hourHand->SetLocalRotation(Turn(float(now % 720) * 0.5f, Forward));
}

}
