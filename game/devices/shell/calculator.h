#pragma once

#include <string>
#include <string_view>

namespace KelboGame::Devices {

/// Works strictly in the order of its keys: 2 + 3 * 4 is 20.
class Calculator {
public:
    const std::string& Display() const { return display; }    // a number, or "Error"
    void Press(std::string_view key);                         // "0" to "9", "." "+" "-" "*" "/" "=" "+/-" "%" "<" "C"

private:
    double Value() const;
    bool Typed() const;
    void TakeBack();
    void Write(char digit);
    void Reckon(char next);

    std::string display = "0";
    std::string stored;     // the left side of what is to be worked out; empty: none
    char sign = 0;          // behind it
    bool begins = false;    // a new number, with the next digit
};

}
