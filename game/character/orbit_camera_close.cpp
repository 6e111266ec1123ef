#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"
#include "game/character/road_vehicle.h"

/// Where it is narrow the camera comes so near that he would hide what he looks at: it looks over his head or past his
/// shoulder, and keeps both shoulders in the picture.
namespace KelboGame::Character {

using Engine::Ease;
using Engine::Up;
using Engine::Vec3;

namespace {

// From so near that his head is cut off the view rises: metres.
constexpr float HairHeight = 1.83f, HighestRise = 0.4f;
// From nearer than this it looks past his shoulder, or his back would fill the room: metres, and more aside for each.
constexpr float Shoulder = 1.6f, PastShoulder = 0.55f;
constexpr float FarthestAside = 0.55f, StepsAside = 3;    // metres; share of the way in a second
constexpr float OtherSide = 0.15f;    // metres that the left must be freer: buttons lie at the right
// From nearer than this to its middle the view would lie in a vehicle, or be full of his back: metres; how much it rises
// for each, and at most.
constexpr float BehindCar = 3.3f, BehindBike = 1.7f, BehindMan = 1.55f, RisesOver = 1.2f;
constexpr float OverCar = 2, OverMan = 0.95f;
constexpr float Shoulders = 0.2f, Closest = 0.2f;    // metres from his middle; ahead of the view, however near he is
constexpr float KeepsIn = 18;                        // share of the way in a second
constexpr float Inner = 0.92f;                       // share of half the picture
constexpr float Steepest = 64, SteepestOnTheWay = 40;    // degrees down
constexpr float CarRises = 0.4f, ManRises = 0.15f;       // seconds that it takes

float Angle(float across, float along) { return std::atan2(across, along) * Engine::DegreesPerRadian; }
float Outside(float angle, float edge) { return angle - Engine::Hold(angle, -edge, edge); }

}

/// Metres of his head that the upper rim of the picture cuts off.
float OrbitCamera::MissingAbove(Vec3 eye) const
{
    const float half = (view ? view->fieldOfView : baseFov) / 2;
    const float seen = currentDistance * std::tan((half - pitch) / Engine::DegreesPerRadian);
    return Engine::Hold(target->Position().y + HairHeight - eye.y - seen, 0, HighestRise);
}

/// From above or past his shoulder the view turns just so far that both his shoulders stay in the picture.
Engine::Quat OrbitCamera::KeepHimIn(Vec3 eye, float down)
{
    if (vehicle || Lies() || !view) return Engine::Euler(down, yaw, 0);
    const float high = view->fieldOfView / 2,
                wide = std::atan(std::tan(high / Engine::DegreesPerRadian) * view->Aspect()) * Engine::DegreesPerRadian;
    const Vec3 across = target->Rotation() * Engine::Right * Shoulders;
    const auto seen = [&](Vec3 shoulder, float turned) { return Engine::Turn(-yaw - turned, Up) * (shoulder - eye); };
    float turn = 0, bow = 0;
    for (const Vec3 shoulder : {followPivot - across, followPivot + across}) {
        const Vec3 way = seen(shoulder, turn);
        turn += Outside(Angle(way.x, std::max(way.z, Closest)), wide * Inner);
    }
    for (const Vec3 shoulder : {followPivot - across, followPivot + across}) {
        const Vec3 way = seen(shoulder, turn);
        bow = std::max(bow, Angle(-way.y, std::max(way.z, 0.f)) - high * Inner - down);
    }
    if (own.Covers()) turn = bow = 0;    // of whom one doesn't see nothing can be kept in
    const float share = Ease(Moving() ? 2 * KeepsIn : KeepsIn, Clock().Delta());
    turned += (turn - turned) * share;
    bowed += (std::min(bow, std::max((Moving() ? SteepestOnTheWay : Steepest) - down, 0.f)) - bowed) * share;
    return Engine::Euler(down + bowed, yaw + turned, 0);
}

/// Past the shoulder where there is more room, both for the view and beside him.
Vec3 OrbitCamera::StepAside(Vec3 eye)
{
    const Vec3 right = Engine::Turn(yaw, Up) * Engine::Right;
    const float wanted = Engine::Hold((Shoulder - currentDistance) * PastShoulder, 0, FarthestAside);
    if (wanted <= 0 && std::fabs(aside) < 0.001f) return {};
    const auto free = [&](Vec3 from, float side) { return ClearWay(from, right * side, FarthestAside); };
    const float atLeft = free(eye, -1), atRight = free(eye, 1);
    if (wanted > 0) {
        const float left = std::min(atLeft, free(followPivot, -1)), other = std::min(atRight, free(followPivot, 1));
        shoulder = left > other + OtherSide || (shoulder < 0 && left > other) ? -1 : 1;
        const float goal = shoulder * std::min(wanted, shoulder < 0 ? left : other);
        aside += (goal - aside) * Ease(StepsAside, Clock().Delta());
    } else aside -= aside * Ease(StepsAside, Clock().Delta());
    aside = Engine::Hold(aside, -atLeft, atRight);
    return right * aside;
}

/// With a wall behind him he looks over his own head, or his vehicle's roof, not at a back or into the backs of seats.
float OrbitCamera::LookOver(Vec3 eye)
{
    const float length = !vehicle ? BehindMan : vehicle->TwoWheeled() ? BehindBike : BehindCar;
    const float highest = vehicle ? OverCar : OverMan;
    const float wanted = Engine::Hold((length - currentDistance) * RisesOver, 0, highest);
    const float free = ClearWay(eye, Up, highest);
    const float soon =
        vehicle ? free : std::min(ClearWay(followPivot, Up, highest), BelowLintel(eye, std::min(wanted, free)));
    above =
        Engine::Follow(above, std::min({wanted, free, soon}), rising, vehicle ? CarRises : ManRises, Clock().Delta());
    return std::min(above, free);
}

}
