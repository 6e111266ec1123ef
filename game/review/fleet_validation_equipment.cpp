/*
 * Works the lamps and the roof of the chosen car and notes in equipment what came of it. Each
 * check switches something, lets time pass and then reads the lamps or the roof's place.
 * CheckBlink and MoveRoof answer through blinked and roofMoved, which the next call overwrites, so
 * they are read straight after. CheckBrakeLamps counts on the night that CheckEquipment has
 * switched on, and leaves day behind.
 */
#include "game/review/fleet_driving_validation.h"
#include "game/vehicles/vehicle_audio.h"

/// Lamps and roofs, as a player sees them.
namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleLamp;
using Vehicles::VehicleSignal;

namespace {

constexpr float Beam = 1, Brakes = 2, Blinks = 0.8f, Dark = 0.01f;    // emissions
constexpr float TooFast = 17.777779f;                                 // m/s, for any roof

}

bool FleetDrivingValidation::AllTails(bool lit, float least) const
{
    // Lamps of other kinds pass, and so would a car without tail lamps; CheckBrakeLamps therefore
    // counts them as well.
    return std::ranges::all_of(Review().Lights->lamps, [&](const VehicleLamp& lamp) {
        return !Tails(lamp) || (lamp.Lit == lit && (lit ? Emission(lamp) > least : Emission(lamp) < least));
    });
}

Sequence FleetDrivingValidation::CheckEquipment()
{
    const auto& lamps = Review().Lights->lamps;
    equipment.idlePitch = Car().object.Get<Vehicles::VehicleAudio>()->EnginePitch();
    Review().SetNight(true);
    co_await WaitPhysics(0.35f);
    co_await NextFrame();
    const auto shines = [](const VehicleLamp& lamp) { return !Heads(lamp) || Emission(lamp) > Beam; };
    // The switch, the lenses, their emission and the light on the road must all agree, so a lamp
    // that is lit in name alone fails.
    equipment.night = Review().Lights->Headlights && LensState(lamps, Heads, true) &&
                      std::ranges::all_of(lamps, shines) && Review().Lights->LightsRoad();
    co_await CheckBrakeLamps();
    co_await CheckBlink(VehicleSignal::Left);
    equipment.left = blinked;
    co_await CheckBlink(VehicleSignal::Right);
    equipment.right = blinked;
    co_await CheckBlink(VehicleSignal::Hazard);
    equipment.hazards = blinked;
    if (Review().HasRoof()) co_await CheckRoof();
}

Sequence FleetDrivingValidation::CheckBrakeLamps()
{
    const auto& lamps = Review().Lights->lamps;
    Review().SetServiceBrake(true);
    co_await WaitPhysics(0.14f);
    co_await NextFrame();
    // Three states are tried: braking at night, neither brake nor night, and braking by day. The
    // last shows that the brake lamps do not depend on the headlights.
    const bool brighter = std::ranges::count_if(lamps, Tails) == 2 && AllTails(true, Brakes);

    Review().SetServiceBrake(false);
    Review().SetNight(false);
    co_await WaitPhysics(0.18f);
    co_await NextFrame();
    const bool headsOff = std::ranges::none_of(lamps, [](const VehicleLamp& lamp) { return Heads(lamp) && lamp.Lit; });
    const bool released = AllTails(false, Dark) && headsOff;

    Review().SetServiceBrake(true);
    co_await WaitPhysics(0.12f);
    co_await NextFrame();
    equipment.brake = brighter && released && AllTails(true, Brakes);
    Review().SetServiceBrake(false);
}

Sequence FleetDrivingValidation::CheckBlink(VehicleSignal mode)
{
    constexpr double Window = 1.05;    // seconds
    const auto chosen = [mode](const VehicleLamp& lamp) {
        return lamp.indicator && (mode == VehicleSignal::Hazard || lamp.right == (mode == VehicleSignal::Right));
    };
    const auto& lamps = Review().Lights->lamps;
    Review().Lights->SetSignal(mode);
    co_await NextFrame();
    bool on = false, off = false, isolated = true;
    for (const double end = Clock().Now() + Window; Clock().Now() < end;) {
        // Both begin true and any chosen lamp can refute them. A frame with one of two lamps lit
        // is thus neither bright nor dark.
        bool bright = true, dark = true;
        for (const VehicleLamp& lamp : lamps) {
            if (!lamp.indicator) continue;
            const bool hidden = lamp.surfaces[0]->hidden;
            // A lamp of the other side that is lit in a single frame spoils the whole check. With
            // hazards all are chosen, so this cannot happen.
            if (!chosen(lamp)) isolated &= !lamp.Lit;
            else bright &= lamp.Lit && !hidden && Emission(lamp) > Blinks, dark &= !lamp.Lit && hidden;
        }
        on |= bright, off |= dark;
        co_await NextFrame();
    }
    Review().Lights->SetSignal(mode);
    co_await NextFrame();
    // The count matters: with no chosen lamp each frame would be bright and dark at once, and the
    // check would pass.
    blinked = on && off && isolated && std::ranges::count_if(lamps, chosen) == (mode == VehicleSignal::Hazard ? 4 : 2);
}

