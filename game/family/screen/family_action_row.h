#pragma once

#include "game/family/actions/family_player_actions.h"
#include "game/ui/device_ui.h"

#include <array>

namespace KelboGame::Family {

/// Buttons for what the player can do in the house here and now.
class FamilyActionRow {
public:
    void Build(DeviceUI& kit, Engine::Ui::Box& safe, std::function<void(int)> press);
    void Update(const Actions::FamilyPlayerActions* actions, float fromBelow);    // none: hidden

private:
    static constexpr int Most = 3;

    Engine::Ref<Engine::Ui::Box> row;
    std::array<Engine::Ref<Engine::Ui::Button>, Most> buttons;
    std::array<Engine::Ref<Engine::Ui::Label>, Most> labels;
    int version = -1;    // shown
};

}
