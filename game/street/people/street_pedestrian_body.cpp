#include "engine/animation/figure.h"
#include "engine/maths/noise.h"
#include "engine/render/skin.h"
#include "game/character/character_face_controls.h"
#include "game/character/character_ground_contact.h"
#include "game/street/people/street_pedestrian.h"

/// Which of his clips play.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr const char* Idles[] = {"Idle", "Idle style 1", "Idle style 2"};
constexpr float Walks = 1.85f, Runs = 3;    // m/s: above the first one he begins to run, with whole steps at the second
constexpr float Starts = 0.65f;             // m/s of a whole walk
constexpr float Stands = 0.15f;             // m/s
constexpr float ShowsFace = 8, FeelsGround = 14, CastsShadow = 31;    // metres from a camera
constexpr float SlowestSteps = 0.5f, QuickestSteps = 1.5f;

}

void StreetPedestrian::SeenFrom(float metres)
{
    if (auto* ground = animator->object.Get<Character::CharacterGroundContact>())
        ground->SetEnabled(metres < FeelsGround);
    if (face && face->IsEnabled() != (metres < ShowsFace)) face->SetEnabled(metres < ShowsFace);
    if (skin) skin->castsShadow = metres < CastsShadow;
    posesEvery = metres < FeelsGround ? 0 : metres < CastsShadow ? 0.045f : 0.09f;
}

Object* StreetPedestrian::Head() const
{
    Object* head = animator ? animator->Bone(Animation::Role::Head) : nullptr;
    return head ? head : &object;
}

Object* StreetPedestrian::Hips() const
{
    Object* hips = animator ? animator->Bone(Animation::Role::Hips) : nullptr;
    return hips ? hips : &object;
}

/// from: the share of its clip that it begins with, so that no two walk in step.
void StreetPedestrian::Show(const char* state, float seconds, float from)
{
    if (std::exchange(shown, state) != state) animator->Fade(state, seconds, 0, from * animator->ClipLength(state));
}

void StreetPedestrian::Animate(float dt)
{
    if (!animator) return;
    if (!near) return animator->SetEnabled(false);
    const float speed = escape ? escape->speed : Length(agent->Velocity());
    const float gait = speed > Walks ? 1 + Hold01((speed - Walks) / (Runs - Walks)) : Hold01(speed / Starts);
    motion = Follow(motion, agent->stopped && !escape ? 0 : gait, motionChange, 0.18f, dt);
    const bool runs = motion > 1.4f;
    if (strideSpeed <= 0) strideSpeed = std::max(animator->Pace("Walk"), Starts);
    animator->SetNumber("Cadence",
                        speed <= Stands ? 1 : Hold(speed / (runs ? Runs : strideSpeed), SlowestSteps, QuickestSteps));

    const double now = Clock().Now();
    if (speed < Stands && now >= nextIdle) {
        idleStyle = (idleStyle + GroupId() % 2 + 1) % 3;
        nextIdle = now + 7 + 6 * phase;
    }
    PoseNowAndThen(dt);
    if (face) face->mouthOpen = Speaks ? 75 * Noise(9 * float(now), phase) : 0;
    if (Hops()) return;
    const bool stands = motion < 0.3f;
    const char* state = stands ? Idles[idleStyle] : runs ? "Run" : "Walk";
    Show(state, shown[0] == 0 ? 0 : speed < Stands ? 0.45f : 0.22f, phase);
}

/// The layer poses in every frame whoever is switched on.
void StreetPedestrian::PoseNowAndThen(float dt)
{
    animator->SetEnabled(posesEvery <= 0);
    if (posesEvery <= 0 || (unposed += dt) < posesEvery || (skin && !skin->Seen())) return;
    animator->Evaluate(std::exchange(unposed, 0.f));
}

}
