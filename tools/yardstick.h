#pragma once

#include "engine/core/marker.h"

#include <cstdint>

/// Milliseconds of a fixed amount of arithmetic, so that figures of different machines and hours can be compared.
inline double Yardstick()
{
    const Engine::Restore work(Engine::Marker::onlyWork, true);
    [[maybe_unused]] volatile std::uint64_t result = 0;
    double best = 1e9;    // the others were disturbed by the machine's neighbours
    for (int i = 0; i < 20; i++) {
        const double began = Engine::Marker::Now();
        std::uint64_t bits = 1;
        for (int k = 0; k < 1000000; k++) bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9 + 1;
        result = bits;
        best = std::min(best, Engine::Marker::Now() - began);
    }
    return best;
}
