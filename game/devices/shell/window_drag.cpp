#include "game/devices/shell/window_drag.h"

namespace KelboGame::Devices {

void DeviceWindowDrag::DragBegan(const Ui::Pointer& pointer)
{
    if (Vec2 at; window->Outer()->ToLocal(pointer.pressedAt, at)) offset = at - window->position();
}

void DeviceWindowDrag::Dragged(const Ui::Pointer& pointer)
{
    Vec2 at;
    if (!window->Outer()->ToLocal(pointer.at, at)) return;
    const Vec2 free = window->Outer()->Size() - window->Size();    // it hangs from the upper left corner
    window->position = Vec2{Engine::Hold(at.x - offset.x, 0, free.x), Engine::Hold(at.y - offset.y, -free.y, 0)};
    if (moved) moved(window->position());
}

}
