#include "game/character/third_person_motor.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/turning_deck.h"

#include <array>

namespace KelboGame::Character {

using Engine::Hold01;
using Engine::Smooth;
using Engine::Towards;
using Engine::Up;
using Engine::Vec2;
using Engine::Vec3;

COMPONENT(ThirdPersonMotor)

namespace {

constexpr float LongestFrame = 0.25f, LongestStep = 0.025f, ShortStep = 0.02f;    // seconds
constexpr float LongestOfOthers = 0.065f;                                         // nobody feels how these walk
constexpr float JumpPatience = 0.12f;                                             // seconds
constexpr float StandingSpeed = -2;                                 // m/s: the ground is felt by a lasting push down
constexpr float ThumbTrembles = 4, Flick = 12, FlickSpeed = 300;    // degrees; the last a second
constexpr float Stopped = 0.15f;                                    // m/s
constexpr float Abyss = -12;                                        // metres: below it he is brought back

}

void ThirdPersonMotor::Created()
{
    capsule = object.Get<Engine::Physics::Walker>();
    input = object.Get<PlayerControls>();
    vehicleContact = object.Get<CharacterVehicleContact>();
    if (!animator) animator = object.Below<Engine::Animation::Figure>(true);
    spawn = object.WorldPlace();
}

void ThirdPersonMotor::Enabled() { vehicleContact->Refresh(); }

void ThirdPersonMotor::Disabled()
{
    riding = deckContact = {};
    grace = buffer = groundSpeed = 0;
    horizontal = impactVelocity = {};
    impactUntil = 0;
    gaitRate = 1;
    steering = false;
    motion.clear();
}

void ThirdPersonMotor::Frame()
{
    if (automated) return;
    const bool touched = input->readDevices && Dot(input->TouchMove, input->TouchMove) > 0.001f;
    const bool runs = touched ? input->TouchRun : input->Running();
    const Vec2 move = Stays() ? Vec2{} : input->Move();
    Steer(move);
    const float dt = std::min(Clock().Delta(), LongestFrame);
    Step(move, runs, input->ConsumeJump() && !Stays(), dt, touched);
}

/// "Ahead" is where the player looks. When the camera comes round by itself, a thumb that rests keeps him on his line, or
/// "right" would lead in a circle. As far as the thumb moves, it counts from what the player sees now; with a flick, with
/// another key, or when something has stopped him, altogether.
void ThirdPersonMotor::Steer(Vec2 move)
{
    const bool steers = Dot(move, move) > 0.001f;
    const float turns = orbit ? orbit->OwnTurns() : 0, aims = std::atan2(move.x, move.y) * Engine::DegreesPerRadian;
    const float way = Engine::Wrap(aims - aim), moved = way - Engine::Hold(way, -ThumbTrembles, ThumbTrembles);
    strayed += turns - turnsBefore;
    const bool flicks = std::fabs(moved) > Flick + FlickSpeed * Clock().Delta();
    if (!steers || !steering || flicks || groundSpeed < Stopped) strayed = 0;
    else strayed = Towards(strayed, 0.f, std::fabs(moved));
    aim = steering ? aim + moved : aims;
    turnsBefore = turns;
    steering = steers;
    heading = orbit ? orbit->Yaw() - strayed : 0;
}

void ThirdPersonMotor::Step(Vec2 move, bool run, bool jump, float dt, bool analogGait)
{
    if (!Live() || dt <= 0) return;
    move = Engine::Shorten(move, 1);
    if (dt <= (automated ? LongestOfOthers : LongestStep)) return Stride(move, run, jump, dt, analogGait);
    for (; dt > 0.000001f; dt -= ShortStep) {
        Stride(move, run, jump, std::min(dt, ShortStep), analogGait);
        jump = false;
    }
}

void ThirdPersonMotor::Stride(Vec2 move, bool run, bool jump, float dt, bool analogGait)
{
    if (Staggering()) {
        move = {};
        jump = false;
    }
    const bool stood = grounded = capsule->Grounded();
    grace = stood ? JumpPatience : std::max(grace - dt, 0.f);
    buffer = jump ? JumpPatience : std::max(buffer - dt, 0.f);
    if (stood && verticalSpeed < 0) verticalSpeed = StandingSpeed;

    const bool jumps = buffer > 0 && grace > 0;
    if (jumps) {
        grounded = false;
        grace = buffer = airTime = 0;
        verticalSpeed = std::sqrt(-2 * gravity * jumpHeight);
        SetMotion("Jump", true);
    } else if (stood) FollowDeck();

    const Vec3 wish = Engine::Turn(automated ? 0 : heading, Up) * Vec3{move.x, 0, move.y};
    const float push = Engine::Length(move), rate = !grounded ? airAcceleration : push < 0.03f ? braking : acceleration;
    const float speed = analogGait ? AnalogSpeed(push, run) : push * (run ? runSpeed : walkSpeed);
    horizontal = Towards(horizontal, Engine::Normal(wish) * speed, rate * dt);
    if (push > 0.03f) object.SetRotation(TurnTowards(object.Rotation(), Engine::Look(wish), turnSpeed * dt));
    verticalSpeed += gravity * dt;

    Travel(dt);
    const bool arrives = motion.empty();    // placed here, perhaps a little above the floor
    if ((stood || arrives) && !grounded && !jumps && verticalSpeed <= 0) SnapDownStep();
    NoteDeck(jumps);
    if (grounded && verticalSpeed < 0) verticalSpeed = StandingSpeed;
    airTime = grounded ? 0 : airTime + dt;
    Animate(jumps);
    if (object.Position().y < Abyss) Respawn();
}

/// Down to 0.55 of the way he walks ever slower, up to 0.86 he walks, beyond he breaks into a run. With the button he runs
/// all the way.
float ThirdPersonMotor::AnalogSpeed(float push, bool run) const
{
    const float runs = run ? 1 : Smooth((push - 0.86f) / 0.14f);
    return (walkSpeed + (runSpeed - walkSpeed) * runs) * Hold01(push / 0.55f);
}

void ThirdPersonMotor::Travel(float dt)
{
    const Vec3 way = vehicleContact->ConstrainMotion((horizontal + impactVelocity + Up * verticalSpeed) * dt);
    deckContact = {};
    const Vec3 before = object.Position();
    const Engine::Physics::Sides sides = capsule->Move(way);
    impactVelocity = Towards(impactVelocity, Vec3{}, 7.5f * dt);
    groundSpeed = Towards(groundSpeed, Length(Flat(object.Position() - before)) / dt, 20 * dt);
    if (sides.above && verticalSpeed > 0) verticalSpeed = 0;
    grounded = sides.below;
}

/// Walking down stairs and slopes he stays on the ground instead of dropping from edge to edge.
void ThirdPersonMotor::SnapDownStep()
{
    using namespace Engine::Physics;
    const float scale = object.Scale().y, deepest = scale * capsule->stepHeight + 0.04f, above = 0.04f;
    const float steepest = std::cos(capsule->slopeLimit / Engine::DegreesPerRadian);
    const Vec3 bottom = object.ToWorld().Point(capsule->Centre()) - Up * (scale * capsule->Height() / 2);
    const auto ground = [this](const Collider& collider) {
        const Body* body = collider.Body();
        return collider.Form() != Shape::Walker && !collider.object.IsUnder(object) && (!body || body->Kinematic());
    };
    std::array<Hit, 12> hits;
    const std::size_t count =
        Space::Of(world).Rays(bottom + Up * above, -Up, deepest + above, {VisibleLayers, false, ground}, hits);
    float gap = INFINITY;
    for (std::size_t i = 0; i < count; i++)
        if (hits[i].normal.y >= steepest) gap = std::min(gap, std::max(bottom.y - hits[i].point.y, 0.f));
    if (gap <= deepest) grounded = capsule->Move(-Up * (gap + 0.025f)).below;
}

void ThirdPersonMotor::Bumped(const Engine::Physics::Hit& hit)
{
    if (hit.normal.y < 0.85f || !hit.body) return;
    auto* const platform = hit.body->object.Get<TurningDeck>();
    if (platform && platform->Supports(*hit.collider)) deckContact = platform;
}

void ThirdPersonMotor::NoteDeck(bool jumps)
{
    riding = grounded && !jumps ? deckContact : nullptr;
    if (!riding) return;
    deck = riding->object.WorldPlace();
    riderPosition = object.Position();
}

/// Takes him along with the platform that has turned since his last step.
void ThirdPersonMotor::FollowDeck()
{
    if (!riding || !riding->Live() || Engine::Distance(object.Position(), riderPosition) > 0.15f) return;
    const Engine::Place now = riding->object.WorldPlace();
    const Engine::Quat turn = now.rotation * Inverse(deck.rotation);
    const Vec3 way = now.position + turn * (object.Position() - deck.position) - object.Position();
    if (Dot(way, way) > 0.00000001f) capsule->Move(way);
    object.SetRotation(turn * object.Rotation());
}

void ThirdPersonMotor::Animate(bool jumped)
{
    if (Staggering()) return SetMotion("Fall");
    if (!grounded) {
        if (!jumped && (verticalSpeed <= 0 || airTime > 0.7f)) SetMotion("Fall");
        return;
    }
    // Each border is crossed later on the way up than on the way down, or he would flicker between two gaits.
    const bool stands = groundSpeed < (motion == "Idle" ? 0.12f : 0.06f);
    const bool runs = groundSpeed > (motion == "Run" ? 1.8f : 2.2f);
    SetMotion(stands ? "Idle" : runs ? "Run" : "Walk");
    float pace = runs ? runClipSpeed : walkClipSpeed;
    if (pace <= 0 && animator) pace = animator->Pace(runs ? "Run" : "Walk");
    if (pace <= 0) pace = runs ? runSpeed : walkSpeed;
    gaitRate = Engine::Hold(groundSpeed / std::max(pace, 0.01f), 0.1f, std::max(maxGaitRate, 0.1f));
    if (animator) animator->SetNumber("GaitRate", gaitRate);
}

void ThirdPersonMotor::SetMotion(const std::string& state, bool restart)
{
    if (motion == state && !restart) return;
    const auto is = [&](const char* a, const char* b) {
        return (motion == a && state == b) || (motion == b && state == a);
    };
    if (animator) {
        float from = 0;    // a new gait goes on with the same foot
        if (is("Walk", "Run")) {
            const auto now = animator->Fading() ? animator->Next() : animator->Now();
            from = float(now.share - std::floor(now.share)) * animator->ClipLength(state);
        }
        animator->Fade(state, is("Idle", "Walk") ? 0.2f : 0.12f, 0, from);
    }
    motion = state;
}

void ThirdPersonMotor::ApplyVehicleImpact(Vec3 direction, float speed)
{
    if (!Live() || automated) return;
    impactVelocity = Engine::Normal(Flat(direction)) * Engine::Hold(0.55f * speed, 1, 6);
    impactUntil = Clock().Now() + 0.28 + 0.52 * Hold01((speed - 1) / 11);
    grace = buffer = 0;
    horizontal = {};
    if (speed > 5) verticalSpeed = std::max(verticalSpeed, 0.8f + Hold01((speed - 5) / 10));
    SetMotion("Fall", true);
}

void ThirdPersonMotor::Respawn()
{
    riding = deckContact = {};
    object.SetPlace(spawn);
    verticalSpeed = groundSpeed = grace = buffer = 0;
    horizontal = impactVelocity = {};
    impactUntil = 0;
    input->ResetInput();
    SetMotion("Idle", true);
}

}
