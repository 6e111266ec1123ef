#pragma once

#include "engine/animation/goals.h"
#include "engine/animation/rig.h"

#include <span>

namespace Engine::Animation {

/// Where a figure stands, so that goals in the world can be taken into its own space.
struct Root {
    Place place;
    Vec3 scale = One;

    Vec3 Into(Vec3 point) const
    {
        const Vec3 v = Inverse(place.rotation) * (point - place.position);
        return {v.x / scale.x, v.y / scale.y, v.z / scale.z};
    }
    Quat Into(Quat rotation) const { return Inverse(place.rotation) * rotation; }
};

/// Moves a body from the clips' pose to its goals: body, single bones, gaze, legs, arms. `animated` are the goals as
/// the pass began; what nobody changed keeps the clips' pose to the last bit.
class Solver {
public:
    explicit Solver(const Rig& rig) : rig(rig), model(rig.bones.size()) {}

    void Solve(const Root& root, const Goals& goals, const Goals& animated, std::vector<Place>& bones);

private:
    struct Ease;
    struct Way;

    const Rig& rig;
    std::vector<Place> model;    // in the figure's space; trunk and limbs only
    std::vector<Place>* local = nullptr;

    Place& At(Role role) { return model[std::size_t(rig[role])]; }
    const Place& At(Role role) const { return model[std::size_t(rig[role])]; }
    void Carry();
    void Keep(int bone);
    void Gaze(const Animation::Gaze& gaze, Vec3 point);
    Way WayTo(Vec3 point, float clamp) const;
    void Leg(Side side, const Place& ankle, const Root& root, const Reach& goal, const Hint& knee);
    void Arm(Side side, const Root& root, const Reach& goal, const Hint& elbow);
    void Bend(Role upper, Role lower, Role end, Vec3 target, const Ease& ease, Vec3 hint, float hinted);
};

}
