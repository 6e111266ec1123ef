#pragma once

#include "engine/physics/body.h"

#include <span>

namespace Engine::Physics {

/// All that is solid in a world. It steps with the world and answers questions about true places at any time.
/// Buffers: the count never exceeds the buffer, and a full one means that there may be more.
class Space final : public System {
public:
    static Space& Of(World& world) { return world.Use<Space>(world); }
    explicit Space(World& world);
    ~Space() override;

    Vec3 gravity{0, -9.81f, 0};

    // A ray does not meet what holds its start, nor the back of a mesh.
    Hit Ray(Vec3 from, Vec3 direction, float length, const Among& among) const;
    std::size_t Rays(Vec3 from, Vec3 direction, float length, const Among& among, std::span<Hit> nearest) const;
    void Rays(Vec3 from, Vec3 direction, float length, const Among& among, std::vector<Hit>& all) const;

    // The nearest hit leaves out what the volume touches at its start; the others come with distance 0, their depth
    // and the way out as normal.
    Hit Sweep(const Volume& volume, Vec3 direction, float length, const Among& among) const;
    std::size_t Sweeps(const Volume& volume, Vec3 direction, float length, const Among& among,
                       std::span<Hit> nearest) const;

    // Deeper than 1 mm counts. Those with a body come first, so that houses don't fill the buffer.
    std::size_t Touching(const Volume& volume, const Among& among, std::span<Collider*> found) const;
    bool Free(const Volume& volume, const Among& among) const;

    /// How to move a out of b, if they stood there; a is a box, a ball or a capsule.
    WayOut Separation(const Collider& a, const Place& placeOfA, const Collider& b, const Place& placeOfB) const;

    /// Two that pass through each other, until this is taken back or one of them is destroyed. Queries still see both.
    void Ignore(Collider& a, Collider& b, bool on = true);
    bool Ignored(const Collider& a, const Collider& b) const;    // also when their layers never meet
    void LayersMeet(int a, int b, bool on);                      // all do at the start

    void Sample() override;
    void Solve() override;
    void Interpolate() override;

private:
    friend Collider;
    friend Body;
    friend Joint;
    friend class Walker;
    friend class Wheel;

    void TellTriggers();

    World& world;
    std::unique_ptr<Matter> matter;
    float frame = 0;    // seconds of the latest one
};

}
