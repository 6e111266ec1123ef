#pragma once

#include "engine/core/component.h"
#include "engine/maths/bounds.h"

namespace Engine::Render {

/// Whatever pictures may show: models, people, particles, lines, boards.
class Visible : public Component {
public:
    bool hidden = false;    // what code wrote, never what the layer decides

    virtual Box Bounds() const = 0;    // in the world, as it stands now
    bool Seen() const;                 // by any camera, in its last picture; without a window: it would be

protected:
    friend class Boards;
    friend class Films;
    std::uint64_t seenIn = 0;    // the last picture that had it
};

}
