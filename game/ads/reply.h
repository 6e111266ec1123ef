#pragma once

#include "engine/core/world.h"

#include <memory>
#include <optional>

namespace KelboGame::Ads {

/// What a service answers, on any thread, late, twice or never. The first answer counts, and is read on the main
/// thread. Whoever has given up waiting never hears of it.
template<class T> class Reply {
public:
    explicit Reply(Engine::World& world) : world(&world), told(std::make_shared<std::optional<T>>()) {}

    auto Taker() const    // for the service
    {
        return [world = world, told = told](const T& answer) {
            world->Post([told, answer] {
                if (!*told) *told = answer;
            });
        };
    }
    bool Came() const { return told->has_value(); }
    const T& operator*() const { return **told; }

private:
    Engine::World* world;
    std::shared_ptr<std::optional<T>> told;
};

}
