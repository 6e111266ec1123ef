#include "game/character/moment.h"

#include "engine/audio/mixer.h"
#include "tests/character/on_foot.h"

using namespace KelboGame::Character;
using Engine::Key;

TEST(Moment, AsksTheHubsThemselves)
{
    OnFoot world;
    Moment& moment = Moment::Of(world);
    bool open = false;
    Engine::Component& hub = world.Add<Engine::Render::Camera>();
    moment.Ask(hub, Busy::Phone, [&] { return open; });
    EXPECT_FALSE(moment.Is(AnyDevice));
    open = true;
    EXPECT_TRUE(moment.Is(AnyDevice));
    EXPECT_FALSE(moment.Is(AnyErrand | Busy::Loading));
    Engine::Destroy(hub);
    EXPECT_FALSE(moment.Is(AnyDevice));
    world.clock.scale = 0;
    EXPECT_TRUE(moment.Is(Busy::Stopped));
}

TEST(TakenOver, GivesBackWhatItFoundInWhateverOrderTheyEnd)
{
    const struct {
        const char* name;
        bool firstEndsFirst, readsBefore;
    } cases[] = {{"nested", false, true}, {"overlapping", true, true}, {"nothing to give", true, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        OnFoot world;
        world.input.readDevices = c.readsBefore;
        world.clock.scale = 0.5f;
        std::optional<TakenOver> menu, cutscene;
        menu.emplace(world.input, TakenOver::Everything);
        cutscene.emplace(world.input, TakenOver::Input | TakenOver::Camera);
        (c.firstEndsFirst ? menu : cutscene).reset();
        EXPECT_FALSE(world.input.readDevices || world.camera.IsEnabled());
        EXPECT_EQ(world.clock.scale, c.firstEndsFirst ? 0.5f : 0);
        (c.firstEndsFirst ? cutscene : menu).reset();
        EXPECT_EQ(world.input.readDevices, c.readsBefore);
        EXPECT_TRUE(world.camera.IsEnabled());
        EXPECT_EQ(world.clock.scale, 0.5f);
        EXPECT_FALSE(Engine::Audio::Mixer::Of(world).paused);
    }
}

TEST(Moment, ServesTheNearestOffer)
{
    OnFoot world;
    Moment& moment = Moment::Of(world);
    Engine::Component &car = world.Add<Engine::Render::Camera>(), &shop = world.Add<Engine::Render::Camera>();
    std::string done;
    const auto frame = [&](float toCar, float toShop) {
        world.Run(TestWorld::Frame);
        if (moment.Offers(shop, toShop)) done += "shop ";
        if (moment.Offers(car, toCar)) done += "car ";
    };
    frame(1, 2);
    world.Hold({Key::E});
    frame(1, 2);
    frame(1, 2);    // still held
    world.Hold({Key::E}, false);
    frame(3, 2);
    world.Hold({Key::PadWest});
    frame(3, 2);
    EXPECT_EQ(done, "car shop ");
}
