#include "game/devices/shell/device_gesture.h"

namespace KelboGame::Devices {

using Engine::Vec2;
using Engine::Ui::Pointer;

/// The part itself may move with the finger, so only the size of its units counts.
Vec2 DeviceSystemGesture::Way(const Pointer& pointer) const
{
    const auto corners = object.Get<Engine::Ui::Box>()->Corners();
    const float unit = Length(corners[1] - corners[0]) / object.Get<Engine::Ui::Box>()->Size().y;    // pixels
    return (pointer.at - pointer.pressedAt) / unit;
}

void DeviceSystemGesture::Clicked(const Pointer& pointer)
{
    if (tap && Length(Way(pointer)) <= Rests) tap();
}

void DeviceSystemGesture::Dragged(const Pointer& pointer)
{
    if (dragged) dragged(Way(pointer));
}

void DeviceSystemGesture::DragEnded(const Pointer& pointer)
{
    const Vec2 way = Way(pointer);
    if (ended) ended(way);
    const bool upright = std::abs(way.y) > std::abs(way.x);
    if (upright && way.y > SwipeUp && up) up();
    if (!upright && std::abs(way.x) > SwipeAside && sideways) sideways();
}

}
