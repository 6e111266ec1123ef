#include "game/town/riding_controls.h"

#include "game/character/moment.h"
#include "game/town/dashboard_parts.h"
#include "game/town/vehicle_hold_control.h"
#include "game/town/vehicle_hud.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/motorcycle_exhaust_pop.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;

namespace {

constexpr Colour Dark{0.025f, 0.028f, 0.033f, 0.78f}, PopBack{0.035f, 0.042f, 0.05f, 0.88f},
    Fire{1, 0.66f, 0.24f, 0.92f};

Ui::Box& HeldButton(Ui::Box& safe, VehicleHud& hud, const char* name, const char* caption, const char* icon, Vec2 at,
                    VehicleHud::Control control)
{
    auto& back = Centred(safe, name, {0, 1}, at, {68, 56}).Add<Ui::Picture>();
    back.colour = Dark;
    back.radius = 16;
    Sign(back.box, icon, {0, 7}, {28, 28});
    Words(back.box, "Label", {0, -18}, {64, 16}, 10).text = caption;
    auto& hold = back.box.Add<VehicleHoldControl>();
    hold.hud = hud;
    hold.control = control;
    return back.box;
}

}

void RidingControls::Build(Ui::Box& safe, VehicleHud& hud)
{
    burnout = HeldButton(safe, hud, "Burnout", "BURNOUT", "engine-outline", {422, -110}, VehicleHud::Burnout);
    wheelie = HeldButton(safe, hud, "Wheelie", "WHEELIE", "rotate-ccw", {498, -110}, VehicleHud::Wheelie);
    BuildPop(safe);
}

void RidingControls::BuildPop(Ui::Box& safe)
{
    auto& back = Centred(safe, "POP", {1, 0}, {-202, 246}, {78, 78}).Add<Ui::Picture>();
    back.colour = PopBack;
    back.radius = 20;
    charge = Sign(back.box, "pop-recharge-ring", {}, {74, 74}, Fire);
    charge->way = Ui::Picture::Way::Radial;
    Sign(back.box, "exhaust-pop", {0, 9}, {48, 38});
    Words(back.box, "Label", {0, -18}, {52, 20}, 14).text = "POP";
    pop = back.box.Add<Ui::Button>();
    pop->target = back;
    pop->offered = true;
    pop->clicked = [this] {
        if (exhaust) exhaust->TryPop();
    };
}

void RidingControls::Show(const Vehicles::CityVehicle& vehicle, bool deviceOpen)
{
    const bool rides = vehicle.Ride() && !deviceOpen;
    burnout->object.SetActive(rides);
    wheelie->object.SetActive(rides);
    exhaust = vehicle.object.Get<Vehicles::MotorcycleExhaustPop>();
    const bool cracks = exhaust && exhaust->Available() && !deviceOpen;
    pop->object.SetActive(cracks);
    if (!cracks) return;
    charge->share = exhaust->Charge();
    pop->SetUsable(exhaust->Ready() && !Character::Moment::Of(vehicle.world).Is(Busy::Activity | Busy::Advertisement));
}

}
