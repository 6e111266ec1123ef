#include "game/family/tasks/exercise_moves.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

using namespace Engine;
using namespace OwnWays;
using enum Actions::HandPose;
using enum Posture::From;
using Hand = Posture::Hand;

namespace {

constexpr float BendsToTheSide = 15, EldersBend = 9;    // degrees
constexpr float Rises = 0.6f;                           // seconds
constexpr float ArmsUpUntil = 0.45f;                    // seconds of a jumping jack

}

Posture Exercise::Stretch(float t, bool elder)
{
    const Vec3 up = Lerp(Vec3{0.5f, -0.1f, 0.15f}, Vec3{0.05f, 0.56f, 0}, Smooth(t / Rises));    // round his sides
    Posture posture = Posture::Both({Shoulder, up, Open, Up, In, 0.4f});
    posture.lean = std::sin(2.2f * t) * (elder ? EldersBend : BendsToTheSide);
    return posture;
}

Posture Exercise::Squat() { return Posture::Both({Shoulder, {0.03f, 0, 0.55f}, Open, Ahead, Down}); }

Posture Exercise::JumpingJack(float t)
{
    Posture posture = t < ArmsUpUntil ? Posture::Both({Shoulder, {0.2f, 0.5f, 0}, Open, Up, Ahead, 0.25f})
                                      : Posture::Both({Shoulder, {0.3f, -0.4f, 0}, Open, {0.5f, -1, 0}, In, 0.25f});
    posture.way = t < ArmsUpUntil;
    return posture;
}

Posture Exercise::CatchBreath(float t)
{
    Hand hand = Posture::OnHip();
    hand.at.x += 0.2f * (1 - Smooth(t / Rises));
    Posture posture = Posture::Both(hand);
    posture.bow = 3 * std::sin(3 * t) - 4;
    return posture;
}

float Exercise::SpinAt(float t) { return 360 * Smooth(t / SpinSeconds); }

Posture Exercise::Spin()
{
    return {Hand{Shoulder, {0, 0.5f, 0.05f}, Open, Up, In, 0.2f},
            Hand{Shoulder, {0.35f, 0.02f, 0.05f}, Open, Out, Down, 0.25f}};
}

}
