#include "game/character/touch_control.h"

#include "engine/data/scene_file.h"
#include "engine/ui/screens.h"
#include "game/base/loading.h"

namespace KelboGame::Character {

using Engine::Vec2;
using Engine::Ui::Box;
using Engine::Ui::Pointer;

COMPONENT(TouchControl)

namespace {

constexpr float ScreenTurns = 200;     // degrees for a drag over the whole height of the screen
constexpr float Reach = 0.4f;          // of the stick, as a share of its base's width
constexpr float DeadZone = 0.14f;      // of the reach
constexpr float KnobTravels = 0.8f;    // of the reach

/// Puts the middle of a box at a point of its parent, given in the parent's own units.
void PutAt(Box& box, Box& parent, Vec2 point)
{
    box.position = point - box.Local().Centre() - parent.Local().At(box.anchorLow());
}

}

bool TouchControl::CanUse() const
{
    return input && (kind == Kind::Look ? input->CanLook() : input->readDevices && !Loading);
}

bool TouchControl::Floating() const { return kind == Kind::Move && joystick && joystick.Get() != object.Get<Box>(); }

void TouchControl::Enabled()
{
    if (!Floating()) return;
    home = joystick->position;
    homeReady = true;
}

void TouchControl::Focused(bool on)
{
    if (!on) Release();
}

void TouchControl::Paused(bool on)
{
    if (on) Release();
}

void TouchControl::Pressed(const Pointer&)
{
    if (kind != Kind::Jump || !CanUse()) return;
    Light(true);
    input->Jump();
}

/// Whoever reset the input lifted no thumb.
void TouchControl::Holds(const Pointer& pointer)
{
    if (finger == None && kind != Kind::Jump && CanUse()) Grasp(pointer);
    if (pointer.id != finger) return;
    if (!CanUse()) Release();
    else if (kind == Kind::Move) Steer(pointer);
    else if (kind == Kind::Run) input->TouchRun = true;
}

void TouchControl::Grasp(const Pointer& pointer)
{
    if (kind == Kind::Look && !input->BeginTouchLook(*this)) return;
    Light(true);
    finger = pointer.id;
    if (Floating()) Float(pointer);
}

void TouchControl::Released(const Pointer& pointer)
{
    if (pointer.id == finger) Release();
    else if (kind == Kind::Jump) Light(false);
}

void TouchControl::Dragged(const Pointer& pointer)
{
    Holds(pointer);
    if (pointer.id == finger && kind == Kind::Look)
        input->AddLook(pointer.moved * (ScreenTurns / std::max(Engine::Ui::Screens::Of(world).Size().y, 1.f)));
}

/// The base jumps under the finger, yet stays whole inside the control; directions count from the finger all the same.
void TouchControl::Float(const Pointer& pointer)
{
    Box& box = *object.Get<Box>();
    if (!box.ToLocal(pointer.pressedAt, origin)) return;
    const Engine::Area room = box.Local();
    const Vec2 half = joystick->Size() * 0.5f;
    PutAt(*joystick, box, Engine::Most(room.low + half, Engine::Least(room.high - half, origin)));
}

void TouchControl::Steer(const Pointer& pointer)
{
    Box& box = *object.Get<Box>();
    Vec2 at;
    if (!box.ToLocal(pointer.at, at)) return;
    const float reach = Reach * (Floating() ? *joystick : box).Size().x;
    const Vec2 thrown = Engine::Shorten((at - (Floating() ? origin : Vec2{})) / std::max(reach, 1.f), 1);
    input->TouchMove = Engine::Normal(thrown) * Engine::Hold01((Engine::Length(thrown) - DeadZone) / (1 - DeadZone));
    if (knob) knob->position = thrown * (reach * KnobTravels);
}

void TouchControl::Light(bool on)
{
    if (face) face->colour = on ? Held : Resting;
}

void TouchControl::Release()
{
    Light(false);
    finger = None;
    if (input && kind == Kind::Move) input->TouchMove = {};
    if (input && kind == Kind::Look) input->EndTouchLook(*this);
    if (input && kind == Kind::Run) input->TouchRun = false;
    if (knob) knob->position = Vec2{};
    if (Floating() && homeReady) joystick->position = home;
}

}
