#include "engine/data/letters.h"

#include <stdexcept>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>

namespace Engine::Letters {

namespace {

const icu::Normalizer2& Rules(Form form)
{
    UErrorCode error = U_ZERO_ERROR;
    const icu::Normalizer2* rules = form == Form::Composed ? icu::Normalizer2::getNFCInstance(error)
                                    : form == Form::Plain  ? icu::Normalizer2::getNFKCInstance(error)
                                                           : icu::Normalizer2::getNFKDInstance(error);
    if (U_FAILURE(error)) throw std::runtime_error("Text rules are missing: " + std::string(u_errorName(error)));
    return *rules;
}

}

std::u16string Wide(std::string_view text, Form form)
{
    UErrorCode error = U_ZERO_ERROR;
    const icu::UnicodeString wide =
        Rules(form).normalize(icu::UnicodeString::fromUTF8({text.data(), std::int32_t(text.size())}), error);
    return {wide.getBuffer(), std::size_t(wide.length())};
}

std::string Narrow(std::u16string_view letters)
{
    std::string narrow;
    return icu::UnicodeString(false, letters.data(), std::int32_t(letters.size())).toUTF8String(narrow);
}

Kind KindOf(char16_t letter)
{
    switch (u_charType(letter)) {
    case U_UPPERCASE_LETTER:
    case U_LOWERCASE_LETTER:
    case U_TITLECASE_LETTER:
    case U_MODIFIER_LETTER:
    case U_OTHER_LETTER: return Kind::Letter;
    case U_DECIMAL_DIGIT_NUMBER: return Kind::Digit;
    case U_NON_SPACING_MARK: return Kind::Mark;
    case U_COMBINING_SPACING_MARK: return Kind::WideMark;
    case U_FORMAT_CHAR: return Kind::Format;
    default: return Kind::Other;
    }
}

char16_t Lower(char16_t letter)
{
    const UChar32 lower = u_tolower(letter);
    return lower > 0xffff ? letter : char16_t(lower);
}

}
