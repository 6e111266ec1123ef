#include "game/family/tasks/mime.h"

#include "engine/animation/figure.h"
#include "game/character/character_face_controls.h"

namespace KelboGame::Family {

using namespace Engine;
using Arms = Mime::Arms;

namespace {

constexpr float MeasuredOn = 0.95f;    // Tavren's body size
constexpr float Sinks = 0.35f;         // seconds

Vec3 Mirrored(Vec3 v, Arms::Side side) { return side == Arms::Right ? v : Vec3{-v.x, v.y, v.z}; }

Vec3 Joint(const Arms& arms, Arms::Side side, Posture::From from)
{
    switch (from) {
    case Posture::From::Shoulder: return arms.ShoulderPoint(side);
    case Posture::From::Chest: return arms.ChestPoint();
    case Posture::From::Head: return arms.HeadPoint();
    case Posture::From::Feet: break;
    }
    return arms.object.Position();
}

Vec3 Beside(const Arms& arms, Arms::Side side, Vec3 way)
{
    const float size = arms.object.Get<Animation::Figure>()->BodySize() / MeasuredOn;
    return arms.Upright() * Mirrored(way * size, side);
}

Vec3 Wrist(const Arms& arms, Arms::Side side, const Posture::Hand& hand)
{
    const Vec3 joint = Joint(arms, side, hand.from);
    return (hand.thing ? Lerp(joint, *hand.thing, hand.share) : joint) + Beside(arms, side, hand.at);
}

Quat Turned(const Arms& arms, Arms::Side side, const Posture::Hand& hand)
{
    const Quat own = arms.Upright();
    return arms.PalmFrame(side, own * Mirrored(hand.fingers, side), own * Mirrored(hand.palm, side));
}

}

void Mime::Show(Arms& arms, const Posture& posture)
{
    arms.HeadPitch = posture.chin;
    arms.BodyTwist = posture.twist;
    arms.BodyLean = posture.lean;
    arms.BodyBow = posture.bow;
    if (auto* face = arms.object.Above<Character::CharacterFaceControls>()) face->Beam(posture.smile);
    const bool anew = std::exchange(way, posture.way) != posture.way;
    for (const auto side : {Arms::Right, Arms::Left}) {
        const auto& hand = side == Arms::Right ? posture.right : posture.left;
        if (hand) Follow(arms, side, *hand, anew);
        else if (std::exchange(shown[side], nullptr)) arms.Release(side, Sinks);
    }
}

void Mime::Follow(Arms& arms, Arms::Side side, const Posture::Hand& hand, bool anew)
{
    if (shown[side] && !anew && arms.Reaching(side)) {    // a talk lets arms sink
        *shown[side] = hand;
        return;
    }
    const auto now = shown[side] = std::make_shared<Posture::Hand>(hand);
    const Arms* of = &arms;    // it owns these functions
    arms.SetHand(side, hand.shape, [of, side, now] { return Turned(*of, side, *now); });
    arms.SetElbow(side, [of, side, now] { return of->ShoulderPoint(side) + Beside(*of, side, now->elbow); });
    arms.Reach(
        side, [of, side, now] { return Wrist(*of, side, *now); }, hand.blend);
}

}
