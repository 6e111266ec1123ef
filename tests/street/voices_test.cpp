#include "game/street/voices/street_voice_bank.h"

#include <gtest/gtest.h>

using namespace KelboGame::Street;

TEST(StreetVoices, EverybodyKeepsHisVoice)
{
    StreetVoiceBank bank;
    EXPECT_EQ(bank.SelectProfile(7, true), 0) << "nobody has one";
    bank.profiles.resize(5);
    bank.profiles[1].feminine = bank.profiles[3].feminine = bank.profiles[4].feminine = true;
    EXPECT_EQ(bank.SelectProfile(0, true), 4) << "the third woman's";
    for (std::uint32_t who = 0; who < 50; who++) EXPECT_FALSE(bank.profiles[std::size_t(bank.SelectProfile(who, false))].feminine);
    EXPECT_FALSE(bank.Lines(5, StreetVoiceEvent::Blocked));
    EXPECT_FALSE(bank.Lines(0, StreetVoiceEvent::Varnok));
}
