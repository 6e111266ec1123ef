#pragma once

#include "engine/navigation/navigation.h"

namespace Engine::Navigation {

/// Walks its object along a path, after the Frame hooks and before the animation, and goes round other agents and what
/// stands in its way. Bodies and walkers are its caller's business.
class Agent final : public Component {
public:
    static constexpr bool OnePerObject = true;

    // set in the scene, or at any time
    std::uint32_t areas = Household;
    float radius = 0.42f;          // metres that it keeps free for itself
    float speed = 1;               // m/s
    float acceleration = 3.5f;     // m/s each second, also when it slows down
    float turnSpeed = 240;         // degrees a second
    float stopDistance = 0.05f;    // metres before the goal
    int priority = 50;             // of two that meet, the one with the lower number yields less
    float every = 0;               // seconds between its steps; who is out of sight needs few
    bool avoids = true;            // others and obstacles
    bool stopped = false;          // it waits and keeps its path
    bool movesObject = true;       // off: somebody else does for a while
    bool turnsObject = true;       // off: its caller does, and it never slows down to turn

    bool OnMesh() const { return way != nullptr; }
    Vec3 Velocity() const { return velocity; }
    void SetVelocity(Vec3 to) { velocity = to; }
    Vec3 WantedVelocity() const { return wanted; }    // along its path, whoever stands there

    /// What it follows stays, after the arrival too, until it is cleared or replaced.
    bool SetPath(const Path& path);    // false off the mesh and when there is no way
    void ClearPath();
    bool HasPath() const { return reach != Path::Reach::None; }
    bool Complete() const { return reach == Path::Reach::Complete; }    // it leads all the way
    bool Stale() const;                                                 // a part of it was closed since
    Vec3 NextCorner() const;                                            // its own place when there is no path
    Vec3 Goal() const;                                                  // likewise
    float Remaining() const;                                            // metres

    /// Puts it there when there is floor; whatever it followed is forgotten.
    bool Warp(Vec3 to);
    void Shift(Vec3 by);    // aside, as far as there is floor; it keeps its path

    void Enabled() override;    // off the mesh it stays where it is
    void Disabled() override;

    Agent();
    ~Agent() override;

private:
    friend Map;
    struct Way;
    void Walk(float seconds);
    void Bind(Vec3 at);
    void Lose(Map::Handle mesh);    // it is gone
    void Follow(Vec3 at);           // somebody has moved the object
    Vec3 Aim(float seconds);
    Vec3 Ahead(float metres) const;
    void MoveTo(Vec3 to);

    std::unique_ptr<Way> way;    // where it is on a mesh, and the floor ahead
    Path::Reach reach = Path::Reach::None;
    Vec3 goal;
    Vec3 velocity, wanted, aside;    // aside: what others make of the wanted one
    double nextLook = 0;             // game time
    float passed = 0;                // seconds since its last step

public:
    FIELDS(Agent, areas, radius, speed, acceleration, turnSpeed, stopDistance, priority, avoids, OnMesh, Velocity,
           Remaining)
};

}
