#pragma once

#include "engine/render/drawable.h"

namespace Engine::Render {

class Skeleton;

/// The meshes of a person or an animal, on the bones of the Skeleton beside it (a `Figure`).
class Skin final : public Drawable {
public:
    std::string part;    // "Body": that mesh and its levels; empty: everything

    /// Blend shapes by their names: "Smile", "BlinkLeft". The four strongest of a mesh are drawn.
    std::span<const std::string> Shapes() const;
    int FindShape(std::string_view name) const;    // also what ends in "." and the name; -1: there is none
    float Weight(int shape) const;
    void SetWeight(int shape, float weight);    // 0 to 1
    float Weight(std::string_view name) const { return Weight(FindShape(name)); }
    void SetWeight(std::string_view name, float weight) { SetWeight(FindShape(name), weight); }

    Box Bounds() const override;

private:
    friend class Picture;
    mutable std::vector<float> weights;

public:
    FIELDS(Skin, model, part, hidden, castsShadow)
};

}
