#include "game/character/player_controls.h"

#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/base/loading.h"
#include "game/character/touch_control.h"
#include "game/character/turn_key.h"

#include <utility>

namespace KelboGame::Character {

using Engine::Input;
using Engine::Key;
using Engine::PointerStep;
using Engine::Vec2;

COMPONENT(PlayerControls)

namespace {

constexpr float StickRuns = 0.9f;      // a touch stick pushed further than this asks to run
constexpr float MouseTurns = 0.18f;    // degrees a pixel
constexpr float PadTurns = 120;        // degrees a second at full deflection

/// Since its button went down: pens and remote screens press wherever they like, far from where they were.
Vec2 Dragged(const Input& input)
{
    Vec2 from = input.Mouse() - input.MouseMoved();
    for (const PointerStep& step : input.Steps())
        if (step.kind == PointerStep::Kind::Pressed && step.id < 0) from = step.at;
    return input.Mouse() - from;
}

}

void PlayerControls::Started()
{
    if (touchRoot) touchRoot->SetActive(showTouchInEditor || Engine::Platform::Device::Of(world).phone);
}

void PlayerControls::Focused(bool on)
{
    if (!on) ResetInput();
}

void PlayerControls::Paused(bool on)
{
    if (on) ResetInput();
}

const Input& PlayerControls::Devices() const { return world.Use<Input>(); }

Vec2 PlayerControls::Keys() const
{
    const auto axis = [&input = Devices()](Key more, Key alsoMore, Key less, Key alsoLess) {
        return float(input.Held(more) || input.Held(alsoMore)) - float(input.Held(less) || input.Held(alsoLess));
    };
    return {axis(Key::D, Key::Right, Key::A, Key::Left), axis(Key::W, Key::Up, Key::S, Key::Down)};
}

Vec2 PlayerControls::ReadMove(bool vehicle) const
{
    if (!readDevices || Loading) return {};
    Vec2 move = TouchMove + Keys() + Devices().Stick();
    if (vehicle) move.y += Devices().Triggers().y - Devices().Triggers().x;
    return {Engine::Hold(move.x, -1, 1), Engine::Hold(move.y, -1, 1)};
}

Vec2 PlayerControls::Move() const { return Engine::Shorten(ReadMove(false), 1); }

Vec2 PlayerControls::VehicleMove() const { return ReadMove(true); }

bool PlayerControls::Held(bool touched, Key key, Key pad) const
{
    return readDevices && (touched || Devices().Held(key) || Devices().Held(pad));
}

bool PlayerControls::Running() const
{
    return Held(TouchRun || Engine::Length(TouchMove) > StickRuns, Key::Shift, Key::PadStick);
}

bool PlayerControls::VehicleHandbrake() const { return Held(TouchVehicleHandbrake, Key::Space, Key::PadSouth); }

bool PlayerControls::VehicleWheelie() const { return Held(TouchVehicleWheelie, Key::Shift, Key::PadNorth); }

bool PlayerControls::VehicleBurnout() const { return Held(TouchVehicleBurnout, Key::B, Key::PadWest); }

bool PlayerControls::VehicleSpotTurn() const
{
    const auto* other = world.First<TurnKeyOwner>();
    const bool key = Devices().Held(Key::G) && !(other && other->OwnsTurnKey());
    return readDevices && !Loading && (TouchVehicleSpotTurn || key);
}

bool PlayerControls::ConsumeJump()
{
    const bool touched = std::exchange(touchJump, false);
    return readDevices && !Loading && (touched || Devices().Pressed(Key::Space) || Devices().Pressed(Key::PadSouth));
}

bool PlayerControls::CanLook() const { return (readDevices || AllowLockedCameraLook) && !Loading; }

bool PlayerControls::TouchLookHeld() const { return CanLook() && lookOwner && lookOwner->Live(); }

bool PlayerControls::BeginTouchLook(TouchControl& owner)
{
    if (!CanLook() || (lookOwner && lookOwner->Live() && lookOwner.Get() != &owner)) return false;
    lookOwner = owner;
    return true;
}

void PlayerControls::EndTouchLook(TouchControl& owner)
{
    if (lookOwner == Engine::Ref(owner)) lookOwner = {};
}

Vec2 PlayerControls::ConsumeLook()
{
    const Vec2 touched = std::exchange(touchLook, {});
    if (!CanLook()) return {};
    const Input& input = Devices();
    const bool mouse = input.MouseHeld() && !input.Held(Key::Escape) &&
                       !Engine::Ui::Screens::Of(world).pointers.Over(PointerStep::MouseLeft);
    return touched + Dragged(input) * (mouse ? MouseTurns : 0) + input.LookStick() * (PadTurns * Clock().Delta());
}

void PlayerControls::ResetInput(bool keepCameraGesture)
{
    if (!keepCameraGesture) {
        if (lookOwner) lookOwner->CancelPointer();
        lookOwner = {};
        touchLook = {};
    }
    TouchMove = {};
    touchJump = TouchRun = AllowLockedCameraLook = false;
    TouchVehicleHandbrake = TouchVehicleSpotTurn = TouchVehicleWheelie = TouchVehicleBurnout = false;
}

}
