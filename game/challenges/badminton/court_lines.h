#pragma once

#include "engine/maths/rotation.h"

namespace KelboGame::Challenges {

/// Where one is on a badminton court. Side 0 is the near one, side 1 the far one, with the net half way between both homes.
struct CourtLines {
    static constexpr float Apart = 8;    // metres from home to home

    Engine::Place near;    // home, looking across the net

    Engine::Vec3 Ahead() const { return near.rotation * Engine::Forward; }
    Engine::Vec3 Across(float metres) const { return near.rotation * Engine::Right * metres; }
    Engine::Vec3 Home(int side) const { return near.position + Ahead() * (side == 1 ? Apart : 0); }
    Engine::Vec3 Middle() const { return near.position + Ahead() * (Apart / 2); }

    // metres to the right of the middle line, and beyond the net
    float Aside(Engine::Vec3 at) const { return Dot(at - near.position, Across(1)); }
    float BeyondNet(Engine::Vec3 at) const { return Dot(at - Middle(), Ahead()); }
};

}
