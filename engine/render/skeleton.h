#pragma once

#include "engine/maths/bounds.h"

#include <span>

namespace Engine::Render {

/// Whoever moves the joints that a skin hangs on. A skin finds it on its own object and asks after LateFrame.
class Skeleton {
public:
    /// For each joint of the model's skin, in the file's order: from where a corner stands in the file to where it is
    /// now, both in the space of the object.
    virtual std::span<const Affine> Joints() = 0;

    /// Each skin says after every picture from how far a camera saw it, in metres of a usual picture; infinite: none did.
    /// Who is never told counts as seen from near.
    virtual void Seen(float from) = 0;

protected:
    ~Skeleton() = default;
};

}
