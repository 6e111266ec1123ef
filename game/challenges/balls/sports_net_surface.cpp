/*
 * Passes each hit on to the net as a push, then either leaves the body to the referee or slows a
 * challenge's ball so that it drops.
 */
#include "game/challenges/balls/sports_net_surface.h"

#include "engine/data/scene_file.h"
#include "game/challenges/balls/sports_ball_contact.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(SportsNetSurface)

namespace {

constexpr float KeptAlong = 0.28f, KeptSpin = 0.25f;
constexpr float Returned = 0.07f, FastestReturn = 1.1f;    // of its speed; m/s

}

void SportsNetSurface::Touched(const Physics::Contact& contact)
{
    Physics::Body* body = contact.body;
    if (!body || body->Kinematic() || contact.points.empty()) return;
    const auto [point, normal] = contact.points[0];
    const Vec3 back = normal * (Dot(body->object.Position() - point, normal) >= 0 ? 1.f : -1.f);    // to its own side
    const float speed = Length(contact.velocity);
    if (net) net->Touch(point, back * -speed);
    // A referee who returns true has dealt with the body, so its velocity and spin stay as he left
    // them.
    if (badminton && badminton->NetContact(*body, point)) return;
    if (!body->object.Get<SportsBallContact>()) return;
    // At 10 m/s it comes back with 0.7.
    body->SetVelocity(OnPlane(body->Velocity(), back) * KeptAlong + back * std::min(Returned * speed, FastestReturn));
    body->SetSpin(body->Spin() * KeptSpin);
}

}
