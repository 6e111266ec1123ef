#pragma once

#include "engine/render/drawable.h"

namespace KelboGame::Character {

/// Hides drawings for a while. Others hide parts of a body too, and must find them as they left them.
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
        for (const Hidden& one : hidden)
            if (one.drawable) visit(*one.drawable);
    }

private:
    struct Hidden {
        Engine::Ref<Engine::Render::Drawable> drawable;
        bool before;
    };
    std::vector<Hidden> hidden;
    bool covers = false;
};

}
