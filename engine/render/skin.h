#pragma once

#include "engine/render/drawable.h"

namespace Engine::Render {

/// The meshes of a person or an animal, on the joints of the Skeleton beside it (a `Figure`). Coarser levels are taken
/// from the file's own ("Body_LOD2") or from a file beside it ("dadi_far").
class Skin final : public Drawable {
public:
    std::string part;    // "Body": that mesh and its levels alone; empty: everything

    std::vector<float> levels{0.55f, 0.3f, 0.12f};    // its height in the picture, down to which each level serves
    int finest = 0;                                   // level that is ever drawn

    // Blend shapes: "Smile", "BlinkLeft". Any number of them may act at once.
    std::span<const std::string> Shapes() const;
    int FindShape(std::string_view name) const;    // also what ends in "." and the name; -1: there is none
    float Weight(int shape) const;                 // 0 to 1
    void SetWeight(int shape, float weight);
    float Weight(std::string_view name) const { return Weight(FindShape(name)); }

    Box Bounds() const override;
    std::vector<Vec3> Soles() const;    // where its feet touch the ground, or would

private:
    friend class Body;
    void Learn() const;    // the shapes of the present model

    mutable std::string learned;
    mutable std::vector<std::string> shapes;
    mutable std::vector<float> weights;
    mutable std::vector<Vec3> rest;             // places of the joints in the file
    mutable std::vector<std::size_t> ankles;    // the lowest joints of legs

public:
    FIELDS(Skin, model, part, hidden, castsShadow)
};

}
