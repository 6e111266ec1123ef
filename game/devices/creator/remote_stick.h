#pragma once

#include "engine/ui/box.h"
#include "engine/ui/pointers.h"

#include <functional>

namespace KelboGame::Devices {

/// A stick of the drone's remote control: it follows the thumb from where that comes down.
class RemoteStick final : public Engine::Component,
                          public Engine::Ui::PressHandler,
                          public Engine::Ui::HoldHandler,
                          public Engine::Ui::DragHandler {
public:
    std::function<void(Engine::Vec2)> steer;    // up to length 1
    Engine::Ref<Engine::Ui::Box> knob;

    using Needs = Engine::Types<Engine::Ui::Box>;
    void MayDrag(Engine::Ui::Pointer& pointer) override { pointer.threshold = false; }
    void Holds(const Engine::Ui::Pointer& pointer) override { Follow(pointer.at); }
    void Released(const Engine::Ui::Pointer&) override { Push({}, 1); }
    void Cancelled(const Engine::Ui::Pointer&) override { Push({}, 1); }

private:
    void Follow(Engine::Vec2 pixels);
    void Push(Engine::Vec2 way, float radius);
};

/// Beside a button: 1 while it is held down, 0 once the finger lifts or slips off.
class HeldDown final : public Engine::Component, public Engine::Ui::PressHandler, public Engine::Ui::HoverHandler {
public:
    std::function<void(float)> held;

    void Pressed(const Engine::Ui::Pointer&) override { held(1); }
    void Released(const Engine::Ui::Pointer&) override { held(0); }
    void Cancelled(const Engine::Ui::Pointer&) override { held(0); }
    void Left(const Engine::Ui::Pointer&) override { held(0); }
};

}
