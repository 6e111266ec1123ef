#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "game/character/touch_control.h"
#include "game/character/touch_disc.h"
#include "game/town/dashboard_parts.h"
#include "game/town/phone_in_car.h"
#include "game/town/vehicle_hold_control.h"
#include "game/town/vehicle_hud.h"
#include "game/ui/device_ui.h"
#include "game/ui/layers.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Unseen{0, 0, 0, 0}, White{1, 1, 1, 1}, Dark{0.025f, 0.028f, 0.033f, 0.78f};
constexpr Colour Warm{0.14f, 0.12f, 0.11f, 0.76f}, WarmPressed{0.39f, 0.16f, 0.11f, 0.94f};
constexpr Colour Go{0.06f, 0.2f, 0.16f, 0.78f}, GoPressed{0.06f, 0.46f, 0.16f, 0.94f};
constexpr float PressedScale = 0.92f, PressedShift = 4;    // of a pedal's picture; units, of the arrows
constexpr Vec2 Left{0, 0}, Right{1, 0};                    // lower corners

/// Where the thumbs are at home. With the phone beside the wheel, the right one's pedals stand in one column.
struct Place {
    const char *name, *icon;
    Vec2 corner, at, besidePhone, size, picture;
    Colour back, backPressed, ink, inkPressed;
};
constexpr Place Places[VehicleHud::Controls] = {{"Steer left",
                                                 "steer-left",
                                                 Left,
                                                 {88, 96},
                                                 {88, 96},
                                                 {132, 132},
                                                 {120, 120},
                                                 Unseen,
                                                 Unseen,
                                                 White,
                                                 {0.42f, 1, 0.69f, 1}},
                                                {"Steer right",
                                                 "steer-right",
                                                 Left,
                                                 {236, 96},
                                                 {236, 96},
                                                 {132, 132},
                                                 {120, 120},
                                                 Unseen,
                                                 Unseen,
                                                 White,
                                                 {0.42f, 1, 0.69f, 1}},
                                                {"Brake / reverse",
                                                 "brake",
                                                 Right,
                                                 {-234, 96},
                                                 {-82, 276},
                                                 {138, 124},
                                                 {84, 58},
                                                 Warm,
                                                 WarmPressed,
                                                 White,
                                                 {0.42f, 1, 0.69f, 1}},
                                                {"Accelerate",
                                                 "accelerator",
                                                 Right,
                                                 {-82, 120},
                                                 {-82, 120},
                                                 {132, 176},
                                                 {76, 106},
                                                 Go,
                                                 GoPressed,
                                                 {0.7f, 1, 0.86f, 1},
                                                 {0.24f, 1, 0.58f, 1}},
                                                {"Handbrake",
                                                 "car-brake-parking",
                                                 Right,
                                                 {-82, 270},
                                                 {-82, 396},
                                                 {100, 100},
                                                 {64, 64},
                                                 Warm,
                                                 WarmPressed,
                                                 White,
                                                 {1, 0.35f, 0.24f, 1}}};

}

void VehicleHud::Build()
{
    auto& canvas = world.Create("Vehicle controls", &object).Add<Ui::Canvas>();
    canvas.order = Layer::Driving;
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    BuildPedals();
    instruments.Build(*safe);
    hint = Words(*safe, "Control hint", {}, {280, 30}, 16);
    hint->box.anchorLow = hint->box.anchorHigh = Vec2{0.5f, 1};
    hint->box.position = Vec2{0, -38};
    AddButton("Exit vehicle", "car-door", 44, &VehicleHud::Exit);
    AddButton("Camera", "switch-camera", 112, &VehicleHud::CycleView);
    if (phone) AddButton("Phone", "smartphone", 180, &VehicleHud::TogglePhone);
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
        if (place.back.a <= 0) {
            auto& shadow = pedal.icon->box.Add<Ui::DropShadow>();
            shadow.colour = Colour{0, 0, 0, 0.65f};
            shadow.offset = Vec2{2, -3};
        }
        Tint(i);
    }
}

Ui::Box& VehicleHud::AddButton(const char* name, const char* icon, float fromRight, Action press)
{
    auto& back = Centred(*safe, name, {1, 1}, {-fromRight, -46}, {56, 56}).Add<Ui::Picture>();
    back.colour = Dark;
    back.radius = 16;
    Sign(back.box, icon, {}, {32, 32});
    auto& button = back.box.Add<Ui::Button>();
    button.target = back;
    button.clicked = [this, press] { (this->*press)(); };
    auto& tells = back.box.Add<Devices::DeviceHint>();
    tells.text = name;
    tells.show = [this](std::string_view text) { hint->text = std::string(text); };
    return back.box;
}

void VehicleHud::Tint(int control)
{
    const Place& place = Places[control];
    const Pedal& pedal = pedals[std::size_t(control)];
    pedal.back->colour = pedal.held ? place.backPressed : place.back;
    pedal.icon->colour = pedal.held ? place.inkPressed : place.ink;
    const float scale = pedal.held ? PressedScale : 1;
    pedal.icon->box.scale = Vec2{scale, scale};
    const float aside = control == SteerLeft ? -PressedShift : control == SteerRight ? PressedShift : 0;
    pedal.icon->box.position = Vec2{pedal.held ? aside : 0, 0};
}

/// Everything makes room for the phone.
void VehicleHud::Arrange()
{
    const float width = safe->Size().x;
    const std::optional<float> edge = phone ? phone->PhoneLeftEdge() : std::nullopt;
    float room = width;
    if (Vec2 at; edge && safe->ToLocal({*edge, 0}, at)) room = Hold(at.x - safe->Local().low.x - 16, 0, width);
    for (int i = 0; i < Controls; i++) {
        const Place& place = Places[i];
        const Vec2 shift{place.corner == Right ? room - width : 0, 0};
        pedals[std::size_t(i)].back->box.position = edge ? place.besidePhone + shift : place.at;
    }
    if (edge) instruments.Stand({std::max(160.f, std::min(0.46f * room, room - 180)), 232}, 0.58f);
    else instruments.Stand({0.52f * width, 103}, 0.76f);
}

}
