#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"

/// Of what the controls and instruments of a driven vehicle are made, and the maps.
namespace KelboGame::Town {

inline constexpr Engine::Vec2 Middle{0.5f, 0.5f};

/// A box whose middle lies there, counted from an anchor of its parent.
inline Engine::Ui::Box& Centred(Engine::Ui::Box& parent, std::string_view name, Engine::Vec2 anchor, Engine::Vec2 at,
                                Engine::Vec2 size)
{
    Engine::Ui::Box& box = parent.New(name).Pin(anchor, at, size);
    box.pivot = Middle;
    return box;
}

/// What a driver's button lies on.
Engine::Ui::Picture& Plate(Engine::Ui::Box& parent, std::string_view name, Engine::Vec2 anchor, Engine::Vec2 at,
                           Engine::Vec2 size = {56, 56});

/// White letters that can be read before any road.
Engine::Ui::Label& Words(Engine::Ui::Box& parent, std::string_view name, Engine::Vec2 at, Engine::Vec2 size,
                         float letters, bool bold = false);
void Explain(Engine::Ui::Box& button, std::string_view what, Engine::Ui::Label& hint);    // to a mouse over it
Engine::Ui::Picture& Sign(Engine::Ui::Box& parent, const std::string& icon, Engine::Vec2 at, Engine::Vec2 size,
                          const Engine::Colour& colour = {1, 1, 1, 1});

/// Beside the pedals, for what takes its time until it can be done again. A ring fills up meanwhile.
struct ChargedButton {
    Engine::Ref<Engine::Ui::Button> button;
    Engine::Ref<Engine::Ui::Picture> ring;

    static ChargedButton Build(Engine::Ui::Box& safe, const std::string& name, const std::string& icon,
                               const Engine::Colour& colour, std::function<void()> clicked);
};

}
