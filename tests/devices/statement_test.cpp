#include "game/devices/shell/statement.h"

#include <gtest/gtest.h>

using namespace KelboGame::Devices;

TEST(Statement, LetsPlayersSendWhatTheyHave)
{
    const std::string positive = "Enter a positive coin amount.", tooMuch = "Not enough coins.";
    const std::pair<const char*, std::string> cases[] = {{"250", ""},   {"1", ""},          {"251", tooMuch},  {"0", positive},
                                                         {"", positive}, {"-5", positive},  {"5x", positive},
                                                         {"99999999999", positive}};
    for (const auto& [typed, refusal] : cases) {
        const char* told = Statement::Refusal(typed, 250);
        EXPECT_EQ(told ? told : "", refusal) << typed;
    }
}

TEST(Statement, ShowsWhenAndHowMuch)
{
    EXPECT_EQ(Statement::Time({.time = "2024-01-31T12:34:56.1234567Z"}).substr(0, 2), "31");
    EXPECT_EQ(Statement::Time({.time = "yesterday"}), "");
    EXPECT_EQ(Statement::Amount({.amount = 250}), "+250");
    EXPECT_EQ(Statement::Amount({.amount = -250}), "-250");
}
