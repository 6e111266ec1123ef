/*
 * Moves and draws the shuttle, whose body is either kinematic and held in a place or free and left
 * to physics. Hold and Drop switch between the two, and Launch, LetGo and Lands go through Drop.
 * After foresees the flight with the gravity that Launch aims with, so the rally can plan on it.
 * Make has to come first, as the others use the parts it finds.
 */
#include "game/challenges/badminton/shuttle.h"

#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/challenges/balls/sports_ball_flight.h"

namespace KelboGame::Challenges {

using namespace Engine;

namespace {

constexpr float TurnsOver = 30;                              // how fast its heavy cork comes to the front, a second
constexpr float Low = 0.09f;                                 // metres: it is down
constexpr float Falls = 1, Bounces = 0.6f, Keeps = 0.12f;    // m/s; m/s; of its speed along the ground
constexpr float Flies = 1;                                   // m/s: slower ones lie as they like
constexpr float SmallFrom = 5, InMatch = 3;                  // metres from the eye: beyond, it is drawn larger
constexpr float Largest = 4;                                 // times
constexpr float TrailWidth = 0.04f;                          // metres
constexpr std::size_t TrailFrames = 12;
constexpr Colour Plain{1, 1, 1, 0.5f}, Bold{1, 0.82f, 0.2f, 0.85f};

}

void Shuttle::Make(const Object& like, Object& parent)
{
    Object& made = parent.world.Copy(like, &parent);
    body = made.Get<Physics::Body>();
    feathers = made.Child("Feathers");
    trail = made.Below<Particles::Line>();
    sound = made.Get<Audio::Sound>();
}

void Shuttle::Hold(Vec3 at)
{
    body->SetKinematic(true);
    body->object.SetPosition(at);
}

void Shuttle::Launch(Vec3 target, float seconds)
{
    const Vec3 gravity = Physics::Space::Of(body->world).gravity;
    Drop(Position(), SportsBallFlight::Velocity(Position(), target, seconds, gravity));
}

void Shuttle::LetGo()
{
    // Nothing happens to a shuttle that is free already, so its flight isn't cut short.
    if (body->Kinematic()) Drop(Position() + Up * Low / 2, {});
}

void Shuttle::Drop(Vec3 at, Vec3 velocity, Vec3 spin)
{
    body->SetKinematic(false);
    body->object.SetPosition(at);
    body->SetVelocity(velocity);
    body->SetSpin(spin);
}

void Shuttle::Show(float seconds)
{
    const Vec3 way = Velocity(), now = Position();
    const auto* camera = Render::Camera::Main(body->world);
    // In a match, 6 metres from the eye make it twice as large; without one it takes 10. Without a
    // camera the distance is 0 and it keeps its size.
    const float larger = Engine::Hold(
        Distance(camera ? camera->object.Position() : now, now) / (bold ? InMatch : SmallFrom), 1, Largest);
    feathers->SetLocalScale(One * larger);
    // A held or slow shuttle has no direction worth turning to, so it keeps its last one.
    const bool flies = !body->Kinematic() && Length(way) > Flies;
    if (flies) feathers->SetRotation(Slerp(feathers->Rotation(), Look(way), Ease(TurnsOver, seconds)));

    std::vector<Vec3>& points = trail->points;
    if (flies) points.insert(points.begin(), now);
    // In flight the oldest point goes once there are more than 12. Afterwards one goes in each
    // frame, so the trail shrinks away from its old end.
    if (!points.empty() && (!flies || points.size() > TrailFrames)) points.pop_back();
    trail->hidden = points.size() < 2;
    trail->startWidth = TrailWidth * larger;
    trail->startColour = bold ? Bold : Plain;
}

bool Shuttle::Lands(float ground)
{
    const Vec3 now = Position(), way = Velocity();
    // The bounce below makes it rise, so it isn't taken for another landing in the next frame.
    if (body->Kinematic() || way.y > -Falls || now.y > ground + Low) return false;
    // Of 10 m/s along the ground 1.2 are left. The axis of the spin lies flat, at right angles to
    // the way, so it tumbles.
    Drop({now.x, ground + Low / 2, now.z}, {way.x * Keeps, Bounces, way.z * Keeps}, {way.z, 0, -way.x});
    return true;
}

void Shuttle::Clack(float share) const
{
    if (sound && sound->clip) sound->PlayOnce(sound->clip, share);
}

Vec3 Shuttle::After(float seconds) const
{
    return SportsBallFlight::Position(Position(), Velocity(), Physics::Space::Of(body->world).gravity, seconds);
}

}
