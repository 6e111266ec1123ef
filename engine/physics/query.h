#pragma once

#include "engine/maths/rotation.h"

#include <concepts>
#include <cstdint>
#include <type_traits>

namespace Engine::Physics {

class Body;
class Collider;

/// What a query found, or nothing. Its pointers live for one call.
struct Hit {
    Collider* collider = nullptr;
    Body* body = nullptr;    // of that collider; none for ground and walls
    Vec3 point, normal;      // out of the collider, towards whoever asks
    float distance = 0;      // along the ray or the sweep
    float depth = 0;         // of what a sweep touches at its start

    explicit operator bool() const { return collider; }
};

/// What a query moves or holds somewhere: a ball, a capsule or a box.
struct Volume {
    Place place;
    Vec3 half;    // of the core, which the radius makes rounder and larger
    float radius = 0;

    static Volume Ball(Vec3 centre, float radius) { return {{centre, {}}, {}, radius}; }
    static Volume Capsule(Vec3 low, Vec3 high, float radius)    // the centres of its round ends
    {
        return {{(low + high) * 0.5f, FromTo(Up, high - low)}, {0, Distance(low, high) / 2, 0}, radius};
    }
    static Volume Box(const Place& place, Vec3 half) { return {place, half, 0}; }
};

/// Masks of object layers. Layer 2 is not seen, layer 5 belongs to the screens.
inline constexpr std::uint32_t AllLayers = ~0u, VisibleLayers = ~(1u << 2), WorldLayers = ~(1u << 2 | 1u << 5);

/// Any callable `bool(const Collider&)`. It is not kept: write it into the call.
class Filter {
public:
    Filter() = default;
    template<std::predicate<const Collider&> F>
    requires(!std::is_same_v<F, Filter>) Filter(const F& takes)
        : with(&takes),
          call([](const void* with, const Collider& c) -> bool { return (*static_cast<const F*>(with))(c); })
    {}
    bool Takes(const Collider& collider) const { return !call || call(with, collider); }

private:
    const void* with = nullptr;
    bool (*call)(const void*, const Collider&) = nullptr;
};

/// Whom a query asks: `{WorldLayers}`, `{AllLayers, true, [&](const Collider& c) { return &c != own; }}`.
struct Among {
    std::uint32_t layers;
    bool triggers = false;
    Filter filter = {};    // refuses before a place in the buffer is used
};

/// The shortest way out of an overlap; none when there is none.
struct WayOut {
    Vec3 direction;
    float depth = 0;

    explicit operator bool() const { return depth > 0; }
};

}
