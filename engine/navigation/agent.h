#pragma once

#include "engine/navigation/navigation.h"

namespace Engine::Navigation {

/// Walks its object along a path, after the Frame hooks and before the animation. It turns into the bends ahead and
/// slows down where it has to turn far.
class Agent final : public Component {
public:
    static constexpr bool OnePerObject = true;

    // set in the scene
    std::uint32_t areas = Household;
    float speed = 1;               // m/s
    float acceleration = 3.5f;     // m/s each second, also when it slows down
    float turnSpeed = 240;         // degrees a second
    float stopDistance = 0.05f;    // metres before the goal
    bool stopped = false;          // it waits and keeps its path

    bool OnMesh() const { return onMesh; }
    Vec3 Velocity() const { return velocity; }

    /// What it follows stays, after the arrival too, until it is cleared or replaced.
    bool SetPath(const Path& path);    // false off the mesh and when there is no way
    void ClearPath();
    bool HasPath() const { return !corners.empty(); }
    Vec3 NextCorner() const;    // its own place when there is no path
    float Remaining() const;    // metres

    /// Puts it there when there is floor; whatever it followed is forgotten.
    bool Warp(Vec3 to);

    void Enabled() override;    // off the mesh it stays where it is
    void Disabled() override;

private:
    friend Map;
    void Walk(float seconds);
    void Advance(float way);
    Vec3 Ahead(float way) const;

    std::vector<Vec3> corners;
    std::size_t next = 0;
    bool onMesh = false;
    float pace = 0;    // along the path
    Vec3 velocity;

public:
    FIELDS(Agent, areas, speed, acceleration, turnSpeed, stopDistance, OnMesh, Velocity, Remaining)
};

}
