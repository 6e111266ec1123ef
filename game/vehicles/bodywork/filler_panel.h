#pragma once

#include "engine/render/mesh.h"

#include <span>

namespace KelboGame::Vehicles {

struct FillerPanel {
    Engine::Vec2 size;
    float radius, depth;             // of its corners; thickness
    std::span<const float> shape;    // heights of the skin that it follows, on a square grid over `over`, row by row
    Engine::Vec2 over;
};

/// A thin plate with bevelled edges across the z axis, its front towards z.
Engine::Render::MeshRef MakePanel(const FillerPanel& panel);

}
