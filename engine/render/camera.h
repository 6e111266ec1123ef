#pragma once

#include "engine/core/component.h"
#include "engine/maths/plane.h"
#include "engine/render/grading.h"
#include "engine/render/snapshot.h"
#include "engine/render/texture.h"

namespace Engine::Render {

/// Looks along its object's z axis. Live ones with a target draw into it in every frame, those of less depth first. Of the
/// others the one with the highest depth fills the screen, after them.
class Camera final : public Component {
public:
    float fieldOfView = 60;                   // the upright angle, degrees
    float closest = 0.08f, farthest = 500;    // metres
    int depth = 0;
    std::uint32_t layers = ~std::uint32_t(0);    // of objects, a bit for each
    bool graded = true;                          // it takes part in Grading
    float vignette = 1;                          // share of that one's darker corners
    float clear = 1;                             // times as far as others it sees through the haze

    TextureRef target;    // Texture::Kind::Live, of any size. None: the screen

    void CopyFrom(const Camera& other);    // all of the above

    static Camera* Main(World& world);                    // whose picture is on the screen
    static std::vector<Camera*> Drawing(World& world);    // all whose pictures are made in each frame, in their order
    static std::vector<Vec3> Eyes(World& world);          // theirs: what saves by distance asks the nearest

    float Aspect() const;              // width by height of its picture
    View Sees() const;                 // the space that it shows
    Vec3 ToView(Vec3 point) const;     // 0 to 1 from the lower left corner; z: metres ahead of the camera
    Vec3 FromView(Vec3 seen) const;    // and back
    Finish Shown() const;              // how its picture is tinted

    // For cameras with a target. Without a display there is nothing to draw on, and no snapshot.
    bool Draw();              // a picture now, though the camera may be off
    SnapshotRef Read();       // this frame's picture, drawn now if it was skipped; the pixels come some frames later
    SnapshotRef ReadNow();    // and waits for them
    void Wait(const Snapshot& read) const;

    FIELDS(Camera, fieldOfView, closest, farthest, depth, layers, graded, vignette)
};

}
