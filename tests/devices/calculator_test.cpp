#include "game/devices/shell/calculator.h"

#include <gtest/gtest.h>
#include <sstream>

using KelboGame::Devices::Calculator;

TEST(Calculator, ShowsWhatItsKeysMean)
{
    struct { const char *name, *keys, *shown; } cases[] = {
        {"left to right", "2 + 3 * 4 =", "20"},
        {"each sign ends the sum before it", "2 + 3 *", "5"},
        {"ten digits", "1 / 3 =", "0.3333333333"},
        {"no division by zero", "2 / 0 =", "Error"},
        {"an error gives way to a number", "2 / 0 = 7", "7"},
        {"and is no number itself", "2 / 0 + 3 =", "3"},
        {"the last sign counts", "6 + - 2 =", "4"},
        {"= ends a sum", "2 + 3 = 4", "4"},
        {"one point", ". 5 . 5", "0.55"},
        {"a point begins a number", "2 + 3 = .", "0."},
        {"no zeros in front", "0 0 7", "7"},
        {"at most 13 characters", "1 2 3 4 5 6 7 8 9 0 1 2 3 4", "1234567890123"},
        {"a sign in the middle", "5 +/- 3", "-53"},
        {"no nothing below zero", "0 +/- 5", "5"},
        {"a share goes on", "5 0 % 2", "0.52"},
        {"takes back", "1 2 <", "1"},
        {"down to zero", "7 <", "0"},
        {"no lone minus", "5 +/- <", "0"},
        {"nor half an error", "2 / 0 = <", "0"},
        {"nor half a power", "9 9 9 9 9 9 9 * 9 9 9 9 9 9 9 = <", "0"},
        {"C forgets", "2 + 3 C 4 =", "4"}};
    for (const auto& c : cases) {
        Calculator calculator;
        std::istringstream keys(c.keys);
        for (std::string key; keys >> key;) calculator.Press(key);
        EXPECT_EQ(calculator.Display(), c.shown) << c.name;
    }
}

TEST(Calculator, KnowsItsLimits)
{
    Calculator calculator;
    for (const char* key : {"9", "9", "9", "9", "9", "9", "9", "9", "9", "*"}) calculator.Press(key);
    for (int i = 0; i < 25; i++) {    // a thousand billion each time
        calculator.Press("1");
        for (int k = 0; k < 12; k++) calculator.Press("0");
        calculator.Press("*");
    }
    EXPECT_EQ(calculator.Display(), "Error");
}
