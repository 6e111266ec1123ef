#include "game/family/tasks/chore_hands.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

using namespace Engine;
using namespace OwnWays;
using enum Actions::HandPose;
using enum Posture::From;
using Hand = Posture::Hand;

namespace {

constexpr float BowsToSheet = 50, BowsToPot = 10;    // degrees
constexpr float Leans = 30;                          // degrees from which a hand holds on
constexpr Hand OnThigh{Feet, {0.13f, 0.74f, 0.3f}, Open, {-0.2f, -0.7f, 0.7f}, {0, -0.7f, -0.7f}, 0.4f};

constexpr float StirSpeed = 4.2f;      // radians a second
constexpr float LadleDeep = 0.055f;    // metres that its bowl is above the ground of the pot
constexpr float InHand = 0.055f;       // from a wrist to what the hand holds
constexpr float PalmAhead = 0.07f;     // from a wrist to what the palm lies on

/// A hand that has to do with something.
Hand At(Vec3 thing, Vec3 beside, float blend)
{
    Hand hand{Feet, beside, Open, Ahead, Down, blend};
    hand.thing = thing;
    return hand;
}

}

Posture Chores::FilmsWithPhone() { return {Hand{Head, {0.04f, -0.1f, 0.34f}, Phone, Up, Ahead, 0.4f}}; }

Posture Chores::SmoothsSheet(Vec3 sheet, float t)
{
    const float sway = 0.2f * std::sin(2.4f * t);
    Posture posture{At(sheet, {0.18f + sway, 0.04f, 0}, 0.3f), At(sheet, {0.18f - sway, 0.04f, 0}, 0.3f)};
    posture.bow = BowsToSheet;
    return posture;
}

Posture Chores::SetsDownBowl(Vec3 bowl) { return {At(bowl, {0.08f, 0.08f, -0.1f}, 0.35f)}; }

Posture Chores::Strokes(Vec3 back) { return {At(back, {0, 0.025f, -PalmAhead}, 0.3f)}; }

Posture Chores::Wakes(Vec3 shoulder, float bow, float t)
{
    Posture posture{At(shoulder, BesideShoulder + Vec3{0, 0.02f * std::sin(9 * t), 0}, 0.3f)};
    posture.bow = bow, posture.twist = ShoulderFirst;
    if (bow > Leans) posture.left = OnThigh;
    return posture;
}

Posture Chores::Stirs(Vec3 pot, float t)
{
    const Vec3 bowl{0.05f * std::cos(StirSpeed * t), LadleDeep, 0.05f * std::sin(StirSpeed * t)};
    const Vec3 fingers = Normal(Vec3{-0.55f, 0.1f, 0.8f});
    Hand hand = At(pot, bowl + LadleGrip - fingers * InHand, 0.4f);
    hand.shape = Fist, hand.fingers = fingers, hand.palm = {-0.8f, 0, -0.55f};
    Posture posture{hand, At(pot, {0.3f, 0.02f, -0.2f}, 0.5f)};
    posture.bow = BowsToPot;
    return posture;
}

Posture Chores::AimsRemote(Vec3 way)
{
    const Vec3 above = Normal(Cross(way, Out));
    Posture posture{
        Hand{Shoulder, way * 0.36f + Vec3{-0.06f, -0.16f, 0}, ThumbsUp, Normal(In * 0.85f + way * 0.5f), above}};
    posture.right->blend = 0.4f;
    return posture;
}

Posture Chores::Telephones()    // with the phone at his ear, its foot before the mouth
{
    return {Hand{Head, {0.125f, -0.075f, 0.045f}, Phone, {-0.1f, 0.9f, -0.35f}, In, 0.35f, {0.35f, -0.4f, 0.1f}}};
}

float Chores::CanTilts(float t) { return 38 * Smooth((t - 0.6f) / 0.6f) * (1 - Smooth((t - 2.9f) / 0.6f)); }

}
