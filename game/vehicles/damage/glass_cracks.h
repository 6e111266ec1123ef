#pragma once

#include "engine/render/mesh.h"

namespace KelboGame::Vehicles {

/// Cracks that run through a pane from where it was hit, for a film that draws them: the pane's triangles, flattened
/// around that point. `reach` is in metres.
Engine::Render::MeshRef CrackedGlass(const Engine::Render::Mesh& pane, Engine::Vec3 strike, float reach);

}
