#include "game/town/riding_controls.h"

#include "engine/ui/one_size.h"
#include "game/character/moment.h"
#include "game/town/dashboard_parts.h"
#include "game/town/vehicle_hold_control.h"
#include "game/town/vehicle_hud.h"
#include "game/ui/reading_zoom.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/riding/bike_ride.h"
#include "game/vehicles/riding/motorcycle_exhaust_pop.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;

namespace {

constexpr Colour PopBack{0.035f, 0.042f, 0.05f, 0.88f}, Fire{1, 0.66f, 0.24f, 0.92f};
constexpr float Letters = 10, MostZoom = 1.4f;                  // on a small phone
constexpr Colour White{1, 1, 1, 1}, Lit{0.42f, 1, 0.69f, 1};    // while it does what the button says

}

RidingControls::Held RidingControls::BuildHeld(Ui::Box& row, VehicleHud& hud, const char* caption, const char* icon,
                                               float across, int control)
{
    Ui::Picture& back = Plate(row, caption, {0, 0.5f}, {across, 0}, {68, 56});
    Words(back.box, "Label", {0, -18}, {64, 16}, Letters).text = caption;
    auto& hold = back.box.Add<VehicleHoldControl>();
    hold.hud = hud;
    hold.control = control;
    return {back.box, Sign(back.box, icon, {0, 7}, {28, 28})};
}

void RidingControls::Held::Show(bool on, bool lit) const
{
    box->object.SetActive(on);
    icon->colour = lit ? Lit : White;
}

void RidingControls::Build(Ui::Box& safe, Ui::Label& hint, VehicleHud& hud)
{
    tricks = safe.New("Tricks").Pin({0, 1}, {388, -82}, {144, 56}).MovePivot({1, 1});    // they grow towards the map
    tricks->Add<Ui::OneSize>();
    burnout = BuildHeld(*tricks, hud, "BURNOUT", "engine-outline", 34, VehicleHud::Burnout);
    wheelie = BuildHeld(*tricks, hud, "WHEELIE", "rotate-ccw", 110, VehicleHud::Wheelie);
    Explain(*burnout.box, "Burnout", hint);
    Explain(*wheelie.box, "Wheelie", hint);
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
    const auto* ride = vehicle.Ride();
    const bool rides = ride && !deviceOpen;
    tricks->scale = Vec2{1, 1} * ReadingZoom(*tricks, Letters, MostZoom);
    burnout.Show(rides, rides && ride->Burnout());
    wheelie.Show(rides, rides && ride->Wheelie());
    exhaust = vehicle.object.Get<Vehicles::MotorcycleExhaustPop>();
    const bool cracks = exhaust && exhaust->Available() && !deviceOpen;
    pop->object.SetActive(cracks);
    if (!cracks) return;
    charge->share = exhaust->Charge();
    pop->SetUsable(exhaust->Ready() && !Character::Moment::Of(vehicle.world).Is(Busy::Activity | Busy::Advertisement));
}

}
