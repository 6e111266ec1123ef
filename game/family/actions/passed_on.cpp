#include "game/family/actions/passed_on.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(PassedOn)

namespace {

constexpr float Glides = 0.3f, Speed = 0.45f;    // seconds at least; metres a second
constexpr float Farthest = 1;                    // metres: nobody's hands are so wide apart
constexpr float Touched = 1e-5f;                 // metres between what was set and what reads back

}

void PassedOn::From(Object& thing)
{
    auto& passed = thing.Add<PassedOn>();
    passed.start = thing.WorldPlace();
    passed.left = 1;
    passed.fresh = true;
}

void PassedOn::LateFrame()
{
    if (left <= 0) return;
    const Place now = object.WorldPlace();
    if (fresh || Distance(now.position, shown.position) > Touched) wanted = now;    // else nobody holds it
    if (std::exchange(fresh, false)) {
        off = start.position - wanted.position;
        turned = start.rotation * Inverse(wanted.rotation);
        if (Length(off) > Farthest) return void(left = 0);
    }
    left = Towards(left, 0, Clock().Delta() / std::max(Glides, Length(off) / Speed));
    const float share = Smooth(left);
    object.SetPlace({wanted.position + off * share, Slerp(Quat{}, turned, share) * wanted.rotation});
    shown = object.WorldPlace();
}

}
