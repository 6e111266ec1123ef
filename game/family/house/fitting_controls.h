#pragma once

#include "engine/ui/control.h"
#include "game/ui/device_ui.h"

#include <optional>

namespace KelboGame::House {

/// Whether the player could use something in the house now: no talk, device, menu or advertisement is in front of him.
bool HandsFree(Engine::World& world);

/// A sheet for the controls of a fitting, hidden at first. Its only child is the part that no notch covers.
Engine::Ui::Canvas& AddFittingSheet(Engine::Component& owner, std::string_view name);

/// The one button of a fitting, there while the player can reach it.
class FittingButton {
public:
    struct Look {
        std::string_view sheet, text;
        Engine::Vec2 corner{1, 0.5f}, at{-20, -114}, size{190, 48};    // at: from there, over the thumb that jumps
        Engine::Ui::Fit fit = Engine::Ui::Fit::Expand(1200, 700);
    };
    void Build(Engine::Component& owner, const Look& look, std::function<void()> press);
    void Show(bool on, std::string_view text = {});

private:
    std::optional<DeviceUI> ui;
    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Engine::Ui::Label> label;
    std::optional<Engine::Ui::Fit> fit;
};

}
