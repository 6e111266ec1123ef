#pragma once

#include "engine/ui/pointers.h"

namespace Engine::Ui {
class Box;
}

namespace KelboGame {

/// A button of a panel that popped up gives way under the finger, and may breathe to be noticed.
class PopupButtonFeedback final : public Engine::Component,
                                  public Engine::Ui::PressHandler,
                                  public Engine::Ui::HoverHandler {
public:
    bool pulse = false;    // breathes while nobody touches it

    PopupButtonFeedback();

    void Pressed(const Engine::Ui::Pointer&) override;
    void Released(const Engine::Ui::Pointer&) override { Release(); }
    void Cancelled(const Engine::Ui::Pointer&) override { Release(); }
    void Left(const Engine::Ui::Pointer&) override;
    void Frame() override;
    void Disabled() override;

private:
    void Release();
    void Animate(float scale);
    void SetScale(float scale);

    Engine::Ui::Box& box;
    const Engine::Vec2 rest;    // the scale that it was built with
    bool pressed = false;
    float phase = 0;    // of a breath, 0 to 1

    struct Motion {
        float from = 1, to = 1, seconds = 0;
    };
    std::optional<Motion> motion;
    float scale = 1;
};

}
