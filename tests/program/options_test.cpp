#include "game/program/options.h"

#include <gtest/gtest.h>

using namespace KelboGame;

TEST(Options, AreRead)
{
    Engine::Platform::Facts machine;
    machine.memoryMb = 16000;
    machine.cores = 8;
    const Options options = ReadOptions({"--size", "2400x1080", "--notch", "80", "--phone", "--memory", "4096", "--gpu",
                                         "Adreno (TM) 610", "--store", "silent", "--hour", "17.5", "--fixed"}, machine);
    EXPECT_EQ(options.size, (Engine::Vec2{2400, 1080}));
    EXPECT_EQ(options.notch, 80);
    EXPECT_TRUE(options.device.phone && options.device.android && !options.device.development);
    EXPECT_EQ(options.device.memoryMb, 4096);
    EXPECT_EQ(options.device.cores, 8);    // what isn't told stays the machine's
    EXPECT_EQ(options.device.gpu, "Adreno (TM) 610");
    EXPECT_EQ(options.device.store, Engine::Platform::Facts::Store::Silent);
    EXPECT_EQ(options.hour, 17.5f);
    EXPECT_TRUE(options.fixed);
}

TEST(Options, SayWhatIsWrong)
{
    struct { std::vector<std::string> words; const char* told; } cases[] = {
        {{"--sized"}, "--sized"}, {{"--hour"}, "--hour needs"}, {{"--hour", "noon"}, "noon"}, {{"--hour", "25"}, "25"},
        {{"--size", "large"}, "1280x720"}, {{"--store", "shut"}, "silent"}, {{"--speed", "0"}, "--speed"},
        {{"--seed", "-1"}, "-1"}};
    for (const auto& c : cases) {
        try {
            ReadOptions(c.words, {});
            ADD_FAILURE() << c.words[0];
        } catch (const BadOption& e) {
            EXPECT_NE(std::string(e.what()).find(c.told), std::string::npos) << e.what();
        }
    }
}
