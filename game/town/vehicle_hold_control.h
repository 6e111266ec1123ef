#pragma once

#include "engine/ui/pointers.h"

#include <climits>

namespace KelboGame::Town {

class VehicleHud;

/// A pedal under a finger. It stays down until that very finger lifts or slides onto the opposite one, wherever else it
/// has slid by then.
class VehicleHoldControl final : public Engine::Component,
                                 public Engine::Ui::PressHandler,
                                 public Engine::Ui::HoldHandler,
                                 public Engine::Ui::SlideHandler {
public:
    Engine::Ref<VehicleHud> hud;
    int control = 0;
    Engine::Ref<Engine::Object> opposite;

    void Holds(const Engine::Ui::Pointer& pointer) override;
    bool Inherits() const override { return false; }    // who ran to the car doesn't mean its brake
    void Released(const Engine::Ui::Pointer& pointer) override;
    void Cancelled(const Engine::Ui::Pointer& pointer) override { Released(pointer); }
    bool SlidesTo(const Engine::Object& neighbour) const override { return opposite.Get() == &neighbour; }
    void Disabled() override { Release(); }
    void Focused(bool on) override;
    void Paused(bool on) override;

private:
    static constexpr int None = INT_MIN;
    void Release();

    int finger = None;
};

}
