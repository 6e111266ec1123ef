#include "game/character/veil.h"

#include "engine/core/world.h"

#include <algorithm>

namespace KelboGame::Character {

using Engine::Ref;
using Engine::Render::Drawable;

namespace {

/// All that somebody hides.
struct Veiled final : Engine::System {
    struct One {
        Ref<Drawable> drawable;
        int veils;
        bool before;
    };
    std::vector<One> all;

    One* Find(const Drawable& drawable)
    {
        const auto found = std::ranges::find_if(all, [&](const One& one) { return one.drawable.Get() == &drawable; });
        return found == all.end() ? nullptr : &*found;
    }
    void Hide(Drawable& drawable)
    {
        std::erase_if(all, [](const One& one) { return !one.drawable; });
        if (One* known = Find(drawable)) known->veils++;
        else all.push_back({drawable, 1, drawable.hidden});
        drawable.hidden = true;
    }
    void Free(Drawable& drawable)
    {
        One* known = Find(drawable);
        if (!known || --known->veils > 0) return;
        drawable.hidden = known->before;
        all.erase(all.begin() + (known - all.data()));
    }
};

}

void Veil::Cover(const std::vector<Drawable*>& drawables)
{
    covers = true;
    std::erase_if(hidden, [&](const Ref<Drawable>& one) {
        if (std::ranges::find(drawables, one.Get()) != drawables.end()) return false;
        if (auto* veiled = one ? one->world.Made<Veiled>() : nullptr) veiled->Free(*one);
        return true;
    });
    for (Drawable* drawable : drawables) {
        const auto same = [&](const Ref<Drawable>& one) { return one.Get() == drawable; };
        if (std::ranges::any_of(hidden, same)) continue;
        hidden.emplace_back(*drawable);
        drawable->world.Use<Veiled>().Hide(*drawable);
    }
}

}
