#pragma once

#include "engine/core/component.h"
#include "engine/render/material.h"

namespace Engine::Render {

/// What models and people have in common. Four things hold back a drawing, each on its own: the object is out of play,
/// the component is off, `hidden` is on, or the camera stands where another detail level or no sight of it is due.
class Drawable : public Component {
public:
    std::string model;      // "models/people/dadi"
    bool hidden = false;    // what code wrote, never what the layer decides
    bool castsShadow = true;
    Overrides values;

    /// One for each material of the file, in its order. A new list may be shorter: the other slots keep theirs.
    std::span<const MaterialRef> Materials() const;
    void SetMaterials(std::vector<MaterialRef> materials);

    virtual Box Bounds() const = 0;    // in the world, as it stands now
    bool Ready() const;                // its file could be read
    bool Seen() const;                 // it was in the last picture

protected:
    friend class Picture;
    mutable std::vector<MaterialRef> materials;
    std::uint64_t seenIn = 0;    // the last picture that had it
};

}
