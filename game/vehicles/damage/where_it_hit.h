#pragma once

#include "engine/physics/collider.h"

namespace KelboGame::Vehicles {

/// The middle of what another solid pushes in. A vehicle's hull is a box as high at the nose as at the roof, and first
/// meets a wall with one of its corners; `point` is such a corner, `inward` leads into the vehicle.
Engine::Vec3 WhereItHit(const Engine::Physics::Collider& hull, const Engine::Physics::Collider& other,
                        Engine::Vec3 point, Engine::Vec3 inward);

}
