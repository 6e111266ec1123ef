#pragma once

#include "engine/ui/screens.h"

namespace KelboGame::Town {

/// Turns what one looks at by as much as the finger is drawn to the side.
class ShopPreviewDrag final : public Engine::Component, public Engine::Ui::DragHandler {
public:
    std::function<void(float degrees)> rotate;

    void DragBegan(const Engine::Ui::Pointer& pointer) override { last = pointer.pressedAt.x; }
    void Dragged(const Engine::Ui::Pointer& pointer) override
    {
        constexpr float WholeWidth = -90;    // degrees
        const float way = pointer.at.x - std::exchange(last, pointer.at.x);
        if (pointer.Primary()) rotate(way * WholeWidth / std::max(Engine::Ui::Screens::Of(world).Size().x, 1.f));
    }

private:
    float last = 0;    // pixels
};

}
