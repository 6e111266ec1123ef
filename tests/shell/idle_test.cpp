#include <cstdlib>
#include <new>

#include "engine/ui/groups.h"
#include "game/ui/device_ui.h"
#include "tests/ui/fixture/screen_world.h"

namespace {

thread_local int allocations;    // workers may still read something for an earlier test

}

[[gnu::noinline]] void* operator new(size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    ++allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept { std::free(memory); }

TEST(Screens, AllocateNothingWhileTheyOnlyMove)
{
    using namespace Engine::Ui;
    ScreenWorld world;
    KelboGame::DeviceUI kit(nullptr);
    Box& page = world.NewCanvas(Fit::Match(1536, 864, 1)).New("Page").Fill();
    Box& content = kit.Scroll(page, "List", {0, 0, 400, 400});
    for (int i = 0; i < 30; i++) kit.Button(kit.Row(content, "Row", 400, 60), "वाह, मज़ा आ गया!", {0, 0, 400, 60}, {});
    auto& list = *content.Outer()->Outer()->Get<ScrollView>();
    auto& line = kit.Text(page, "Beta, mera chashma kahin dikha tujhe?", {450, 0, 300, 80});
    auto& fade = page.Add<Fade>();
    auto& toggle = kit.Toggle(page, "Light", 450, 100, 300, false, {});

    const auto frames = [&](int count) {
        const int before = allocations;
        world.Next(count);
        return allocations - before;
    };
    const auto move = [&] {
        toggle.on = !toggle.on();
        list.SetPlace(0);
        list.Glide(2000);
        int count = 0;
        for (int i = 0; i < 120; i++) {
            line.visible = i / 3;
            fade.alpha = float(i + 1) / 120;
            page.scale = Engine::Vec2{1, 1} * (0.9f + float(i) / 1200);
            count += frames(1);
        }
        return count;
    };
    EXPECT_GT(move(), 0);    // the first time letters are drawn and buffers grow
    EXPECT_EQ(frames(60), 0);
    EXPECT_EQ(move(), 0);
}
