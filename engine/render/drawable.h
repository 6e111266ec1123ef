#pragma once

#include "engine/render/material.h"
#include "engine/render/model_file.h"
#include "engine/render/visible.h"

#include <span>

namespace Engine::Render {

class Body;

MaterialRef MaterialOf(const ModelFile::Material& material);

/// What models and people have in common. Four things hold back a drawing, each on its own: the object is out of play,
/// the component is off, `hidden` is on, or the camera stands where another detail level or no sight of it is due.
class Drawable : public Visible {
public:
    std::string model;    // "models/people/dadi"
    bool castsShadow = true;
    Overrides values;

    /// One for each material of the file, in its order. A shorter list leaves the others as they are.
    std::span<const MaterialRef> Materials() const;
    void SetMaterials(std::vector<MaterialRef> materials);

    virtual const ModelFile* File() const;    // none when it can't be read
    bool IsRead() const;                      // File answers at once; else a worker is set to it

    struct Cost {
        std::uint32_t triangles = 0, draws = 0;
    };
    Cost Costs() const { return Seen() ? cost : Cost{}; }    // of it in the screen's last picture

    // The picture of it hears at once of these, and looks at all else only now and then.
    void Moved() override;
    void Enabled() override;
    void Disabled() override;

protected:
    friend class Body;
    void LetGo();    // of the corners in its file
    mutable Asset<ModelFile> file;
    mutable std::string fileOf;    // the model that it was read for
    mutable std::vector<MaterialRef> materials;
    std::uint32_t materialChanges = 0;
    Cost cost;               // in the last picture that had it
    bool moved = true;       // since the picture last asked
    Body* body = nullptr;    // in the picture; none before its first one
};

}
