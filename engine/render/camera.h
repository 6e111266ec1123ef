#pragma once

#include "engine/core/component.h"
#include "engine/maths/plane.h"

namespace Engine::Render {

/// Looks along its object's z axis. Of several live ones the one with the highest depth fills the screen.
class Camera final : public Component {
public:
    float fieldOfView = 60;                   // the upright angle, degrees
    float closest = 0.08f, farthest = 500;    // metres
    int depth = 0;
    std::uint32_t layers = ~std::uint32_t(0);    // of objects, a bit for each

    static Camera* Main(World& world);    // whose picture is on the screen

    float Aspect() const;             // width by height of its picture
    View Sees() const;                // the space that it shows
    Vec3 ToView(Vec3 point) const;    // 0 to 1 from the lower left corner; z: metres ahead of the camera

    FIELDS(Camera, fieldOfView, closest, farthest, depth, layers)
};

}
