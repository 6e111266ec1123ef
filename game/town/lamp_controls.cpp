#include "game/town/lamp_controls.h"

#include "engine/ui/control.h"
#include "game/town/dashboard_parts.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/lights/vehicle_lights.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::VehicleLights;
using Vehicles::VehicleSignal;

namespace {

constexpr Colour White{1, 1, 1, 1};

template<VehicleSignal To> void Signal(VehicleLights& lights) { lights.SetSignal(To); }
template<VehicleSignal To> bool Blinks(const VehicleLights& lights)
{
    return lights.BlinkOn() && (lights.Signal == To || lights.Signal == VehicleSignal::Hazard);
}

constexpr struct {
    const char *name, *icon;
    float x;    // from the upper left corner
    void (*press)(VehicleLights&);
    bool (*on)(const VehicleLights&);
    Colour lit;
} Buttons[] = {{"Headlights",
                "car-light-high",
                234,
                [](VehicleLights& lights) { lights.ToggleHeadlights(); },
                [](const VehicleLights& lights) { return lights.Headlights; },
                {0.35f, 0.75f, 1, 1}},
               {"Left indicator",
                "arrow-left-bold",
                300,
                Signal<VehicleSignal::Left>,
                Blinks<VehicleSignal::Left>,
                {0.42f, 1, 0.69f, 1}},
               {"Right indicator",
                "arrow-right-bold",
                366,
                Signal<VehicleSignal::Right>,
                Blinks<VehicleSignal::Right>,
                {0.42f, 1, 0.69f, 1}},
               {"Hazard lights",
                "hazard-lights",
                432,
                Signal<VehicleSignal::Hazard>,
                [](const VehicleLights& lights) { return lights.Signal == VehicleSignal::Hazard; },
                {1, 0.35f, 0.24f, 1}}};

}

void LampControls::Build(Ui::Box& safe, Ui::Label& hint)
{
    for (std::size_t i = 0; const auto& made : Buttons) {
        Ui::Picture& back = Plate(safe, made.name, {0, 1}, {made.x, -42});
        signs[i++] = Sign(back.box, made.icon, {}, {32, 32});
        auto& button = back.box.Add<Ui::Button>();
        button.target = back;
        button.offered = true;
        button.clicked = [this, press = made.press] {
            if (lights) press(*lights);
        };
        Explain(back.box, made.name, hint);
    }
}

void LampControls::Show(const Vehicles::CityVehicle& vehicle)
{
    lights = vehicle.object.Get<VehicleLights>();
    for (std::size_t i = 0; const auto& made : Buttons) {
        Ui::Picture& sign = *signs[i++];
        sign.object.Parent()->SetActive(bool(lights));
        sign.colour = lights && made.on(*lights) ? made.lit : White;
    }
}

}
