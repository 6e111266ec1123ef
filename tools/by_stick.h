#pragma once

#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"

/// Tavren goes there as players do, with the stick, and through doors as the shortest way has them: aslant. After each frame
/// `sees` is called.
template<class Sees> void GoByStick(KelboGame::Character::ThirdPersonMotor& man, Engine::Vec3 goal, std::uint32_t areas,
                                    bool runs, int longest, Sees sees)
{
    using namespace Engine;
    constexpr int Replans = 15;     // frames
    constexpr float Near = 0.3f;    // metres
    auto& input = man.world.Use<Input>();
    Navigation::Path path;
    for (int frame = 0; frame < longest; frame++) {
        const Vec3 at = man.object.Position();
        if (frame % Replans == 0 && !Navigation::Map::Of(man.world).FindPath(at, goal, areas, path)) break;
        Vec3 way;
        for (std::size_t i = 1; i < path.corners.size() && Length(way) < Near; i++) way = Flat(path.corners[i] - at);
        if (Length(way) < Near) break;
        const float thumb = (Heading(way) - man.orbit->Yaw()) / DegreesPerRadian;
        input.FeedStick({std::sin(thumb), std::cos(thumb)});
        input.Feed(Key::Shift, runs);
        man.world.Step(1 / 60.f);
        sees();
    }
    input.FeedStick({});
    input.Feed(Key::Shift, false);
}
