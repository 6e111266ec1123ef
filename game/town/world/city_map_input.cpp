#include "game/town/world/city_map_input.h"

#include "engine/ui/canvas.h"
#include "game/town/world/city_map_view.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr float TapMoves = 8;          // canvas units at most
constexpr double AfterPinch = 0.25;    // seconds
constexpr float WheelNotch = 1.16f;

}

void CityMapInput::MayDrag(Ui::Pointer& pointer)
{
    dragged = false;
    if (pointer.id > 0) fingers.push_back({pointer.id, pointer.at});
}

/// Two fingers move it by half their way each, or it would run ahead of them.
void CityMapInput::Dragged(const Ui::Pointer& pointer)
{
    view->Pan(pointer.moved / float(std::max<std::size_t>(fingers.size(), 1)));
}

void CityMapInput::Clicked(const Ui::Pointer& pointer)
{
    const float moved = Length(pointer.at - pointer.pressedAt) / object.Get<Ui::Box>()->OnCanvas()->Scale();
    if (pointer.Primary() && !dragged && moved < TapMoves && TakesTaps()) view->PlaceWaypoint(pointer.at);
}

bool CityMapInput::TakesTaps() const { return Clock().Unscaled() >= tapsFrom; }

void CityMapInput::Wheeled(const Ui::Pointer& pointer) { view->Zoom(std::pow(WheelNotch, pointer.wheel), pointer.at); }

void CityMapInput::Frame()
{
    for (const PointerStep& step : world.Use<Input>().Steps()) {
        const bool moved = step.kind == PointerStep::Kind::Moved, lost = step.kind == PointerStep::Kind::Lost;
        for (Finger& finger : fingers)
            if (moved && finger.id == step.id) finger.at = step.at;
        if (lost || step.kind == PointerStep::Kind::Lifted)
            std::erase_if(fingers, [&](const Finger& finger) { return lost || finger.id == step.id; });
    }
    Pinch();
}

void CityMapInput::Pinch()
{
    const float before = std::exchange(spread, 0.f);
    if (fingers.size() < 2) return;
    tapsFrom = Clock().Unscaled() + AfterPinch;
    const Vec2 a = fingers[0].at, b = fingers[1].at;
    spread = Length(a - b);
    if (before > 1) view->Zoom(spread / before, (a + b) * 0.5f);
}

}
