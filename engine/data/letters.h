#pragma once

#include <cstdint>
#include <string>
#include <string_view>

/// Texts letter by letter, for whoever compares words. Letters are UTF-16 units.
namespace Engine::Letters {

enum class Form {
    Composed,    // a letter and its marks are one letter where there is such a one
    Plain,       // so, and letters that only look different are the same: "ﬁ" is "fi"
    Apart        // so, but each mark stands behind its letter
};
std::u16string Wide(std::string_view text, Form form);    // broken UTF-8 becomes U+FFFD
std::string Narrow(std::u16string_view letters);

enum class Kind : std::uint8_t { Letter, Digit, Mark, WideMark, Format, Other };    // wide marks take room of their own
Kind KindOf(char16_t letter);

char16_t Lower(char16_t letter);    // the same in every language

}
