#include "engine/physics/wheel.h"

#include "engine/data/scene_file.h"
#include "engine/physics/matter.h"
#include "engine/physics/space.h"

namespace Engine::Physics {

COMPONENT(Wheel)

Wheel::Wheel() : tyre(std::make_unique<Tyre>(*this)) {}
Wheel::~Wheel() = default;

void Wheel::Enabled() { Space::Of(world).matter->Join(*tyre); }
void Wheel::Disabled() { Space::Of(world).matter->Leave(*tyre); }

Footing Wheel::Ground() const
{
    const Tyre& t = *tyre;
    if (!t.ground || t.ground->owner.Leaving()) return {};
    return {&t.ground->owner, Out(t.point), Out(t.normal), Out(t.ahead), Out(t.right), t.load, t.slip, t.sideSlip};
}

Place Wheel::Pose() const
{
    const float share = tyre->rigid ? tyre->rigid->matter->Drawn(*tyre->rigid) : 1;
    const Tyre::Stance &from = tyre->before, &to = tyre->now;
    const float turned = Lerp(from.turned, to.turned, share) * DegreesPerRadian;
    const Place hub = object.WorldPlace();
    return {hub.position - hub.rotation * Up * Lerp(from.drop, to.drop, share),
            hub.rotation * Turn(Lerp(from.steer, to.steer, share), Up) * Turn(turned, Right)};
}

float Wheel::Rpm() const { return tyre->spin * 60 / (2 * SIMD_PI); }

}
