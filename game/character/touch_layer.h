#pragma once

#include "engine/ui/groups.h"
#include "game/character/touch_control.h"

namespace KelboGame::Character {

/// Builds the controls for two thumbs on its own canvas: the left one walks, the right one looks, runs and jumps.
class TouchLayer final : public Engine::Component {
public:
    Engine::Ref<PlayerControls> input;    // set in the scene

    using Needs = Engine::Types<Engine::Ui::Canvas>;
    void Created() override;
    void Frame() override;

private:
    TouchControl& Add(Engine::Ui::Box& parent, const char* name, TouchControl::Kind kind);
    void AddStick(Engine::Ui::Box& parent);
    void AddButton(Engine::Ui::Box& parent, const char* name, TouchControl::Kind kind, const char* icon,
                   Engine::Vec2 fromCorner, float size);

    Engine::Ref<Engine::Ui::Fade> fade;

public:
    FIELDS(TouchLayer, input)
};

}
