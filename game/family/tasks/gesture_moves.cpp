#include "game/family/tasks/gesture_moves.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

using namespace Engine;
using namespace OwnWays;
using enum Actions::HandPose;
using enum Posture::From;

namespace {

constexpr float Begins = 0.6f;    // seconds until hands are there; as long before the end they sink
constexpr float Claps = 6.2f,
                PalmOff = 0.023f;    // radians a second; metres from a wrist to the middle when palms meet
constexpr float HandshakeHigh = 1.1f, Shakes = 0.025f, ShakesUntil = 2.1f;    // metres, metres, seconds

float Swing(float t, float speed) { return std::sin(speed * t); }
bool Within(float t, float seconds) { return t > Begins && t < seconds - Begins; }

struct Manner {
    std::string_view name;
    float seconds = 0, smile = 0;
};

constexpr Manner MannerOf(GestureKind kind)
{
    switch (kind) {
    case GestureKind::Wave: return {"wave", 3.2f, 0.6f};
    case GestureKind::Clap: return {"clap", 3.6f, 0.7f};
    case GestureKind::Namaste: return {"namaste", 3, 0.4f};
    case GestureKind::HighFive: return {"highfive", 2.2f, 0.8f};
    case GestureKind::Cheer: return {"cheer", 2.6f, 1.3f};
    case GestureKind::ThumbsUp: return {"thumbsup", 3.2f, 0.7f};
    case GestureKind::Salute: return {"salute", 3.2f};
    case GestureKind::Flex: return {"flex", 3.6f, 0.4f};
    case GestureKind::Laugh: return {"laugh", 3.2f, 1.5f};
    case GestureKind::Pranam: return {"pranam", 3.2f, 0.2f};
    }
    return {};
}

Posture Waving(float t)
{
    const float side = Swing(t, 8);
    return {Posture::Hand{Shoulder, {0.24f + 0.07f * side, 0.28f, 0.1f}, Open, {0.15f + 0.3f * side, 1, 0}, Ahead}};
}

Posture Clapping(float t)
{
    const float beat = std::fabs(Swing(t, Claps)), apart = 0.09f * std::pow(beat, 0.7f) + PalmOff;
    Posture posture = Posture::Both({Chest, {apart, -0.1f, 0.25f}, Open, {0, 0.5f, 0.8f}, In, 0.2f});
    posture.bow = 3 * beat;
    return posture;
}

Posture Greeting(float bow, bool bows)
{
    Posture posture = Posture::Both({Chest, {PalmOff, -0.14f, 0.2f}, Open, {0, 0.92f, 0.3f}, In, 0.4f});
    if (bows) posture.bow = bow, posture.chin = -12;
    return posture;
}

/// Beside the face, or it would hide it.
Posture RaisingAHand(Vec3 playersHead)
{
    Posture::Hand hand{Shoulder, {0.26f, 0.16f, 0}, Open, {0, 0.8f, 0.3f}, Ahead};
    hand.thing = playersHead, hand.share = 0.45f;
    return {hand};
}

Posture Cheering(float t)
{
    Posture posture = Posture::Both({Shoulder, {0.12f, 0.4f + 0.06f * Swing(t, 7), 0}, Fist, Up, In});
    posture.left->at.y = 0.4f + 0.06f * std::sin(7 * t + 1);
    return posture;
}

Posture Saluting()
{
    Posture posture{Posture::Hand{
        Head, {0.225f, 0.06f, 0.065f}, Open, {-0.85f, 0.35f, 0.1f}, {0, -0.65f, 0.75f}, 0.25f, {0.6f, -0.05f, 0}}};
    posture.bow = -3, posture.chin = 2;
    return posture;
}

Posture Flexing(float t)
{
    const float swells = 0.5f + 0.5f * Swing(t, 3);
    Posture posture =
        Posture::Both({Shoulder, {0.16f, 0.2f + 0.03f * swells, 0.03f}, Fist, Up, In, 0.3f, {0.7f, -0.05f, 0}});
    posture.bow = 3 * swells - 4, posture.twist = 8 * Swing(t, 1.5f);
    return posture;
}

Posture Laughing(float t, float seconds)
{
    Posture posture = Posture::Both({Chest, {0.1f, -0.22f, 0.15f}, Open, {-0.85f, -0.45f, 0.15f}, Back});
    posture.bow = 10 + 6 * std::fabs(Swing(t, 11)), posture.chin = t < seconds / 2 ? 10 : -4;
    return posture;
}

}

Posture Gesturing::At(float t, Vec3 playersHead) const
{
    Posture posture = Body(t, playersHead);
    posture.smile = MannerOf(kind).smile;
    return posture;
}

Posture Gesturing::Body(float t, Vec3 playersHead) const
{
    switch (kind) {
    case GestureKind::Wave: return Waving(t);
    case GestureKind::Clap: return Clapping(t);
    case GestureKind::Namaste: return Greeting(10, Within(t, seconds));
    case GestureKind::HighFive: return RaisingAHand(playersHead);
    case GestureKind::Cheer: return Cheering(t);
    case GestureKind::ThumbsUp: {
        const Posture::Hand hand{Chest, {0.13f, -0.04f, 0.36f}, ThumbsUp, In, Back};
        return bothThumbs ? Posture::Both(hand) : Posture{hand};
    }
    case GestureKind::Salute: return Saluting();
    case GestureKind::Flex: return Flexing(t);
    case GestureKind::Laugh: return Laughing(t, seconds);
    case GestureKind::Pranam: return Greeting(30, Within(t, seconds));
    }
    return {};
}

std::string_view Gesturing::Name(GestureKind kind) { return MannerOf(kind).name; }
float Gesturing::Usual(GestureKind kind) { return MannerOf(kind).seconds; }

std::vector<GestureKind> Gesturing::All()
{
    std::vector<GestureKind> all;
    for (int i = 0; !Name(GestureKind(i)).empty(); i++) all.push_back(GestureKind(i));
    return all;
}

Posture PointingAlong(Vec3 way)
{
    return {Posture::Hand{Shoulder, way * 0.55f + Vec3{0.04f, -0.02f, 0}, Point, way, Down}};
}

float HandshakeRise(float t) { return t > Begins && t < ShakesUntil ? Shakes * Swing(t - Begins, 10) : 0; }

Vec3 HandshakeMiddle(Vec3 feet, Vec3 others, float t)
{
    return (feet + others) / 2 + Up * (HandshakeHigh + HandshakeRise(t));
}

Posture ShakingHands(Vec3 middle)
{
    Posture::Hand hand{Feet, {0.022f, 0, -0.055f}, Pinch, Ahead, In, 0.35f};
    hand.thing = middle;
    return {hand};
}

}
