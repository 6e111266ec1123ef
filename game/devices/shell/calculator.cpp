#include "game/devices/shell/calculator.h"

#include "engine/data/number.h"
#include "engine/data/text.h"

#include <cmath>
#include <optional>

namespace KelboGame::Devices {

namespace {

constexpr std::size_t MostTyped = 13;    // characters

std::optional<double> Number(const std::string& text)
{
    double value;
    const auto [end, error] = Engine::ReadNumber(text, value);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::string Shown(double value)
{
    return std::isfinite(value) ? Engine::Text::Short(value + 0.) : "Error";    // + 0: else there is a "-0"
}

}

void Calculator::Press(std::string_view key)
{
    if (key == "C") *this = {};
    else if (key == "+/-") display = Shown(-Value());
    else if (key == "%") display = Shown(Value() / 100);
    else if (key == "<") TakeBack();
    else if (key == "." || (key >= "0" && key <= "9")) Write(key[0]);
    else Reckon(key[0]);
}

double Calculator::Value() const { return Number(display).value_or(0); }

/// "Error" and 1E+10 were never typed, so nothing can be added to them or taken from them.
bool Calculator::Typed() const { return display.find('E') == display.npos; }

void Calculator::TakeBack()
{
    if (Typed()) display.pop_back();
    if (!Typed() || display.empty() || display == "-" || display == "-0") display = "0";
}

void Calculator::Write(char digit)
{
    if (begins || !Typed()) display = "0";
    begins = false;
    if (display.size() >= MostTyped || (digit == '.' && display.find('.') != display.npos)) return;
    if (display == "0" && digit != '.') display.clear();
    display += digit;
}

void Calculator::Reckon(char next)
{
    if (const auto left = Number(stored); left && !begins) {
        const double right = Value();
        display = Shown(sign == '+'   ? *left + right
                        : sign == '-' ? *left - right
                        : sign == '*' ? *left * right
                                      : *left / right);
    }
    stored = next == '=' ? "" : display;
    sign = next;
    begins = true;
}

}
