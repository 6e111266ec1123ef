#include "game/challenges/balls/sports_ball_flight.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(SportsBallFlight)

namespace {

constexpr float Step = Clocks::StepLength;

}

float SportsBallFlight::Duration(float seconds) { return float(std::max(Whole(seconds / Step), 1)) * Step; }

/// Each step changes the speed first and then the place: after n of them the pull has moved it n (n + 1) / 2 times.
Vec3 SportsBallFlight::Velocity(Vec3 from, Vec3 target, float duration, Vec3 pull)
{
    return (target - from) / duration - pull * ((duration + Step) / 2);
}

Vec3 SportsBallFlight::Position(Vec3 from, Vec3 velocity, Vec3 pull, float time)
{
    const float steps = std::floor(time / Step), rest = time - steps * Step;
    return from + velocity * (steps * Step) + pull * (Step * Step * steps * (steps + 1) / 2) +
           (velocity + pull * (Step * (steps + 1))) * rest;
}

void SportsBallFlight::Launch(Vec3 target, float duration, Vec3 bend)
{
    curve = bend, remaining = Whole(duration / Step);
    const Vec3 pull = bend + Physics::Space::Of(world).gravity;
    object.Get<Physics::Body>()->SetVelocity(Velocity(object.Position(), target, duration, pull));
}

void SportsBallFlight::PhysicsStep()
{
    auto& body = *object.Get<Physics::Body>();
    if (remaining <= 0 || body.Kinematic()) return;
    body.Push(curve, Physics::By::Acceleration);
    remaining--;
}

}
