#pragma once

#include "engine/ui/box.h"
#include "engine/ui/pointers.h"

namespace KelboGame::Devices {

/// Swipes over a part of the phone. They are measured in its own units, so they feel the same at every size.
class DeviceSystemGesture final : public Engine::Component,
                                  public Engine::Ui::ClickHandler,
                                  public Engine::Ui::DragHandler {
public:
    using Call = std::function<void()>;
    using Follow = std::function<void(Engine::Vec2 way)>;    // since the press; y up
    Call up, sideways, tap;
    Follow dragged, ended;

    void Clicked(const Engine::Ui::Pointer& pointer) override;
    void Dragged(const Engine::Ui::Pointer& pointer) override;
    void DragEnded(const Engine::Ui::Pointer& pointer) override;

private:
    static constexpr float Rests = 12, SwipeUp = 32, SwipeAside = 48;    // units

    Engine::Vec2 Way(const Engine::Ui::Pointer& pointer) const;
};

}
