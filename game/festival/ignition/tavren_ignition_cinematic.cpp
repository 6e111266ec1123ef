#include "game/festival/ignition/tavren_ignition_cinematic.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/town/services/handle.h"

namespace KelboGame::Festival {

using namespace Engine;
using Animation::RightSide;

COMPONENT(TavrenIgnitionCinematic)

namespace {

constexpr const char *Stands = "Idle", *Lights = "CapturedIgnition";
constexpr float Shortest = 1.8f, Longest = 2;                   // seconds
constexpr float Begins = 0.12f, Leaves = 0.2f, Ends = 0.18f;    // seconds: fades, and how long before the end
constexpr float LongestStep = 0.1f;                             // seconds: no frame skips the flame

// Shares of the run.
constexpr float Burns = 0.41f, Touches = 0.47f, GoesOut = 0.58f, Ignites = 0.94f;
constexpr float Retreats = 0.6f, Retreated = 0.875f;    // as in the clip
constexpr float Retreat = 0.4f;                         // metres

constexpr float Grips = 6;                                        // times a second
constexpr float OnGround = 0.15f, High = 0.65f;                   // metres above his feet, of a fuse
constexpr Vec3 Down{0, -0.88f, 0.48f}, Ahead{0, -0.2f, 0.98f};    // the nozzle's way to these
constexpr float Bulge = 0.035f, LongestLean = 0.15f;              // metres

}

void TavrenIgnitionCinematic::Created()
{
    figure = object.Get<Animation::Figure>();
    motor = object.Above<Character::ThirdPersonMotor>();
}

bool TavrenIgnitionCinematic::SettledStanceReady() const
{
    return PreparationActive && !Busy() && figure && figure->Live() && !figure->Fading() &&
           figure->Now().state == Stands;
}

bool TavrenIgnitionCinematic::Begin(Vec3 fuse, int variant, std::function<void()> ignited,
                                    std::function<void(bool)> finished)
{
    const bool finite = std::isfinite(fuse.x) && std::isfinite(fuse.y) && std::isfinite(fuse.z);
    if (!Live() || !SettledStanceReady() || !figure->IsPerson() || !figure->Has(Lights) || !lighter || !finite)
        return false;
    run = Run{.fuse = fuse,
              .facing = Normal(Flat(object.Rotation() * Forward)),
              .length = std::isfinite(Duration) ? Hold(Duration, Shortest, Longest) : Longest,
              .ignited = std::move(ignited),
              .finished = std::move(finished)};
    contactError = INFINITY;
    if (motor && motor->orbit)
        shot.emplace(*motor->orbit, *motor->object.Get<Character::PlayerControls>(), fuse, FireHeight,
                     (variant % 3 + 3) % 3);
    TakeLighter(true);
    figure->Fade(Lights, Begins);
    return true;
}

/// The lighter is in his hand from the first step towards the fuse on.
void TavrenIgnitionCinematic::TakeLighter(bool on)
{
    if (!lighter || on == lighter->object.IsActive()) return;
    on ? lighter->Take(*figure) : lighter->PutAway();
    grip = 0;
}

void TavrenIgnitionCinematic::Frame()
{
    TakeLighter(PreparationActive || run);
    grip = Towards(grip, 1, Grips * Clock().UnscaledDelta());
    if (!run) return;
    if (!figure || !figure->Live() || !lighter || (motor && motor->Staggering())) return Finish();
    run->elapsed += std::min(Clock().UnscaledDelta(), LongestStep);
    StepBack();
    if (run->elapsed >= run->length - Leaves && !std::exchange(run->leaves, true)) figure->Fade(Stands, Ends);
}

void TavrenIgnitionCinematic::StepBack()
{
    const float way = Retreat * Smooth((run->Share() - Retreats) / (Retreated - Retreats));
    auto* const body = motor ? motor->object.Get<Physics::Walker>() : nullptr;
    if (body && way > run->back) body->Move(run->facing * (run->back - way));
    run->back = way;
}

float TavrenIgnitionCinematic::Reaches() const
{
    const float n = run->Share();
    return Smooth((n - 0.18f) / 0.22f) * (1 - Smooth((n - 0.55f) / 0.23f));
}

/// To a fuse on the ground the nozzle leads down, to a high one ahead.
Place TavrenIgnitionCinematic::Aim() const
{
    const float high = Smooth((run->fuse.y - object.Position().y - OnGround) / (High - OnGround));
    const Vec3 way = Look(run->facing) * Normal(Lerp(Down, Ahead, high));
    return lighter->Touching(run->fuse, way, run->facing + Up);
}

void TavrenIgnitionCinematic::Pose(int)
{
    if (!run || !lighter) return;
    const float weight = Reaches();
    if (weight <= 0) return;
    Animation::Goals& goals = figure->goals;
    goals.hand[RightSide] = lighter->Wrist(Aim(), weight);
    goals.hand[RightSide].position += run->facing * (Bulge * std::sin(3.14159f * weight) / weight);
    goals.look = {.point = run->fuse, .overall = 0.5f * weight, .head = 0.65f, .clamp = 0.6f};
    Town::LeanToReach(*figure, LongestLean * weight);
}

void TavrenIgnitionCinematic::LateFrame()
{
    if (!figure || !lighter || !lighter->object.IsActive()) return;
    lighter->Close(Smooth(grip));
    if (!run) return;
    const float n = run->Share();
    if (shot) shot->Show(n);
    if (Burns <= n && n < GoesOut) lighter->Burn(run->fuse);
    else lighter->GoOut();
    if (n >= Touches && !std::exchange(run->touched, true)) {
        contactError = Distance(lighter->FlameTip(), run->fuse);
        if (ember) ember->Play();
    }
    if (ember) ember->object.SetPosition(run->fuse);
    if (n >= Ignites && !std::exchange(run->lit, true))
        if (const auto ignited = std::exchange(run->ignited, {})) Log::Guarded("who lights a firework", ignited);
    if (run && run->elapsed >= run->length) Finish();
}

void TavrenIgnitionCinematic::Paused(bool on)
{
    if (on) Finish();
}

void TavrenIgnitionCinematic::Disabled()
{
    Finish();
    TakeLighter(false);
}

void TavrenIgnitionCinematic::Finish()
{
    if (!run) return;
    const bool lit = run->lit;
    const auto finished = std::move(run->finished);
    if (figure && figure->Live() && !run->leaves) figure->Fade(Stands, Ends);
    if (lighter) lighter->GoOut();
    if (ember) ember->Stop();
    run.reset();
    shot.reset();
    if (finished) Log::Guarded("who lights a firework", [&] { finished(lit); });
}

}
