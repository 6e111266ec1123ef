#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "game/town/shop_colours.h"

/// Of what the windows of shops and garage are made. All places are shares of the parent, from its lower left corner.
namespace KelboGame::Town::PanelParts {

inline constexpr float Left = 0, Centre = 0.5f, Right = 1;

Engine::Ui::Box& Rect(Engine::Ui::Box& parent, std::string_view name, const Engine::Area& at);

struct Look {
    float size;
    Engine::Colour colour = ShopColours::Light;
    float align = Left;
    bool bold = false;
    float spacing = 0;
};
Engine::Ui::Label& Text(Engine::Ui::Box& parent, std::string_view name, const Engine::Area& at, const Look& look);

/// Whoever goes through a window with keys or a gamepad sees where he is. Fingers see nothing of it.
class FocusRim {
public:
    bool Follow(Engine::World& world);    // in each frame; true when it has moved
    Engine::Ui::Control* On() const { return seen.Get(); }

private:
    Engine::Ref<Engine::Ui::Control> seen;
};

}
