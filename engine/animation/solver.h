#pragma once

#include "engine/animation/footing.h"
#include "engine/animation/girth.h"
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
    Vec3 Out(Vec3 point) const { return place.position + place.rotation * (scale * point); }
};

/// Moves a body from the clips' pose to its goals: body, single bones, gaze, legs, arms. `animated` are the goals as
/// the pass began; what nobody changed keeps the clips' pose to the last bit.
class Solver {
public:
    explicit Solver(const Rig& rig) : rig(rig), model(rig.bones.size()) {}

    void Solve(const Root& root, const Goals& goals, const Goals& animated, std::vector<Place>& bones, bool inAir,
               float seconds);

    void Forget();         // where the feet stood
    FindGround ground;     // none: the figure's own floor
    Asset<Girth> girth;    // none: hands may go through the body
    bool afar = false;     // nobody sees whether a hand is in the body, or a foot in the ground

private:
    static constexpr float LongestReach = 0.999f;    // of a limb's length

    /// Where elbow or knee point when a limb is held along `line`. Other lines take the shortest turn from there, so the
    /// only one without an answer lies opposite, where no arm or leg reaches.
    struct Ease {
        Vec3 line, joint;
        Vec3 operator()(Vec3 along) const { return Normal(OnPlane(FromTo(line, along) * joint, along)); }
    };
    struct Way;

    const Rig& rig;
    Footing footing;
    std::vector<Place> model;    // in the figure's space; trunk and limbs only
    std::vector<Place>* local = nullptr;
    bool known = false;             // what follows, from the last frame
    float sink = 0, sinking = 0;    // metres that the hips come down for the feet, and metres a second
    struct Push {
        Vec3 way, speed;
    } pushes[2];    // of the hands, out of the body

    Place& At(Role role) { return model[std::size_t(rig[role])]; }
    const Place& At(Role role) const { return model[std::size_t(rig[role])]; }
    void Carry();
    void PlantFeet(std::array<Place, 2>& ankles, const Root& root, const Goals& goals, bool inAir, bool moved,
                   float seconds);

    void Keep(int bone);
    void Gaze(const Animation::Gaze& gaze, Vec3 point);
    Way WayTo(Vec3 point, float clamp) const;
    Place Led(Side side, const Place& ankle, const Root& root, const Reach& goal) const;
    void Leg(Side side, Place ankle, const Root& root, const Reach& goal, const Hint& knee);
    Ease ElbowEase(Side side) const;
    void ClearBody(Side side, const Reach& goal, float seconds);
    void Arm(Side side, const Root& root, const Reach& goal, const Hint& elbow);
    void Bend(Role upper, Role lower, Role end, Vec3 target, const Ease& ease, Vec3 hint, float hinted);
};

}
