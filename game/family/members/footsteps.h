#pragma once

#include "engine/maths/vector.h"

#include <optional>
#include <vector>

namespace KelboGame::Family {

/// Where the player went since the floor plan last led to him: whoever comes along finds the way after him.
class Footsteps {
public:
    void Note(Engine::Vec3 player);      // as often as one likes
    void BeginAt(Engine::Vec3 place);    // there is a way to it
    void Forget() { steps.clear(); }
    std::optional<Engine::Vec3> Next(Engine::Vec3 here);         // after the last one that it has come to
    float Metres(Engine::Vec3 here, Engine::Vec3 goal) const;    // along them

private:
    std::vector<Engine::Vec3> steps;
};

/// A plan's way over a road may lead to the next corner, where he went straight across.
bool LeadsAstray(float planned, float his);    // metres

}
