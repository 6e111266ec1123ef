#pragma once

#include "engine/render/drawable.h"

namespace KelboGame::Character {

/// Hides drawings for a while. Others hide parts of a body too, and must find them as they left them.
class Veil {
public:
    void Cover(const std::vector<Engine::Render::Drawable*>& drawables);    // these and no others
    void Lift() { Cover({}); }
    bool Covers() const { return !hidden.empty(); }

private:
    struct Hidden {
        Engine::Ref<Engine::Render::Drawable> drawable;
        bool before;
    };
    std::vector<Hidden> hidden;
};

}
