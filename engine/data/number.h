#pragma once

#include <charconv>
#include <cstdlib>
#include <string>

namespace Engine {

/// As std::from_chars. The phones' library has that for whole numbers alone: there a fraction beyond all others reads as
/// infinite, and one too small as 0.
template<class T> std::from_chars_result ReadNumber(std::string_view text, T& value)
{
    if constexpr (requires { std::from_chars(text.data(), text.data(), value); }) {
        return std::from_chars(text.data(), text.data() + text.size(), value);
    } else {
        const std::string ended(text);
        char* end = nullptr;
        const T read =
            sizeof value == sizeof(float) ? std::strtof(ended.c_str(), &end) : std::strtod(ended.c_str(), &end);
        if (end == ended.c_str()) return {text.data(), std::errc::invalid_argument};
        value = read;
        return {text.data() + (end - ended.c_str()), std::errc()};
    }
}

}
