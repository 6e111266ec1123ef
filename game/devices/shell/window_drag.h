#pragma once

#include "game/ui/device_ui.h"

namespace KelboGame::Devices {

/// On a window's title bar: the window goes with the finger, inside what it lies on.
class DeviceWindowDrag final : public Engine::Component, public Ui::DragHandler, public Ui::ClickHandler {
public:
    Ref<Ui::Box> window;
    std::function<void(Vec2 position)> moved;

    void MayDrag(Ui::Pointer& pointer) override { pointer.threshold = false; }
    void Clicked(const Ui::Pointer&) override {}    // nor does a finger there mean a button near it
    void DragBegan(const Ui::Pointer& pointer) override;
    void Dragged(const Ui::Pointer& pointer) override;

private:
    Vec2 offset;    // from the window's place to the finger
};

}
