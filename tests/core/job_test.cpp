#include "engine/core/job.h"
#include "tests/test_world.h"

#include <atomic>

using namespace Engine;

namespace {

class Baker final : public Component {
public:
    int loaves = 0;
    Sequence Bake(int count)
    {
        const Job<int> job = Background([count] { return count * 2; });
        co_await job;
        loaves = job.Wait();
    }
};

}

TEST(Job, GivesBackItsResultOrItsFault)
{
    const Job<std::string> good = Background([] { return std::string("bread"); });
    const Job<int> bad = Background([]() -> int { throw std::runtime_error("burnt"); });
    EXPECT_EQ(good.Wait(), "bread");
    EXPECT_TRUE(good.Done());
    EXPECT_THROW(bad.Wait(), std::runtime_error);

    std::atomic<int> sum = 0;
    std::vector<Job<void>> many;
    for (int i = 1; i <= 1000; i++) many.push_back(Background([&sum, i] { sum += i; }));
    for (const Job<void>& job : many) job.Wait();
    EXPECT_EQ(sum, 500'500);
}

TEST(Job, KeepsNothingOfItsWork)
{
    std::weak_ptr<int> flour;
    const auto bake = [&] {
        const auto sack = std::make_shared<int>(3);
        flour = sack;
        return Background([sack] { return *sack; });
    };
    const Job<int> job = bake();
    EXPECT_EQ(job.Wait(), 3);
    EXPECT_TRUE(flour.expired());
}

TEST(Job, IsAwaited)
{
    TestWorld world;
    auto& baker = world.Add<Baker>();
    baker.Start(baker.Bake(21));
    for (int frame = 0; frame < 100'000 && !baker.loaves; frame++) world.Step(0.001);
    EXPECT_EQ(baker.loaves, 42);

    const Restore atOnce(Jobs::atOnce, true);
    baker.Start(baker.Bake(4));
    EXPECT_EQ(baker.loaves, 8) << "in the calling line";
}
