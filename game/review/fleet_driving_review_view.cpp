/*
 * Places the camera around the car and turns fingers into driving input. Both take the world as it
 * is in that frame: the camera makes way for the crash wall, and the pedals are laid out from the
 * current screen size, so what is drawn and what is touched can share one Pedal.
 */
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/ui/screens.h"
#include "game/review/fleet_driving_review.h"

/// What the reviewer sees and touches.
namespace KelboGame::Review {

using namespace Engine;

namespace {

constexpr float Follows = 9;             // share of the way in a second
constexpr float OnWindscreen = 0.44f;    // of the way from the bonnet there
constexpr float UiWidth = 1024;          // units
constexpr Vec2 PedalSize{90, 76};
constexpr float PedalRise = 94;    // from the lower edge to a pedal's upper one

}

void FleetDrivingReview::SetCameraView(int mode)
{
    cameraView = mode;
    if (Car) SetCamera(true);
}

void FleetDrivingReview::SetCamera(bool snap)
{
    if (!view || !Car) return;
    const Object& car = Car->object;
    // The heading is flattened, so a car that pitches doesn't swing the camera up and down.
    const Vec3 middle = car.ToWorld().Point(Car->profile->centerOfMass), ahead = Normal(Flat(car.Rotation() * Forward));
    // Named in full because the pedal called Right hides it inside this class.
    const Vec3 right = car.Rotation() * Engine::Right;
    Vec3 aim = middle + Up * 0.55f, from;
    if (cameraView == Chase) from = middle - ahead * 7.5f + Up * 3.1f, aim += ahead * 1.25f;
    else if (cameraView == FrontQuarter) from = middle + ahead * 6.4f + (right + Up) * 2.1f;
    else if (cameraView == Top) from = middle + Up * 6.6f - ahead * 1.1f;
    // Inspection has no place of its own until here. A front quarter view that the wall blocks
    // falls back to the same place.
    if (cameraView == Inspection || (cameraView == FrontQuarter && BehindWall(aim, from))) {
        aim = InspectionTarget();
        from = aim + ahead * 3.05f - right * 1.75f + Up * 1.65f;
        // Tries one side, then the other; the last is taken even if the wall blocks it too.
        if (BehindWall(aim, from)) from = aim - right * 3.05f + Up * 2.15f;
        if (BehindWall(aim, from)) from = aim + right * 3.05f + Up * 2.15f;
        // A camera already behind the wall jumps instead of gliding through it.
        snap |= BehindWall(aim, view->object.Position());
    }
    const Vec3 at = snap ? from : Lerp(view->object.Position(), from, Ease(Follows, Clock().UnscaledDelta()));
    // Looks from where the camera is now, not from where it is going, so the aim stays centred on
    // the way.
    view->object.SetPlace({at, Look(aim - at)});
}

bool FleetDrivingReview::BehindWall(Vec3 aim, Vec3 position) const
{
    // The ray ends at the camera, so a wall beyond it doesn't count.
    return wallCollider && wallCollider->Ray(aim, Normal(position - aim), Distance(aim, position));
}

Vec3 FleetDrivingReview::InspectionTarget() const
{
    const auto *bonnet = Bonnet(), *windscreen = Windscreen();
    // A car without damage has neither part and ends here, so the lambda below can rely on damage.
    if (!bonnet || !windscreen) return Car->object.ToWorld().Point(Car->profile->centerOfMass) + Up * 0.5f;
    const auto middle = [this](const Vehicles::VehicleImpactPart& part) {
        return damage->BoundsOf(part.surfaces[0]).centre;
    };
    return Lerp(middle(*bonnet), middle(*windscreen), OnWindscreen);
}

float FleetDrivingReview::UiScale() const { return Ui::Screens::Of(world).Safe().Size().x / UiWidth; }

// A safe width of 2048 pixels makes the scale 2, and a full height of 1152 makes 576 units.
float FleetDrivingReview::UiHeight() const { return Ui::Screens::Of(world).Size().y / UiScale(); }

Area FleetDrivingReview::Pedal(int id) const
{
    constexpr float Lefts[] = {18, 114, 903, 805, 700};
    // In the order of the pedal enum; ids past Drift get Drift's place. At a height of 576 the
    // upper edge is at 482.
    const Vec2 corner{Lefts[std::min(id, int(Drift))], UiHeight() - PedalRise};
    return {corner, corner + PedalSize};
}

void FleetDrivingReview::ReadTouch()
{
    using Kind = PointerStep::Kind;
    for (const PointerStep& step : world.Use<Input>().Steps()) {
        if (step.kind == Kind::Lost) touches.clear();
        else if (step.id < 1) continue;
        else if (step.kind == Kind::Lifted) touches.erase(step.id);
        else if (step.kind == Kind::Pressed || touches.contains(step.id)) touches[step.id] = step.at;
    }
    Vec2 move;
    bool drift = false;
    for (const auto& [finger, at] : touches) {
        // Pixels count upwards, the panel downwards: at scale 2 and height 576, a y of 100 becomes
        // 526.
        const Vec2 point{(at.x - Ui::Screens::Of(world).Safe().low.x) / UiScale(), UiHeight() - at.y / UiScale()};
        const auto on = [&](int pedal) { return float(Pedal(pedal).Contains(point)); };
        move = move + Vec2{on(Right) - on(Left), on(Gas) - on(Reverse)};
        drift |= on(Drift) > 0;
    }
    // Two fingers on Gas add up to 2 and are held to 1. Set anew each time, so a lifted finger
    // lets go.
    Controls->TouchMove = {Hold(move.x, -1, 1), Hold(move.y, -1, 1)};
    Controls->TouchVehicleHandbrake = drift;
}

}
