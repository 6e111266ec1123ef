#include "game/devices/creator/remote_stick.h"

namespace KelboGame::Devices {

using Engine::Vec2;

namespace {

// shares of its radius
constexpr float FullAt = 0.72f, KnobTravels = 0.6f;
constexpr float DeadZone = 0.12f;    // of the full push

}

void RemoteStick::Follow(Vec2 pixels)
{
    auto& box = *object.Get<Engine::Ui::Box>();
    Vec2 at;
    if (!box.ToLocal(pixels, at)) return;
    const float radius = box.Size().x / 2;
    Push(Engine::Shorten((at - box.Local().Centre()) / (FullAt * radius), 1), radius);
}

void RemoteStick::Push(Vec2 way, float radius)
{
    if (knob) knob->position = way * (KnobTravels * radius);
    steer(Length(way) < DeadZone ? Vec2{} : way);
}

}
