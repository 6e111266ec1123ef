#pragma once

#include "engine/render/drawable.h"

namespace KelboGame::Character {

/// Scale of his head for whoever looks out of it: it is one piece with his body, and the next pose gives it back.
inline constexpr float NoHead = 0.001f;

/// Hides drawings for a while. Several may hide the same ones and end in any order: each comes back as it was found when
/// the last one ends.
class Veil {
public:
    void Cover(const std::vector<Engine::Render::Drawable*>& drawables);    // these and no others
    void Lift()
    {
        Cover({});
        covers = false;
    }
    bool Covers() const { return covers; }    // even if there was nothing to hide

    template<class Visit> void Each(Visit visit) const
    {
        for (const auto& drawable : hidden)
            if (drawable) visit(*drawable);
    }

private:
    std::vector<Engine::Ref<Engine::Render::Drawable>> hidden;
    bool covers = false;
};

}
