#pragma once

#include "engine/animation/role.h"
#include "engine/maths/rotation.h"

#include <vector>

namespace Engine::Animation {

/// Where the joint of a wrist or an ankle shall be in the world, and how much of that counts. Rotations are the bone's:
/// without any turn the fingers point ahead with the palm down, the toes ahead with the sole flat.
struct Reach {
    Vec3 position;
    Quat rotation;
    float positionWeight = 0, rotationWeight = 0;
};

/// A point in the world that an elbow or a knee turns towards.
struct Hint {
    Vec3 point;
    float weight = 0;
};

struct Gaze {
    Vec3 point;
    float overall = 0;
    float body = 0, head = 1, eyes = 0;
    float clamp = 0.5f;    // 0 looks all round, 0.5 up to 90 degrees, 1 straight ahead
};

/// What Pose hooks want of a body in this frame. Each pass begins with the clips' pose and all weights at 0; a later
/// write replaces an earlier one, and nothing outlasts the pass.
struct Goals {
    Place body;    // the joint of the hips: moving it carries everything, turning it leaves the ankles where they are
    Reach hand[2], foot[2];    // by Side
    Hint elbow[2], knee[2];
    Gaze look;

    struct Single {
        Role role;
        Quat rotation;    // in its parent
    };
    std::vector<Single> bones;    // that replace what the clips say
    void SetBone(Role role, Quat rotation) { bones.push_back({role, rotation}); }
};

}
