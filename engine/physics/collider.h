#pragma once

#include "engine/core/component.h"
#include "engine/data/asset.h"
#include "engine/maths/bounds.h"
#include "engine/physics/query.h"

namespace Engine::Physics {

class Matter;
struct Solid;

enum class Shape { Box, Ball, Capsule, Hull, Mesh, Walker = 7 };

/// Triangles that bodies and rays meet from their front: (b - a) x (c - a) points there. A hull takes only the points.
struct Surface {
    std::vector<Vec3> points;
    std::vector<int> corners;    // three for each triangle

    void Check() const;
    FIELDS(Surface, points, corners)
};

/// A solid part of its object, or a trigger. It follows the object and its scale; every query in the next line sees
/// what was changed. Without a body on the object or above it, it is ground, wall or furniture.
class Collider : public Component {
public:
    Collider();
    ~Collider() override;

    // set in the scene
    float friction = 0.5f;    // of two, the mean counts
    float bounce = 0;         // of two, the larger

    void SetTrigger(bool on);         // it stops nobody and hears Inside
    void SetMeetsWalkers(bool on);    // off: people go through it
    void SetBox(Vec3 size, Vec3 centre = {});
    void SetBall(float radius, Vec3 centre = {});
    void SetCapsule(float radius, float height, Vec3 centre = {});    // upright in the object, height with both ends
    void SetMesh(Asset<Surface> surface);                             // only for what stands or is moved by the game
    void SetHull(Asset<Surface> surface);

    Shape Form() const { return kind; }
    bool Trigger() const { return trigger; }
    Vec3 Centre() const { return centre; }
    Vec3 Size() const { return size; }    // of a box
    float Radius() const { return radius; }
    float Height() const { return height; }
    const Asset<Surface>& Mesh() const { return mesh; }
    Box Bounds() const;    // in the world, exact; a point while it is switched off
    Physics::Body* Body() const;

    Hit Ray(Vec3 from, Vec3 direction, float length) const;    // meets nothing but this one
    Vec3 Closest(Vec3 point) const;                            // an inner point is its own closest one

    void Enabled() override;
    void Disabled() override;
    void Moved() override;

protected:
    friend Matter;
    friend class Space;
    void Reshape();
    const Solid* Here() const;    // none while it is switched off

    bool trigger = false, meetsWalkers = true;
    Shape kind = Shape::Box;
    Vec3 centre, size = One;
    float radius = 0.5f, height = 2;
    Asset<Surface> mesh;
    std::unique_ptr<Solid> solid;    // its place in the space

public:
    FIELDS(Collider, kind, centre, size, radius, height, trigger, meetsWalkers, friction, bounce, mesh)
};

}
