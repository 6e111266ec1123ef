#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/ui/arcade_panel.h"

#include <optional>

/// Of what the screen of the challenges is made. Middles lie so far from an anchor of the parent.
namespace KelboGame::Challenges::Parts {

inline constexpr Engine::Colour Ink{0.045f, 0.05f, 0.065f, 0.94f}, Mint{1, 0.79f, 0.17f, 1};
inline constexpr Engine::Colour Muted{0.76f, 0.8f, 0.83f, 1}, Cyan{0.28f, 0.88f, 0.96f, 1}, White{1, 1, 1, 1};
inline constexpr Engine::Vec2 Top{0.5f, 1}, Middle{0.5f, 0.5f};

struct Spot {
    Engine::Vec2 at, size;
    Engine::Vec2 anchor = Middle;
};
struct Letters {
    float size = 18;
    Engine::Colour colour = White;
    bool bold = false, italic = false, centred = false;
};

Engine::Ui::Box& Node(Engine::Ui::Box& parent, std::string_view name, const Spot& spot);
ArcadePanel& Panel(Engine::Ui::Box& parent, std::string_view name, const Spot& spot);
Engine::Ui::Label& Label(Engine::Ui::Box& parent, std::string_view name, const Spot& spot, const Letters& letters);
Engine::Ui::Picture& Icon(Engine::Ui::Box& parent, const std::string& id, Engine::Vec2 at, float size,
                          const Engine::Colour& colour);
Engine::Ui::Picture& Plain(Engine::Ui::Box& parent, std::string_view name, const Spot& spot,
                           const Engine::Colour& colour);

/// Its label is the one below it.
Engine::Ui::Button& Action(Engine::Ui::Box& parent, const std::string& text, const Spot& spot,
                           std::function<void()> press);

/// Shows a mark over a point of the world, or at the edge of an area of the screen, in pixels. It is pinned to the lower
/// left corner of its parent. None, or one behind the camera: hidden.
void Follow(Engine::Ui::Box& mark, std::optional<Engine::Vec3> point, const Engine::Area& within);

}
