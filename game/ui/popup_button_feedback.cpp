#include "game/ui/popup_button_feedback.h"

#include "engine/ui/box.h"

#include <numbers>

namespace KelboGame {

namespace {

constexpr float PressedScale = 0.95f, PressSeconds = 0.11f;
constexpr float BreathDepth = 0.035f, BreathSeconds = 0.65f;

}

PopupButtonFeedback::PopupButtonFeedback() : box(*object.Get<Engine::Ui::Box>()), rest(box.scale)
{
    box.MovePivot({0.5f, 0.5f});    // so that it shrinks towards its middle
}

void PopupButtonFeedback::Pressed(const Engine::Ui::Pointer&)
{
    pressed = true;
    Animate(PressedScale);
}

void PopupButtonFeedback::Left(const Engine::Ui::Pointer&)
{
    if (pressed) Release();
}

void PopupButtonFeedback::Release()
{
    pressed = false;
    phase = 0;
    Animate(1);
}

void PopupButtonFeedback::Animate(float to) { motion = Motion{scale, to}; }

void PopupButtonFeedback::SetScale(float to)
{
    scale = to;
    box.scale = rest * to;
}

void PopupButtonFeedback::Frame()
{
    const float delta = Clock().UnscaledDelta();
    if (motion) {
        motion->seconds += delta;
        SetScale(Engine::Lerp(motion->from, motion->to, Engine::Smooth(motion->seconds / PressSeconds)));
        if (motion->seconds >= PressSeconds) motion.reset();
    } else if (pulse && !pressed) {
        phase = std::fmod(phase + delta / BreathSeconds, 1.f);
        SetScale(1 + BreathDepth * (1 - std::cos(2 * std::numbers::pi_v<float> * phase)) / 2);
    }
}

void PopupButtonFeedback::Disabled()
{
    motion.reset();
    pressed = false;
    phase = 0;
    SetScale(1);
}

}
