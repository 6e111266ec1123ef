#include "game/town/vehicle_hud.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_control.h"
#include "game/town/city_commerce.h"
#include "game/town/phone_in_car.h"
#include "game/town/services/fuel_service.h"
#include "game/town/services/roadside_recovery.h"
#include "game/town/vehicle_hold_control.h"
#include "game/vehicles/lights/vehicle_lights.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Vehicles::CityVehicle;

COMPONENT(VehicleHud)
COMPONENT(VehicleHoldControl)

namespace {

constexpr Busy InFront = Busy::Shop | Busy::Recovery | Busy::Map | Busy::Settings;    // of the whole screen

}

void VehicleHud::Started()
{
    commerce = object.Get<CityCommerce>();
    if (!commerce) return SetEnabled(false);
    phone = world.First<PhoneInCar>();
    Build();
}

bool VehicleHud::Shows() const { return safe && safe->object.InPlay(); }

void VehicleHud::LateFrame()
{
    CityVehicle* vehicle = commerce ? commerce->DrivingVehicle() : nullptr;
    if (vehicle && (!vehicle->Live() || !vehicle->driver)) vehicle = nullptr;
    if (active.Get() != vehicle || (vehicle && vehicle->driver != input)) Bind(vehicle);
    if (active) ShakeCamera();
    const bool shows = active && !Character::Moment::Of(world).Is(InFront) && !(phone && phone->CallsForHelp());
    safe->object.SetActive(shows);    // its pedals let go by themselves
    if (!shows) return;
    Arrange();
    const auto& devices = world.Use<Input>();
    if (input->readDevices && (devices.Pressed(Key::V) || devices.Pressed(Key::PadLookStick))) CycleView();
    instruments.Show(*active, Clock().Unscaled());
    lamps.Show(*active);
    const bool elsewhere = credits.Shows() || Character::Moment::Of(world).Is(Character::AnyDevice);
    riding.Show(*active, elsewhere);
    ShowFuel();
    for (const auto& button : resting) button->SetUsable(!Character::Moment::Of(world).Is(Busy::Activity));
    crane.Show(CraneOffered());
    if (CraneOffered() && devices.Pressed(Key::Enter)) CallCrane();
    bodywork.Show(*active, elsewhere);
}

void VehicleHud::Bind(CityVehicle* vehicle)
{
    Release();
    active = vehicle;
    if (!vehicle) return;
    input = vehicle->driver;
    touchBefore = input->touchRoot && input->touchRoot->IsActive();
    if (input->touchRoot) input->touchRoot->SetActive(false);
    const bool fingers = Platform::Device::Of(world).phone || input->showTouchInEditor;
    touch->object.SetActive(fingers || showDesktopPedals);
    credits.Hide();
    look->object.SetActive(fingers);
    look->input = input;
}

/// The thumbs get back what they had on foot.
void VehicleHud::Release()
{
    if (input) {
        input->ResetInput();
        if (input->touchRoot) input->touchRoot->SetActive(touchBefore);
    }
    input = {};
    hint->text = "";
    for (Pedal& pedal : pedals) pedal.held = false;
}

void VehicleHud::Disabled()
{
    if (!safe) return;
    Release();
    active = {};
    safe->object.SetActive(false);
}

void VehicleHud::SetHeld(int control, bool down)
{
    if (control >= Controls) {
        if (!input) return;
        (control == Burnout   ? input->TouchVehicleBurnout
         : control == Wheelie ? input->TouchVehicleWheelie
                              : input->TouchVehicleSpotTurn) = down;
        return;
    }
    pedals[std::size_t(control)].held = down;
    Tint(control);
    if (!input) return;
    const auto held = [this](Control c) { return float(pedals[c].held); };
    input->TouchMove = {held(SteerRight) - held(SteerLeft), held(Accelerate) - held(Brake)};
    input->TouchVehicleHandbrake = pedals[Handbrake].held;
}

void VehicleHud::Exit() { commerce->TryExitVehicle(); }

void VehicleHud::CycleView()
{
    const auto* motor = input ? input->object.Get<Character::ThirdPersonMotor>() : nullptr;
    if (motor && motor->orbit) motor->orbit->CycleVehicleView();
}

void VehicleHud::TogglePhone()
{
    if (phone) phone->TogglePhone();
}

void VehicleHud::ShakeCamera()
{
    const auto* lights = active->object.Get<Vehicles::VehicleLights>();
    const auto* motor = input->object.Get<Character::ThirdPersonMotor>();
    if (!lights || lights->ImpactPulse <= 0 || !motor || !motor->orbit || !motor->orbit->IsEnabled()) return;
    Object& camera = motor->orbit->object;
    const double now = Clock().Now();
    const Vec3 aside{0.065f * float(std::sin(43 * now)), 0.045f * float(std::sin(57 * now)), 0};
    camera.SetPosition(camera.Position() + camera.Rotation() * aside * lights->ImpactPulse);
}

void VehicleHud::FindFuel() { object.Get<FuelService>()->FuelAction(); }

void VehicleHud::CallCrane()
{
    world.Use<Input>().LetGo();    // also when none comes
    const std::string answer = object.Get<RoadsideRecovery>()->TryRequestNearbyCrane();
    if (auto* notices = world.First<PhoneNotices>()) notices->Notify(answer);
}

bool VehicleHud::CraneOffered() const
{
    constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Advertisement | Busy::Activity | Busy::Repair;
    return commerce->RecoverySuggested() && input->readDevices && !credits.Shows() &&
           !Character::Moment::Of(world).Is(Elsewhere | Character::AnyDevice);
}

/// Told each frame, since others reset what he does, and his finger is still there.
void VehicleHoldControl::Holds(const Ui::Pointer& pointer)
{
    if (finger == None) finger = pointer.id;
    if (pointer.id == finger && hud) hud->SetHeld(control, true);
}

void VehicleHoldControl::Released(const Ui::Pointer& pointer)
{
    if (pointer.id == finger) Release();
}

void VehicleHoldControl::Release()
{
    if (std::exchange(finger, None) != None && hud) hud->SetHeld(control, false);
}

void VehicleHoldControl::Focused(bool on)
{
    if (!on) Release();
}

void VehicleHoldControl::Paused(bool on)
{
    if (on) Release();
}

}
