#include "game/town/vehicle_instruments.h"

#include "game/town/dashboard_parts.h"
#include "game/town/vehicle_speedometer.h"
#include "game/vehicles/city_vehicle.h"

#include <cstdio>

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

constexpr double BetweenTexts = 0.1;                // seconds
constexpr float Round = 40, UsualRedline = 7000;    // km/h: the dial ends at a multiple; turns a minute
constexpr float CarDial = 160, BikeDial = 120;      // km/h, of vehicles without a profile
constexpr float Low = 0.15f, Reserve = 0.05f;       // shares of the tank
constexpr float Worn = 0.45f;                       // condition
constexpr Colour Full{0.4f, 0.9f, 0.7f, 1}, Amber{1, 0.7f, 0.18f, 1}, Red{1, 0.3f, 0.2f, 1}, White{1, 1, 1, 1};
constexpr Colour Quiet{0.75f, 0.83f, 0.83f, 1}, Alarm{1, 0.4f, 0.3f, 1}, Drifts{0.4f, 1, 0.75f, 1};

/// From their middle. On a phone they stand in a flat row, below the car.
constexpr struct Layout {
    Vec2 dial;
    float dialScale;
    Vec2 speed, unit, gear, rpm, name, condition, rail, fuel;
    float railWidth;
} Beside{{-75, 4}, 0.58f, {70, 8}, {70, -24}, {70, 47}, {-75, -44}, {0, -67}, {70, -44}, {0, -88}, {0, -108}, 206},
    Flat{{-164, 2}, 0.48f,     {-66, 6},  {-66, -25}, {-66, 39}, {-164, -41},
         {100, 36}, {100, 15}, {100, -7}, {100, -32}, 160};
constexpr Colour Shade{0.025f, 0.028f, 0.033f, 0.58f};

std::string Whole(float number) { return std::to_string(std::lrint(number)); }

}

/// A phone is small, and the sun shines on it: there they have a dark ground.
void VehicleInstruments::Build(Ui::Box& parent, bool onPhone)
{
    all = Centred(parent, "Instruments", {0, 0}, {}, {320, 156});
    const Layout& stands = onPhone ? Flat : Beside;
    if (onPhone) {
        Ui::Picture& plate = Plate(*all, "Plate", Middle, {}, Size);
        plate.colour = Shade;
        plate.touchable = false;    // it lies where he looks around
    }
    BuildDial(stands.dial, stands.dialScale);
    speed = Words(*all, "Speed", stands.speed, {116, 72}, onPhone ? 42 : 48, true);
    Words(*all, "Speed unit", stands.unit, {70, 20}, 13).text = "km/h";
    gear = Words(*all, "Gear", stands.gear, {40, 26}, 18, true);
    rpm = Words(*all, "Engine RPM", stands.rpm, {150, 18}, 12);
    name = Words(*all, "Vehicle name", stands.name, {onPhone ? 220.f : 300.f, 22}, 12);
    condition = Words(*all, "Vehicle condition", stands.condition, {168, 18}, 11);
    BuildFuel(stands.rail, stands.railWidth);
    fuel = Words(*all, "Fuel remaining", stands.fuel, {onPhone ? 220.f : 270.f, 23}, 12);
}

void VehicleInstruments::BuildDial(Vec2 at, float scale)
{
    Ui::Box& art = Centred(*all, "Transparent dial artwork", Middle, at, {216, 216});
    Ui::Box& face = Centred(*all, "Analog speed dial", Middle, at, {216, 216});
    art.scale = face.scale = Vec2{scale, scale};
    Sign(art, "classic-dial", {}, {216, 216});
    dial = face.Add<VehicleSpeedometer>();
    dial->touchable = false;
    for (std::size_t i = 0; i < numbers.size(); i++) {
        const float share = float(i) / float(numbers.size() - 1);
        const Vec2 mark = VehicleSpeedometer::Point(70, VehicleSpeedometer::Angle(share));
        numbers[i] =
            Words(face, "Dial " + std::to_string(2 * i), mark + Vec2{0, VehicleSpeedometer::Centre}, {46, 26}, 18);
    }
}

void VehicleInstruments::BuildFuel(Vec2 at, float width)
{
    auto& rail = Centred(*all, "Fuel gauge rail", Middle, at, {width, 7}).Add<Ui::Picture>();
    rail.colour = Colour{0.09f, 0.12f, 0.12f, 0.75f};
    fuelFill = rail.box.New("Fuel gauge fill").Fill().Add<Ui::Picture>();
    rail.radius = fuelFill->radius = 3.5f;
    rail.touchable = fuelFill->touchable = false;
    const Vec2 end{width / 2 + 16, 0};
    Words(*all, "Empty", at - end, {20, 20}, 12).text = "E";
    Words(*all, "Full", at + end, {20, 20}, 12).text = "F";
}

void VehicleInstruments::Stand(Vec2 at, float scale)
{
    all->position = at;
    all->scale = Vec2{scale, scale};
}

void VehicleInstruments::Show(const CityVehicle& vehicle, double now)
{
    ShowDial(vehicle);
    if (now < next) return;
    next = now + BetweenTexts;
    name->text = vehicle.DisplayName();
    speed->text = Whole(vehicle.SpeedKph());
    gear->text = vehicle.GearLabel();
    rpm->text = vehicle.Electric() ? "ELECTRIC" : Whole(vehicle.EngineRpm()) + " RPM";
    ShowCondition(vehicle);
    ShowFuel(vehicle);
}

void VehicleInstruments::ShowDial(const CityVehicle& vehicle)
{
    const auto& profile = vehicle.profile;
    const float most =
        !profile ? vehicle.bike ? BikeDial : CarDial : std::max(std::ceil(profile->topSpeedKph / Round) * Round, Round);
    dial->SetValues(vehicle.SpeedKph(), vehicle.EngineRpm(), profile ? profile->redlineRpm : UsualRedline, most);
    if (most == limit) return;
    limit = most;
    for (std::size_t i = 0; i < numbers.size(); i++)
        numbers[i]->text = Whole(most * float(i) / float(numbers.size() - 1));
}

void VehicleInstruments::ShowCondition(const CityVehicle& vehicle)
{
    const bool drifts = vehicle.IsDrifting(), parks = vehicle.Handbraking();
    condition->text = vehicle.SpotTurning() ? "SPOT TURN"
                      : parks               ? "PARKING BRAKE"
                      : drifts              ? "DRIFT"
                                            : Whole(vehicle.condition * 100) + "% CONDITION";
    condition->colour = parks || vehicle.condition < Worn ? Alarm : drifts ? Drifts : Quiet;
}

void VehicleInstruments::ShowFuel(const CityVehicle& vehicle)
{
    const float level = Hold01(vehicle.fuelLevel);
    fuelFill->box.anchorHigh = Vec2{level, 1};
    fuelFill->colour = level <= Reserve ? Red : level <= Low ? Amber : Full;
    char amount[64];
    std::snprintf(amount, sizeof amount, "%.1f / %.0f %s%s", vehicle.FuelAmount(), vehicle.FuelCapacity(),
                  vehicle.FuelUnit(), level <= Low ? "  LOW" : "");
    fuel->text = vehicle.FuelEmpty() ? "EMPTY - TOW TO FUEL STATION" : amount;
    fuel->colour = level <= Low ? fuelFill->colour() : White;
}

}
