#include "engine/data/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <optional>
#include <stdexcept>
#include <unicode/brkiter.h>
#include <unicode/locid.h>
#include <unicode/numberformatter.h>
#include <unicode/unistr.h>

namespace Engine::Text {

namespace {

/// Rounds the digits that a person would write, not the binary value behind them.
template<class T> std::string Round(T value, int places, bool trim)
{
    if (!std::isfinite(value)) return "?";
    char digits[400];    // the longest double has 309 before the point
    std::string text(digits, std::to_chars(digits, std::end(digits), std::fabs(value), std::chars_format::fixed).ptr);
    std::size_t point = std::min(text.find('.'), text.size());
    if (point == text.size()) text += '.';
    text.resize(std::max(text.size(), point + std::size_t(places) + 2), '0');
    const bool up = text[point + std::size_t(places) + 1] >= '5';
    text.resize(point + std::size_t(places) + 1);
    if (up) {
        text.insert(0, 1, '0');
        std::size_t digit = text.size() - 1;
        for (; text[digit] == '9' || text[digit] == '.'; digit--)
            if (text[digit] == '9') text[digit] = '0';
        text[digit]++;
        if (text[0] == '0') text.erase(0, 1);
    }
    if (trim) text.erase(text.find_last_not_of('0') + 1);
    if (text.back() == '.') text.pop_back();
    return value < 0 && text.find_first_not_of("0.") != text.npos ? "-" + text : text;
}

icu::UnicodeString Wide(std::string_view text)
{
    return icu::UnicodeString::fromUTF8({text.data(), std::int32_t(text.size())});
}

std::string Narrow(const icu::UnicodeString& text)
{
    std::string narrow;
    return text.toUTF8String(narrow);
}

/// A broken sequence comes as one character below 0.
template<class Visit> void EachCharacter(std::string_view text, Visit&& visit)
{
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(text.data());
    for (std::size_t at = 0; at < text.size();) {
        UChar32 character;
        U8_NEXT(bytes, at, text.size(), character);
        if (!visit(character, at)) return;
    }
}

/// Opening ICU's rules takes longer than a whole page of text: each kind is opened once.
class Splitter {
public:
    using Open = icu::BreakIterator*(const icu::Locale&, UErrorCode&);

    explicit Splitter(Open* open)
    {
        UErrorCode error = U_ZERO_ERROR;
        rules.reset(open(icu::Locale::getRoot(), error));
        if (U_FAILURE(error)) throw std::runtime_error("Text rules are missing: " + std::string(u_errorName(error)));
    }
    ~Splitter() { utext_close(&text); }

    icu::BreakIterator& Over(std::string_view bytes)
    {
        UErrorCode error = U_ZERO_ERROR;
        utext_openUTF8(&text, bytes.data(), std::int64_t(bytes.size()), &error);
        rules->setText(&text, error);
        rules->first();
        return *rules;
    }

private:
    std::unique_ptr<icu::BreakIterator> rules;
    UText text = UTEXT_INITIALIZER;
};

}

std::string Decimal(float value, int places, bool trim) { return Round(value, places, trim); }
std::string Decimal(double value, int places, bool trim) { return Round(value, places, trim); }

std::string Short(double value)
{
    char digits[32];
    std::string text(digits, std::to_chars(digits, std::end(digits), value, std::chars_format::general, 10).ptr);
    std::replace(text.begin(), text.end(), 'e', 'E');
    return text;
}

std::string Grouped(std::int64_t value)
{
    using namespace icu::number;
    static thread_local icu::Locale language;
    static thread_local std::optional<LocalizedNumberFormatter> numbers;    // making one takes 0.1 ms
    UErrorCode error = U_ZERO_ERROR;
    if (!numbers || language != icu::Locale::getDefault()) {
        language = icu::Locale::getDefault();
        const bool none = language == icu::Locale("en_US_POSIX");    // the machine has no language, nor separators
        const bool leftwards = language.isRightToLeft();             // our fonts lack some of its separators
        icu::Locale shown = none || leftwards ? icu::Locale::getEnglish() : language;
        shown.setKeywordValue("numbers", "latn", error);    // our fonts lack the digits of Bengali or Arabic
        numbers = NumberFormatter::withLocale(shown);
    }
    const std::string sign = value < 0 ? "-" : "";    // and some languages' minus
    return sign + Narrow(numbers->formatInt(std::abs(value), error).toString(error));
}

std::size_t Length(std::string_view text)
{
    std::size_t length = 0;
    EachCharacter(text, [&](UChar32 character, std::size_t) { return length += character > 0xffff ? 2 : 1, true; });
    return length;
}

std::string_view Cut(std::string_view text, std::size_t length)
{
    std::size_t end = 0, units = 0;
    EachCharacter(text, [&](UChar32 character, std::size_t next) {
        units += character > 0xffff ? 2 : 1;
        if (units <= length) end = next;
        return units < length;
    });
    return text.substr(0, end);
}

std::string_view Trimmed(std::string_view text)
{
    std::size_t first = text.size(), last = 0, start = 0;
    EachCharacter(text, [&](UChar32 character, std::size_t next) {
        if (character < 0 || !u_isUWhiteSpace(character)) first = std::min(first, start), last = next;
        start = next;
        return true;
    });
    return text.substr(first, std::max(last, first) - first);
}

std::string Upper(std::string_view text) { return Narrow(Wide(text).toUpper(icu::Locale::getRoot())); }
std::string Lower(std::string_view text) { return Narrow(Wide(text).toLower(icu::Locale::getRoot())); }

std::vector<std::size_t> Breaks(std::string_view text, Between what)
{
    static Splitter characters(icu::BreakIterator::createCharacterInstance);
    static Splitter lines(icu::BreakIterator::createLineInstance);
    std::vector<std::size_t> found;
    if (text.empty()) return found;
    auto& at = (what == Between::Characters ? characters : lines).Over(text);
    while (at.next() != icu::BreakIterator::DONE) found.push_back(std::size_t(at.current()));
    return found;
}

bool IsWhole(std::string_view text)
{
    bool whole = true;
    EachCharacter(text, [&](UChar32 character, std::size_t) { return whole = character >= 0; });
    return whole;
}

std::string Mended(std::string_view text) { return Narrow(Wide(text)); }

void SetLanguage(const char* language)
{
    UErrorCode error = U_ZERO_ERROR;
    icu::Locale::setDefault(icu::Locale(language), error);
}

}
