#pragma once

#include "engine/physics/collider.h"

namespace KelboGame::Vehicles {

enum class TyreSurfaceKind { Unknown, Paved, Loose };

/// What tyres find on a piece of ground. Its name tells; where it doesn't, this stands beside the collider.
class TyreSurface final : public Engine::Component {
public:
    TyreSurfaceKind kind = TyreSurfaceKind::Unknown;

    static TyreSurfaceKind Classify(const Engine::Physics::Collider& ground);
    static TyreSurfaceKind Named(std::string_view name);
    static bool IsRoad(const Engine::Physics::Collider& ground);    // where the town's cars drive

    FIELDS(TyreSurface, kind)
};

}
