/*
 * Turns the events of a ball challenge into sound, particles and a pulse of the gamepad. Created
 * builds one sound source and four emitters under its own object; the events then only move these
 * to their point and set them off, so Created must have run first. Bounces and net contacts share
 * one time lock that thins them out, while kicks and scores pass it by.
 */
#include "game/challenges/balls/sports_feedback.h"

#include "engine/data/scene_file.h"
#include "game/base/vibration.h"

namespace KelboGame::Challenges {

using namespace Engine;
using Particles::Emitter;

COMPONENT(SportsFeedback)

namespace {

constexpr double BetweenTouches = 0.13;              // seconds
constexpr float Audible = 1, AudibleInNet = 0.4f;    // m/s
constexpr float StrikeVolume = 0.65f, ScoreVolume = 0.48f;
constexpr float HeardUpTo = 35, InTheWorld = 0.15f;    // metres; most of it is at his ear
constexpr Platform::Haptics::Pulse Felt{0.12f, 0.2f, 0.08f};

constexpr Colour Soil{0.63f, 0.58f, 0.45f, 0.5f}, Golden{1, 0.77f, 0.19f, 0.85f};
constexpr int StrikeDust = 12, MostDust = 18, ScoreSparks = 32, PapersOfAColour = 12;
constexpr Colour Papers[] = {{1, 0.75f, 0.12f}, {0.22f, 0.9f, 0.65f}, {1, 1, 1}};
constexpr float CannonSide = 4.1f;    // metres from the middle of the goal

/// A strip of paper, one metre each way.
Render::MeshRef Strip()
{
    // Built on the first call and shared from then on, so both cannons draw the same mesh.
    static const auto mesh = [] {
        auto made = std::make_shared<Render::Mesh>();
        made->name = "Paper strip";
        made->positions = {{-0.5f, -0.5f, 0}, {0.5f, -0.5f, 0}, {0.5f, 0.5f, 0}, {-0.5f, 0.5f, 0}};
        made->parts = {{0, 1, 2, 0, 2, 3}};
        made->Update();
        return made;
    }();
    return mesh;
}

const Quat Upwards = Turn(-90, Right);    // for what is blown along its own axis

}

void SportsFeedback::Created()
{
    hit = Load<Audio::Clip>("sounds/sports/strike");
    bounce = Load<Audio::Clip>("sounds/sports/bounce");
    success = Load<Audio::Clip>("sounds/sports/score");
    source = world.Create("Sports audio", &object).Add<Audio::Sound>();
    source->placed = InTheWorld, source->max = HeardUpTo;
    dust = Burst("Sports contact dust", "particles/dust", 36, {0.12f, 0.32f});
    celebrate = Burst("Score burst", "particles/glitter", 48, {0.14f, 0.3f});
    // Burst has already filled in its defaults, so these values must come after it to replace
    // them.
    celebrate->speed = {1.2f, 3.4f}, celebrate->gravity = 0.45f, celebrate->life = {0.5f, 1.1f};
    celebrate->fade.keys = {{0, 1}, {0.6f, 0.9f}, {1, 0}};
    cannons[0] = Cannon("Left score cannon");
    cannons[1] = Cannon("Right score cannon");
}

Emitter& SportsFeedback::Burst(const char* name, const char* film, int most, Particles::Amount size)
{
    auto& made = world.Create(name, &object).Add<Emitter>();
    made.film = Load<Render::Film>(film);
    made.loops = false, made.most = most, made.size = size;
    made.life = {0.28f, 0.7f}, made.speed = {0.5f, 1.7f}, made.gravity = 0.2f;
    made.form = Emitter::Cone, made.angle = 45, made.radius = 0.13f;
    made.fade.keys = {{0, 0.55f}, {1, 0}};
    made.greatest = 0.06f;
    return made;
}

Emitter& SportsFeedback::Cannon(const char* name)
{
    // A salvo is 3 colours of 12 sheets, 36 in all, which fits into the 40 allowed here. Size
    // stays 1 because the strip measures one metre and stretch alone gives the real measures, 0.13
    // to 0.2 by 0.26 to 0.4 metres.
    Emitter& made = Burst(name, "particles/paper", 40, 1);
    made.look = Emitter::Solid, made.mesh = Strip();
    made.life = {1.4f, 2.4f}, made.speed = {5, 9}, made.gravity = 0.8f;
    made.stretch = {{0.13f, 0.2f}, {0.26f, 0.4f}, 0.02f};    // he sees them from the penalty spot
    made.turn = {{0, 360}, {0, 360}, {0, 360}};
    made.turnSpeed = {5 * DegreesPerRadian, 3 * DegreesPerRadian, 7 * DegreesPerRadian};
    made.angle = 16, made.radius = 0.1f;
    made.fade.keys = {{0, 1}, {0.75f, 1}, {1, 0}};
    return made;
}

void SportsFeedback::Play(Vec3 point, const Clip& clip, float share)
{
    // All sounds share this one source, so it has to be moved before it plays.
    source->object.SetPosition(point);
    if (clip) source->PlayOnce(clip, share);
}

/// Touches follow each other so fast that one would hear a rattle.
void SportsFeedback::Knock(Vec3 point, float share)
{
    // A touch that comes too soon is dropped, not put off, and doesn't lengthen the wait. After
    // one at 10.00 s another at 10.08 stays silent, and one at 10.14 is heard.
    if (Clock().Now() < nextImpact) return;
    nextImpact = Clock().Now() + BetweenTouches;
    Play(point, bounce, share);
}

void SportsFeedback::Strike(Vec3 point)
{
    Play(point, hit, StrikeVolume);
    Dust(point, StrikeDust);
    Pulse();
}

void SportsFeedback::Bounce(Vec3 point, float speed)
{
    // The volume has a floor and a ceiling: 1 m/s gives 0.04 and is lifted to 0.08, 8 m/s gives
    // 0.32, and from 11.25 m/s on it stays at 0.45.
    if (speed >= Audible) Knock(point, Hold(speed * 0.04f, 0.08f, 0.45f));
}

void SportsFeedback::NetContact(Vec3 point, float speed)
{
    if (speed >= AudibleInNet) Knock(point, Hold(speed * 0.01f, 0.05f, 0.16f));
}

void SportsFeedback::Score(Vec3 point)
{
    Play(point, success, ScoreVolume);
    celebrate->object.SetPlace({point, Upwards});
    celebrate->Emit(ScoreSparks, Golden);
    Pulse();
}

void SportsFeedback::Dust(Vec3 point, int count)
{
    dust->object.SetPlace({point, Upwards});
    dust->Emit(std::min(count, MostDust), Soil);
}

/// They lean in over the goal and out towards the field.
void SportsFeedback::GoalCannons(const Object& goal)
{
    const Place at = goal.WorldPlace();
    const Vec3 right = at.rotation * Right, ahead = at.rotation * Forward, up = at.rotation * Up;
    for (const float side : {-1.f, 1.f}) {
        Emitter& cannon = *cannons[side > 0];
        // The goal looks inwards, so minus ahead is towards the field. Each cannon tilts by 0.45
        // against its own side, about 24 degrees from upright, which makes the two lean towards
        // each other.
        cannon.object.SetPlace({at.position + right * (CannonSide * side) - ahead * 0.5f + up * 0.15f,
                                Look(up - right * (0.45f * side) - ahead * 0.2f, up)});
        for (const Colour& paper : Papers) cannon.Emit(PapersOfAColour, paper);
    }
}

void SportsFeedback::Pulse() { Vibration::Give(world, Felt); }

int SportsFeedback::ParticleCount() const
{
    int count = 0;
    // An empty reference counts as zero, so asking before Created gives 0.
    for (const auto& emitter : {dust, celebrate, cannons[0], cannons[1]}) count += emitter ? emitter->Count() : 0;
    return count;
}

}
