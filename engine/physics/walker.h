#pragma once

#include "engine/physics/collider.h"

namespace Engine::Physics {

/// Where a move was stopped.
struct Sides {
    bool side = false, above = false, below = false;
};

/// An upright capsule that walks: it slides along walls, climbs steps and slopes, and pushes nobody. To queries it is
/// a collider, to bodies an immovable one; disabled it is neither and does not move. Its object stands at the feet when
/// the centre is half the height.
class Walker final : public Collider {
public:
    static constexpr bool OnePerObject = true;

    Walker();

    // set in the scene, besides centre, radius and height
    float slopeLimit = 45;    // degrees
    float stepHeight = 0.3f;
    float skin = 0.02f;    // only for those who ask; the distance it keeps is 0.01 m

    Sides Move(Vec3 delta);                          // at once; how far it came is the difference of the places
    bool Grounded() const { return sides.below; }    // in the latest move

    void Moved() override;

private:
    Sides sides;
    Vec3 ground = Up;    // normal of what it stood on last
    bool walking = false;

public:
    FIELDS(Walker, centre, radius, height, slopeLimit, stepHeight, skin)
};

}
