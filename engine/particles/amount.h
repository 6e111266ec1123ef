#pragma once

#include "engine/maths/curve.h"

namespace Engine::Particles {

/// A straight line from key to key.
struct Ramp {
    struct Key {
        float time = 0, value = 0;

        FIELDS(Key, time, value)
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys;    // in order of time; none: 1

    FIELDS(Ramp, keys)
    bool operator==(const Ramp&) const = default;
    float At(float time) const
    {
        if (keys.empty()) return 1;
        const Span<Key> span(keys, time);
        return Lerp(span.from->value, span.to->value, span.share);
    }
};

/// A number that each particle draws for itself: one and the same, between two, on a curve, or between two curves.
struct Amount {
    float low = 0, high = 0;
    Curve lower, upper;    // over the emitter's round, 0 to 1; where they have keys they stand for the numbers
    float factor = 1;

    Amount(float always = 0) : low(always), high(always) {}
    Amount(float low, float high) : low(low), high(high) {}

    FIELDS(Amount, low, high, lower, upper, factor)

    float Low(float time) const { return factor * (lower.keys.empty() ? low : lower.At(time)); }
    float High(float time) const
    {
        return factor * (!upper.keys.empty() ? upper.At(time) : !lower.keys.empty() ? lower.At(time) : high);
    }
    float At(float time, float share) const
    {
        const float from = Low(time);
        return from + (High(time) - from) * share;
    }
    bool IsZero() const { return low == 0 && high == 0 && lower.keys.empty() && upper.keys.empty(); }
    float Peak() const    // the most that comes, 0 at least on curves
    {
        if (upper.keys.empty() && lower.keys.empty()) return factor * std::max(low, high);
        float most = 0;
        for (int i = 0; i <= 12; i++) most = std::max(most, High(float(i) / 12));
        return most;
    }
};

/// The same for three axes.
struct Amounts {
    Amount x, y, z;

    FIELDS(Amounts, x, y, z)
    Vec3 At(float time, Vec3 shares) const
    {
        return {x.At(time, shares.x), y.At(time, shares.y), z.At(time, shares.z)};
    }
};

}
