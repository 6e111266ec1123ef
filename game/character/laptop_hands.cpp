#include "game/character/laptop_hands.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/character/fingers.h"
#include "game/character/laptop_station.h"
#include "game/character/veil.h"

namespace KelboGame::Character {

using namespace Engine;
using Animation::Figure;
using Animation::LeftSide;
using Animation::RightSide;
using Animation::Role;
using Animation::Side;

COMPONENT(LaptopHands)

namespace {

constexpr float ClipsChair = 0.56f;                                   // metres: for which "LaptopSit" was made
constexpr float ComesNear = 0.13f;                                    // metres from the back of the chair to the desk
constexpr float Bobs[] = {0.0015f, 0.0007f}, Phases[] = {0, 1.5f};    // metres; of a hand's little waves
constexpr Vec3 Elbow{0.22f, 0.74f, 0.12f};                            // from the seat, on the right

// Degrees: a finger over its key, from the palm to the tip, and the stroke on top.
constexpr float Rests[] = {5, 18, 12}, Strikes = 9;
constexpr float ThumbIn = 14;

}

void LaptopHands::Pose(int layer)
{
    if (layer != 0 || !station || !station->Occupied()) return;
    Figure& figure = *object.Get<Figure>();
    SitOnChair(figure);
    for (const Side side : {LeftSide, RightSide}) {
        PlaceHand(figure, side);
        Type(figure, side);
    }
    if (station->screen) figure.goals.look = {.point = station->screen->Bounds().centre, .overall = 0.35f};
}

void LaptopHands::SitOnChair(Figure& figure) const
{
    figure.goals.body.position += object.Rotation() * Vec3{0, station->chairHeight - ClipsChair, ComesNear};
    for (const Side side : {LeftSide, RightSide}) {
        const Object& foot = *figure.Bone(Role::LeftFoot + side);
        figure.goals.foot[side] = {foot.Position(), foot.Rotation(), 1, 1};
    }
}

void LaptopHands::PlaceHand(Figure& figure, Side side) const
{
    const Object* const keys = side == LeftSide ? station->keyboardLeft.Get() : station->keyboardRight.Get();
    if (!keys) return;
    const float bob = Bobs[side] * std::sin(3 * float(Clock().Now()) + Phases[side]);
    figure.goals.hand[side] = {keys->Position() + Up * bob, keys->Rotation(), 1, 0.95f};
    const Vec3 elbow{side == LeftSide ? -Elbow.x : Elbow.x, Elbow.y, Elbow.z};
    figure.goals.elbow[side] = {station->seat->WorldPlace().position + station->seat->Rotation() * elbow, 0.8f};
}

/// Each finger strikes in a rhythm of its own, the thumbs lie over the space bar.
void LaptopHands::Type(Figure& figure, Side side) const
{
    const Fingers hand(figure);
    const float time = float(Clock().Now());
    for (int finger = 0; finger < 5; finger++) {
        const float wave = std::sin(time * (2.3f + 0.37f * float(finger)) + 2.1f * float(finger) + 3.4f * float(side));
        const float strike = Strikes * Smooth((wave - 0.8f) / 0.2f);
        for (int joint = 0; joint < 3; joint++)
            hand.Bend(side, finger, joint, Turn(finger == 0 ? ThumbIn : Rests[joint] + strike, Right));
    }
}

}
