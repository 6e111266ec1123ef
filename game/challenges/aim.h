/*
 * Adds held keys and the stick to a sideways aim that the round keeps from frame to frame, and
 * tells whether a shot was pressed in this one.
 */
#pragma once

#include "engine/input/input.h"
#include "game/challenges/challenge.h"

namespace KelboGame::Challenges {

/// Aims by keys or stick. True once the player shoots.
inline bool AimByKeys(Round& round, float seconds)
{
    using Engine::Key;
    const auto& input = round.root.world.Use<Engine::Input>();
    const auto held = [&](Key a, Key b) { return float(input.Held(a) || input.Held(b)); };
    const float way = held(Key::Right, Key::D) - held(Key::Left, Key::A) + input.Stick().x;
    // D held from the middle for half a second gives 0.5; opposite keys cancel out.
    round.aim = Engine::Hold(round.aim + way * seconds, -1, 1);
    return input.Pressed(Key::Space) || input.Pressed(Key::PadSouth);
}

}
