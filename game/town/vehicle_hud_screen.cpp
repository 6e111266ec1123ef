#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_control.h"
#include "game/character/touch_disc.h"
#include "game/town/dashboard_parts.h"
#include "game/town/phone_in_car.h"
#include "game/town/vehicle_hold_control.h"
#include "game/town/vehicle_hud.h"
#include "game/ui/device_ui.h"
#include "game/ui/layers.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Unseen{0, 0, 0, 0}, White{1, 1, 1, 1};
constexpr Colour Warm{0.14f, 0.12f, 0.11f, 0.76f}, Glowing{0.39f, 0.16f, 0.11f, 0.94f}, Lit{0.42f, 1, 0.69f, 1};
constexpr float PressedScale = 0.92f, PressedShift = 4;    // of a pedal's picture; units, of the arrows
constexpr Vec2 Left{0, 0}, Right{1, 0};                    // lower corners

/// Where their middle is above the lower edge, and how large they are: on a small screen as large as there is room.
constexpr struct {
    float height, scale;
} Instruments[2][2] = {{{103, 0.76f}, {232, 0.58f}}, {{62, 1}, {232, 0.76f}}};    // on a phone; with his own open

constexpr Vec2 OverThumb[] = {{162, 262}, {236, 228}}, InCorner{162, 103};    // for who sits in the car; on a phone

struct Look {    // of a pedal, and while it is held
    Colour back, backHeld, ink, inkHeld;
};
constexpr Look Arrow{Unseen, Unseen, White, Lit}, Stops{Warm, Glowing, White, Lit};
constexpr Look Holds{Warm, Glowing, White, {1, 0.35f, 0.24f, 1}};
constexpr Look Goes{
    {0.06f, 0.2f, 0.16f, 0.78f}, {0.06f, 0.46f, 0.16f, 0.94f}, {0.7f, 1, 0.86f, 1}, {0.24f, 1, 0.58f, 1}};

/// Where the thumbs are at home. With the phone beside the wheel, the right one's pedals stand in one column.
struct Place {
    const char *name, *icon;
    Vec2 corner, at, besidePhone, size, picture;
    Look look;
};
constexpr Place Places[VehicleHud::Controls] = {
    {"Steer left", "steer-left", Left, {88, 96}, {88, 96}, {132, 132}, {120, 120}, Arrow},
    {"Steer right", "steer-right", Left, {236, 96}, {236, 96}, {132, 132}, {120, 120}, Arrow},
    {"Brake / reverse", "brake", Right, {-234, 96}, {-82, 276}, {138, 124}, {84, 58}, Stops},
    {"Accelerate", "accelerator", Right, {-82, 120}, {-82, 120}, {132, 176}, {76, 106}, Goes},
    {"Handbrake", "car-brake-parking", Right, {-82, 270}, {-82, 396}, {100, 100}, {64, 64}, Holds}};

constexpr float Thumbs = 303;    // units that the controls below them take on either side

/// In rows of three from the upper right corner: the fourth place belongs to the settings.
constexpr float Row = 68, RowWidth = 208;
Vec2 ButtonAt(std::size_t place) { return {-44 - Row * float(place % 3), -46 - Row * float(place / 3)}; }
constexpr float LeftButtons = 540;    // units, as far as lamps and bodywork reach in

}

void VehicleHud::Build()
{
    auto& canvas = world.Create("Vehicle controls", &object).Add<Ui::Canvas>();
    canvas.order = Layer::Driving;
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    hint = Words(*safe, "Control hint", {}, {280, 30}, 16);
    hint->box.anchorLow = hint->box.anchorHigh = Vec2{0.5f, 1};
    hint->box.position = Vec2{0, -38};
    BuildPedals();
    instruments.Build(*safe, Platform::Device::Of(world).phone);
    lamps.Build(*safe, *hint);
    bodywork.Build(*safe, *hint, *this);
    resting.push_back(AddButton("Exit vehicle", "car-door", &VehicleHud::Exit));
    AddButton("Camera", "switch-camera", &VehicleHud::CycleView);
    if (phone) resting.push_back(AddButton("Phone", "smartphone", &VehicleHud::TogglePhone));
    riding.Build(*safe, *hint, *this);
    resting.push_back(AddButton("Fuel station", "fuel", &VehicleHud::FindFuel));
    fuel = buttons.back();
    AddButton("Audio credits", "info", &VehicleHud::ToggleCredits);
    crane.Build(*safe, *hint, [this] { CallCrane(); });
    credits.Build(*safe);
    safe->object.SetActive(false);
}

