#include "engine/audio/mixer.h"
#include "engine/data/scene_file.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/fireworks/multi_shot_cake.h"
#include "game/festival/fireworks/peacock_cake.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Festival;
using Particles::Emitter;

namespace {

/// A lawn with nothing on it, and the game's own crackers.
class FireworksTest : public testing::Test {
protected:
    FireworksTest() { library = Load<ImportedFireworkLibrary>("Festival/FireworkLibrary"); }

    PurchasedFireworkHandle& Place(const std::string& id, const PurchasedFireworkHandle::Setting& setting = {})
    {
        const auto* item = library->Find(id);
        auto& handle = PurchasedFireworkHandle::Prepare(item->LoadEffect(world), lawn, {}, setting);
        for (int i = 0; i < 600 && !handle.IsPrepared(); i++) {
            for (const auto* sound : handle.object.AllBelow<Audio::Sound>())
                while (sound->clip->Now() == Audio::Clip::State::Loading) std::this_thread::yield();
            world.Step(TestWorld::Frame);
        }
        EXPECT_TRUE(handle.IsPrepared()) << id;
        return handle;
    }
    int Particles() const
    {
        int count = 0;
        for (const Emitter* emitter : lawn.AllBelow<Emitter>()) count += emitter->Count();
        return count;
    }

    TestWorld world{std::make_shared<SceneFiles>(MADE)};
    Object& lawn = world.Create("Lawn");
    Asset<ImportedFireworkLibrary> library;
};

}

TEST_F(FireworksTest, EverythingOnSaleBurnsAndEnds)
{
    for (const CrackerProduct* product : CrackerCatalog::SaleProducts()) {
        SCOPED_TRACE(product->Id);
        const auto* item = library->Find(product->Id);
        ASSERT_TRUE(item && item->LoadEffect(world));
        EXPECT_GE(item->thumbnail, 0);
        EXPECT_EQ(item->LoadEffect(world)->name, product->PrefabName);

        auto& handle = Place(product->Id, {.fountainHeight = product->Category == CrackerCategory::Fountains ? 2.3f : 0});
        EXPECT_FALSE(handle.Root()->AllBelow<Render::Visible>().empty());
        bool bursts = false;
        handle.OnPayload = [&] { bursts = true; };
        ASSERT_TRUE(handle.Ignite());
        EXPECT_FALSE(handle.Ignite());
        int most = 0;
        double seconds = 0;
        for (; seconds < 160 && !handle.IsFinished(); seconds += 1 / 30.) {
            world.Step(1 / 30.);
            if (bursts) most = std::max(most, Particles());
        }
        EXPECT_TRUE(bursts);
        EXPECT_GT(most, 20);
        EXPECT_LT(most, 2500);
        EXPECT_LT(seconds, 150) << "it is cut off";
        Destroy(handle.object);
        world.Step(TestWorld::Frame);
        EXPECT_TRUE(world.log.empty()) << world.log.front();
        world.log.clear();
    }
}