Ref<Object> FleetDrivingValidation::RoofPivot() const
{
    const FleetDrivingReview& track = Review();
    if (track.GlassRoof) return track.GlassRoof->panel;
    // Needs a car with a roof: the removable top is used without a test, so CheckEquipment asks
    // HasRoof first.
    return track.FoldingRoof ? track.FoldingRoof->frontBow : track.RemovableTop->panel;
}

/// A sliding pane goes below the roof, where nobody needs to see it.
bool FleetDrivingValidation::ShowsRoof() const
{
    const auto shown = [](const Render::Drawable* surface) { return surface->Live() && !surface->hidden; };
    return Review().GlassRoof || std::ranges::any_of(RoofPivot()->AllBelow<Render::Drawable>(), shown);
}

Sequence FleetDrivingValidation::CheckRoof()
{
    constexpr float Moves = 0.15f, Turns = 25, Back = 0.045f, TurnedBack = 3;    // metres, degrees
    FleetDrivingReview& track = Review();
    equipment.roofType = track.GlassRoof ? "Sliding" : track.FoldingRoof ? "Folding" : "Removable";
    track.Roof()->Restore(false);    // some cars come with it open
    // Measured in the car's own space, so that a car rolling or rocking does not count as a moving
    // roof.
    const auto pivot = [this] {
        const Object &car = Car().object, &roof = *RoofPivot();
        return Place{car.PointToLocal(roof.Position()), Inverse(car.Rotation()) * roof.Rotation()};
    };
    const Place shut = pivot();

    const Vec3 velocity = Body().Velocity();
    // 64 km/h, at which the roof must refuse. There is no wait before the old velocity returns, so
    // the car does not really drive off.
    Body().SetVelocity(Ahead() * TooFast);
    equipment.interlock = !track.ToggleRoof();
    Body().SetVelocity(velocity);

    const bool held = Car().ServiceBrake();
    track.SetServiceBrake(true);
    co_await MoveRoof(true);
    const Place open = pivot();
    // Either is enough, as a pane slides and a bow turns. Shut again, both have to be back. The
    // result is kept now because the next MoveRoof overwrites roofMoved.
    const bool opened =
        roofMoved && (Distance(open.position, shut.position) > Moves || Angle(open.rotation, shut.rotation) > Turns);
    co_await MoveRoof(false);
    const Place again = pivot();
    equipment.roof = opened && roofMoved && Distance(again.position, shut.position) < Back &&
                     Angle(again.rotation, shut.rotation) < TurnedBack;
    Review().SetServiceBrake(held);
}

/// One must see it on its way: folded cloth is stowed in the end.
Sequence FleetDrivingValidation::MoveRoof(bool open)
{
    constexpr float Grace = 1.5f, Ended = 0.001f;    // seconds; of the way
    roofMoved = false;
    // Shutting needs no witness, opening does.
    bool seen = !open;
    // A refused switch leaves roofMoved false.
    if (!Review().ToggleRoof()) co_return;
    const auto left = [&] { return std::fabs(Review().RoofProgress() - (open ? 1.f : 0.f)); };
    for (const double end = Clock().Now() + Review().Roof()->duration + Grace; left() > Ended && Clock().Now() < end;) {
        co_await NextFrame();
        // Looks at the second half of the way: opening at 0.6 leaves 0.4, which counts if the roof
        // is visible then.
        seen |= left() < 0.5f && ShowsRoof();
    }
    // A roof that ran out of time with 0.3 of its way left fails here.
    roofMoved = seen && left() < 2 * Ended;
}

}