void VehicleHud::BuildPedals()
{
    touch = safe->New("Pedals").Fill();
    Ui::Box& view = touch->New("Touch camera").Fill();    // the pedals lie over it
    view.anchorLow = Vec2{0.45f, 0};
    view.Add<Ui::Picture>().colour = Unseen;
    look = view.Add<Character::TouchControl>();
    look->kind = Character::TouchControl::Kind::Look;
    for (int i = 0; i < Controls; i++) {
        const Place& place = Places[i];
        Ui::Box& box = Centred(*touch, place.name, place.corner, place.at, place.size);
        Pedal& pedal = pedals[std::size_t(i)];
        pedal.back = box.Add<Ui::Picture>();
        pedal.back->radius = 24;
        pedal.icon = Sign(box, place.icon, {}, place.picture);
        auto& hold = box.Add<VehicleHoldControl>();
        hold.hud = *this;
        hold.control = i;
        Explain(box, place.name, *hint);
        if (place.look.back.a <= 0) {
            auto& shadow = pedal.icon->box.Add<Ui::DropShadow>();
            shadow.colour = Colour{0, 0, 0, 0.65f};
            shadow.offset = Vec2{2, -3};
        }
        Tint(i);
    }
    for (std::size_t i = SteerLeft; i < Handbrake; i++)    // each two belong together
        pedals[i].back->object.Get<VehicleHoldControl>()->opposite = pedals[i ^ 1].back->object;
}

Ui::Button& VehicleHud::AddButton(const char* name, const char* icon, Action press)
{
    Ui::Picture& back = Plate(*safe, name, {1, 1}, ButtonAt(buttons.size()));
    Sign(back.box, icon, {}, {32, 32});
    auto& button = back.box.Add<Ui::Button>();
    button.target = back;
    button.clicked = [this, press] { (this->*press)(); };
    Explain(back.box, name, *hint);
    buttons.push_back(back.box);
    return button;
}

Colour VehicleHud::PedalColor(int control, bool pressed)
{
    const Look& look = Places[control].look;
    return pressed ? look.backHeld : look.back;
}

void VehicleHud::Tint(int control)
{
    const Look& look = Places[control].look;
    const Pedal& pedal = pedals[std::size_t(control)];
    pedal.back->colour = PedalColor(control, pedal.held);
    pedal.icon->colour = pedal.held ? look.inkHeld : look.ink;
    const float scale = pedal.held ? PressedScale : 1;
    pedal.icon->box.scale = Vec2{scale, scale};
    const float aside = control == SteerLeft ? -PressedShift : control == SteerRight ? PressedShift : 0;
    pedal.icon->box.position = Vec2{pedal.held ? aside : 0, 0};
}

/// An empty car is towed to the station.
void VehicleHud::ShowFuel()
{
    constexpr float Low = 0.15f;    // share of the tank
    constexpr Colour Warns{1, 0.55f, 0.2f, 1};
    fuel->object.SetActive(!active->TwoWheeled());
    Ui::Picture& icon = *fuel->object.Child("Icon")->Get<Ui::Picture>();
    icon.colour = active->fuelLevel <= Low ? Warns : White;
    icon.sprite = DeviceArt::Packaged(active->FuelEmpty() ? "tow-truck" : "fuel");
    fuel->Get<DeviceHint>()->text = active->FuelEmpty() ? "Tow to fuel station" : "Fuel station";
}

/// Everything makes room for the phone.
void VehicleHud::Arrange()
{
    const float width = safe->Size().x;
    const std::optional<float> edge = phone ? phone->PhoneLeftEdge() : std::nullopt;
    float room = width;
    if (Vec2 at; edge && safe->ToLocal({*edge, 0}, at)) room = Hold(at.x - safe->Local().low.x - 16, 0, width);
    const Vec2 shift{room - width, 0}, below{0, room < LeftButtons + RowWidth ? -Row : 0};
    for (std::size_t i = 0; i < buttons.size(); i++) buttons[i]->position = ButtonAt(i) + shift + below;
    for (int i = 0; i < Controls; i++) {
        const Place& place = Places[i];
        pedals[std::size_t(i)].back->box.position =
            !edge ? place.at : place.besidePhone + (place.corner == Right ? shift : Vec2{});
    }
    const bool small = Platform::Device::Of(world).phone, beside = edge && touch->object.IsActive();
    const auto& [height, scale] = Instruments[small][beside];
    const auto* motor = input->object.Get<Character::ThirdPersonMotor>();
    if (motor && motor->orbit && motor->orbit->InCabin())    // the car has its own, behind the wheel
        instruments.Stand(touch->object.IsActive() ? OverThumb[small] : InCorner, scale);
    else if (beside) instruments.Stand({std::max(160.f, std::min(0.46f * room, room - 180)), height}, scale);
    else {    // between the thumbs
        const float wide = std::min(scale * VehicleInstruments::Size.x, width - 2 * Thumbs), least = Thumbs + wide / 2;
        instruments.Stand({Hold(0.52f * width, least, width - least), height}, wide / VehicleInstruments::Size.x);
    }
}

}
