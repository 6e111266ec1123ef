#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/pointers.h"
#include "game/character/player_controls.h"

#include <climits>

namespace KelboGame::Character {

/// One of the controls under the player's thumbs. It holds the finger that pressed it until that one lifts.
class TouchControl final : public Engine::Component,
                           public Engine::Ui::PressHandler,
                           public Engine::Ui::HoldHandler,
                           public Engine::Ui::DragHandler {
public:
    enum class Kind { Move, Look, Run, Jump };

    // set in the scene
    Kind kind = Kind::Move;
    Engine::Ref<PlayerControls> input;
    Engine::Ref<Engine::Ui::Box> knob;        // follows the finger
    Engine::Ref<Engine::Ui::Graphic> face;    // lights up under a finger
    Engine::Ref<Engine::Ui::Box> joystick;    // the base; when it isn't this box, it jumps to where the finger lands

    static constexpr Engine::Colour Resting{0.04f, 0.06f, 0.09f, 0.28f}, Held{1, 1, 1, 0.42f};

    void CancelPointer() { Release(); }

    using Needs = Engine::Types<Engine::Ui::Box>;
    void Pressed(const Engine::Ui::Pointer& pointer) override;
    void Released(const Engine::Ui::Pointer& pointer) override;
    void Cancelled(const Engine::Ui::Pointer& pointer) override { Released(pointer); }
    void Holds(const Engine::Ui::Pointer& pointer) override;
    void MayDrag(Engine::Ui::Pointer& pointer) override { pointer.threshold = false; }
    bool Drags(const Engine::Ui::Pointer&) const override { return kind == Kind::Move || kind == Kind::Look; }
    void Dragged(const Engine::Ui::Pointer& pointer) override;
    void DragEnded(const Engine::Ui::Pointer& pointer) override { Released(pointer); }
    void Enabled() override;
    void Disabled() override { Release(); }
    void Focused(bool on) override;
    void Paused(bool on) override;

private:
    static constexpr int None = INT_MIN;

    bool CanUse() const;
    bool Floating() const;
    void Grasp(const Engine::Ui::Pointer& pointer);
    void Float(const Engine::Ui::Pointer& pointer);
    void Steer(const Engine::Ui::Pointer& pointer);
    void Light(bool on);
    void Release();

    int finger = None;    // that holds it
    Engine::Vec2 origin, home;
    bool homeReady = false;

public:
    FIELDS(TouchControl, kind, input, knob, joystick)
};

}
