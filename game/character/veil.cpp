#include "game/character/veil.h"

#include <algorithm>

namespace KelboGame::Character {

void Veil::Cover(const std::vector<Engine::Render::Drawable*>& drawables)
{
    covers = true;
    std::erase_if(hidden, [&](const Hidden& one) {
        if (std::ranges::find(drawables, one.drawable.Get()) != drawables.end()) return false;
        if (one.drawable) one.drawable->hidden = one.before;
        return true;
    });
    for (Engine::Render::Drawable* drawable : drawables) {
        const auto same = [&](const Hidden& one) { return one.drawable.Get() == drawable; };
        if (std::ranges::any_of(hidden, same)) continue;
        hidden.push_back({drawable, drawable->hidden});
        drawable->hidden = true;
    }
}

}
