#pragma once

#include "engine/maths/random.h"

#include <string>

/// What can happen to a file or packet on its way: cut, changed in places, parts repeated or swapped.
inline std::string Damaged(std::string text, Engine::Random& random)
{
    static constexpr std::string_view spice = "\0\xff\"{}[]:,-.e0987654321tfn\\ ";
    for (int changes = int(random.FromTo(1, 4)); changes > 0 && !text.empty(); changes--) {
        const auto place = [&] { return std::size_t(random.Below(int(text.size()))); };
        const std::size_t at = place(), length = std::min(place() % 40 + 1, text.size() - at);
        switch (random.Below(5)) {
        case 0: text.resize(at); break;
        case 1: text[at] = spice[std::size_t(random.Below(int(spice.size())))]; break;
        case 2: text.erase(at, length); break;
        case 3: text.insert(place(), std::string(text, at, length)); break;
        case 4: text.replace(at, length, std::string(std::size_t(random.Below(30)), '9')); break;
        }
    }
    return text;
}
