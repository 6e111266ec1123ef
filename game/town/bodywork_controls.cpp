#include "game/town/bodywork_controls.h"

#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/player_controls.h"
#include "game/town/dashboard_parts.h"
#include "game/town/services/roadside_recovery.h"
#include "game/town/vehicle_hold_control.h"
#include "game/town/vehicle_hud.h"
#include "game/ui/device_ui.h"
#include "game/vehicles/bodywork/vehicle_roof.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_lift.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;

namespace {

constexpr Colour Dark{0.025f, 0.028f, 0.033f, 0.78f};
constexpr Colour White{1, 1, 1, 1}, Green{0.42f, 1, 0.69f, 1}, Sky{0.35f, 0.83f, 1, 0.95f};
constexpr Vec2 UpperLeft{0, 1};

}

void BodyworkControls::Build(Ui::Box& safe, Ui::Label& told, VehicleHud& hud)
{
    hint = told;
    BuildRoof(safe);
    BuildSpotTurn(safe, hud);
    fly = ChargedButton::Build(safe, "FLY", "flight-thrusters", Sky, [this] { RequestFlight(); });
}

void BodyworkControls::BuildRoof(Ui::Box& safe)
{
    auto& back = Centred(safe, "Convertible roof", UpperLeft, {300, -110}, {56, 56}).Add<Ui::Picture>();
    back.colour = Dark;
    back.radius = 16;
    roofSign = Sign(back.box, "car-convertible", {}, {32, 32});
    auto& button = back.box.Add<Ui::Button>();
    button.target = back;
    button.offered = true;
    button.clicked = [this] { ToggleRoof(); };
    auto& tells = back.box.Add<DeviceHint>();
    tells.text = "Roof";
    tells.show = [this](std::string_view text) {
        pointsAtRoof = !text.empty();
        if (!pointsAtRoof) hint->text = "";
    };
}

void BodyworkControls::BuildSpotTurn(Ui::Box& safe, VehicleHud& hud)
{
    auto& back = Centred(safe, "Spot Turn", UpperLeft, {498, -110}, {68, 56}).Add<Ui::Picture>();
    back.colour = Dark;
    back.radius = 16;
    turnSign = Sign(back.box, "rotate-ccw", {0, 7}, {28, 28});
    Words(back.box, "Label", {0, -18}, {64, 16}, 10).text = "SPOT TURN";
    Explain(back.box, "Spot Turn", *hint);
    auto& hold = back.box.Add<VehicleHoldControl>();
    hold.hud = hud;
    hold.control = VehicleHud::SpotTurn;
}

void BodyworkControls::Show(const Vehicles::CityVehicle& vehicle, bool deviceOpen)
{
    if (auto* now = vehicle.object.Get<Vehicles::IVehicleRoof>(); roof.Get() != now) {
        roof = now;
        if (now) roofSign->object.Parent()->name = now->Name();
    }
    lift = vehicle.object.Get<Vehicles::VehicleLift>();
    ShowRoof();
    ShowSpotTurn(vehicle, deviceOpen);
    fly.button->object.SetActive(lift && !deviceOpen);
    const auto& devices = vehicle.world.Use<Input>();
    const bool reads = vehicle.driver && vehicle.driver->readDevices;
    if (roof && reads && devices.Pressed(Key::T)) ToggleRoof();
    if (!lift || deviceOpen) return;
    fly.ring->share = lift->Charge();
    fly.button->SetUsable(lift->Ready() &&
                          !Character::Moment::Of(vehicle.world).Is(Busy::Activity | Busy::Advertisement));
    if (reads && devices.Pressed(Key::B)) RequestFlight();
}

void BodyworkControls::ShowRoof()
{
    const bool opens = roof && roof->Available();
    roofSign->object.Parent()->SetActive(opens);
    if (!opens) return;
    roofSign->colour = roof->OpenRequested() || roof->Moving() ? Green : White;
    if (pointsAtRoof) hint->text = RoofHint();
}

void BodyworkControls::ShowSpotTurn(const Vehicles::CityVehicle& vehicle, bool deviceOpen)
{
    turnSign->object.Parent()->SetActive(vehicle.SupportsSpotTurn() && !deviceOpen);
    turnSign->colour = vehicle.SpotTurning() ? Green : White;
    const bool held = vehicle.SupportsSpotTurn() && vehicle.driver && vehicle.driver->VehicleSpotTurn();
    if (held) hint->text = vehicle.SpotTurnHint();
    else if (turnHeld) hint->text = "";
    turnHeld = held;
}

std::string BodyworkControls::RoofHint() const
{
    if (const std::string why = roof->Refusal(); !why.empty()) return why;
    std::string name = roof->Name();
    name[0] = char(name[0] - 'A' + 'a');
    if (roof->OpenRequested()) return (roof->Moving() ? "Opening " : "Close ") + name;
    return (roof->Moving() ? "Closing " : "Open ") + name;
}

void BodyworkControls::ToggleRoof()
{
    if (roof && !roof->Toggle()) Tell(RoofHint());
}

void BodyworkControls::RequestFlight()
{
    if (!lift || !fly.button->Usable() || lift->TryLift()) return;
    auto* help = lift->world.First<RoadsideRecovery>();
    auto* vehicle = lift->object.Get<Vehicles::CityVehicle>();
    if (help && help->TryRecoverFlightLaunch(*vehicle)) return;
    Tell("No clear takeoff nearby. Try roadside recovery.");
}

void BodyworkControls::Tell(const std::string& text) const
{
    if (auto* phone = hint->world.First<PhoneNotices>()) phone->Notify(text);
}

}
