#pragma once

#include "engine/ui/label.h"
#include "game/town/shop_colours.h"
#include "game/ui/focus_rim.h"

/// Of what the windows of shops and garage are made. All places are shares of the parent, from its lower left corner.
namespace KelboGame::Town::PanelParts {

inline constexpr float Left = 0, Centre = 0.5f, Right = 1;

Engine::Ui::Box& Rect(Engine::Ui::Box& parent, std::string_view name, const Engine::Area& at);
Engine::Ui::Box& Dim(Engine::Ui::Box& parent, float alpha);    // the whole screen behind a window

struct Look {
    float size;
    Engine::Colour colour = ShopColours::Light;
    float align = Left;
    bool bold = false;
    float spacing = 0;
};
Engine::Ui::Label& Text(Engine::Ui::Box& parent, std::string_view name, const Engine::Area& at, const Look& look);

}
