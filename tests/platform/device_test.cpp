#include "engine/platform/device.h"
#include "tests/test_world.h"

using namespace Engine;
using Platform::Device;

TEST(Device, ItsStoreAnswersAsTold)
{
    using Store = Platform::Facts::Store;
    struct { const char* name; Store store; int newest; bool done, succeeded; int availability; } cases[] = {
        {"an update", Store::Answers, 120, true, true, 2}, {"none", Store::Answers, 100, true, true, 1},
        {"fails", Store::Fails, 120, true, false, 0}, {"silent", Store::Silent, 120, false, false, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TestWorld world;
        Device& device = Device::Of(world);
        EXPECT_THROW(device.AskStore(), std::runtime_error);    // a desktop has none
        device.android = true;
        device.installedVersion = 100;
        device.newestVersion = c.newest;
        device.store = c.store;
        const auto answer = device.AskStore();
        world.Step(0.1);
        EXPECT_FALSE(answer->done);
        world.Run(10);
        EXPECT_EQ(answer->done, c.done);
        EXPECT_EQ(answer->succeeded, c.succeeded);
        EXPECT_EQ(answer->availability, c.availability);
    }
}

TEST(Device, KnowsThisMachine)
{
    const Platform::Facts facts = Platform::FindFacts();
    EXPECT_GT(facts.memoryMb, 100);
    EXPECT_GT(facts.cores, 0);
    EXPECT_FALSE(facts.phone);
    TestWorld world;
    const Device::Memory memory = Device::Of(world).FreeMemory();
    EXPECT_GT(memory.available, memory.threshold);
    EXPECT_LT(memory.available, std::int64_t(facts.memoryMb + 1) << 20);
    EXPECT_FALSE(memory.low);
}
