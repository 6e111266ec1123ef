#pragma once

#include "engine/maths/random.h"

#include <string>

/// What can happen to a file or packet on its way: cut, changed in places, parts repeated or lost, other numbers.
inline std::string Damaged(std::string text, Engine::Random& random)
{
    static constexpr std::string_view spice = "\0\xff\"{}[]:,-.e0987654321tfn\\ ", digits = "0123456789";
    static constexpr const char* numbers[] = {"-1", "0", "2147483647", "-2147483648", "1e999", "-1e99", "0.5", "99999999999"};
    for (int changes = random.Below(4) ? 1 : random.FromTo(2, 4); changes > 0 && !text.empty(); changes--) {
        const auto place = [&] { return std::size_t(random.Below(int(text.size()))); };
        const std::size_t at = place(), length = std::min(place() % 40 + 1, text.size() - at);
        const std::size_t number = text.find_first_of(digits, at), end = text.find_first_not_of(digits, number);
        switch (random.Below(8)) {
        case 0: text.resize(at); break;
        case 1: text[at] = spice[std::size_t(random.Below(int(spice.size())))]; break;
        case 2: text.erase(at, length); break;
        case 3: text.insert(place(), std::string(text, at, length)); break;
        default:
            if (number != text.npos) text.replace(number, end - number, numbers[random.Below(int(std::size(numbers)))]);
        }
    }
    return text;
}
