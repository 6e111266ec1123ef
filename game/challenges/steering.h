#pragma once

#include "engine/input/input.h"
#include "game/challenges/challenge.h"

namespace KelboGame::Challenges {

/// What keys and gamepad say in this frame.
struct Steering {
    float way = 0;    // -1 to 1, left to right
    bool shoots = false;

    explicit Steering(Engine::World& world)
    {
        using Engine::Key;
        const auto& input = world.Use<Engine::Input>();
        const auto held = [&](Key a, Key b) { return float(input.Held(a) || input.Held(b)); };
        way = Engine::Hold(held(Key::Right, Key::D) - held(Key::Left, Key::A) + input.Stick().x, -1, 1);
        shoots = input.Pressed(Key::Space) || input.Pressed(Key::PadSouth);
    }
    void Aim(Round& round, float seconds) const { round.aim = Engine::Hold(round.aim + way * seconds, -1, 1); }
};

}
