#include "engine/audio/mixer.h"
#include "engine/data/scene_file.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/fireworks/multi_shot_cake.h"
#include "game/festival/fireworks/particle_sounds.h"
#include "game/festival/fireworks/particle_speed_controller.h"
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
            for (const auto* sound : handle.object.AllBelow<Audio::Sound>()) Await(sound->clip);
            for (const auto* sound : handle.object.AllBelow<ParticleDeathSound>()) Await(sound->deathSound);
            world.Step(TestWorld::Frame);
        }
        EXPECT_TRUE(handle.IsPrepared()) << id;
        return handle;
    }
    static void Await(const Asset<Audio::Clip>& clip)
    {
        while (clip && clip->Now() == Audio::Clip::State::Loading) std::this_thread::yield();
    }
    int Particles() const
    {
        int count = 0;
        for (const Emitter* emitter : lawn.AllBelow<Emitter>()) count += emitter->Count();
        return count;
    }

    /// What displays tell of their shots, and of where these open.
    struct Ears final : Component {
        std::vector<std::pair<int, Vec3>> opened;
        int fired = 0;

        void Opened(int shot, Vec3 at) { opened.emplace_back(shot, at); }
        void Fired(int shot, Vec3, Vec3, float) { EXPECT_EQ(shot, fired++); }
    };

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
        ASSERT_TRUE(item && item->LoadEffect(world)) << "it needs an effect and a place in products(): "
                                                        "content/make/scenes/fireworks.py";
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

TEST_F(FireworksTest, FusesBurnAsLongAsTheirKind)
{
    struct {
        const char* id;
        float wanted, burns;
    } cases[] = {{"anar", 0.2f, 0.65f}, {"anar", 1.05f, 1.05f},    {"crackers", 5, 2},          {"24_rapid_chain", 5, 2},
                 {"skyshots", 0.2f, 3}, {"sky_cake_10", 0.2f, 3}, {"peacock_sweep", 0.2f, 3}, {"rockets", 0.2f, 0.65f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        auto& handle = Place(c.id, {.ignitionDelay = c.wanted});
        double burst = 0;
        handle.OnPayload = [&] { burst = world.clock.Now(); };
        const double lit = world.clock.Now();
        ASSERT_TRUE(handle.Ignite());
        world.Run(3.2);
        EXPECT_NEAR(burst - lit, c.burns, 2 * TestWorld::Frame);
        Destroy(handle.object);
    }
}

TEST_F(FireworksTest, WhatIsTakenAwayDuringTheFuseNeverBursts)
{
    auto& handle = Place("crackers");
    bool bursts = false;
    handle.OnPayload = [&] { bursts = true; };
    handle.Ignite();
    world.Run(0.5);
    Destroy(*handle.Root());
    EXPECT_TRUE(handle.IsFinished());
    world.Run(3);
    EXPECT_FALSE(bursts);
    EXPECT_EQ(handle.PayloadFrame(), -1);
}

TEST_F(FireworksTest, WhatCantBurnLeavesNothing)
{
    Object& stone = world.Create("Stone");
    const Object* anar = library->Find("anar")->LoadEffect(world);
    EXPECT_THROW(PurchasedFireworkHandle::Prepare(nullptr, lawn, {}, {}), std::invalid_argument);
    for (const float scale : {0.f, -1.f, NAN, INFINITY})
        EXPECT_THROW(PurchasedFireworkHandle::Prepare(anar, lawn, {}, {.worldScale = scale}), std::out_of_range);
    EXPECT_THROW(PurchasedFireworkHandle::Prepare(&stone, lawn, {}, {}), std::logic_error);
    EXPECT_TRUE(lawn.Children().empty());
}

TEST_F(FireworksTest, FountainsAndRocketsRiseAsHighAsTheyShould)
{
    struct {
        const char *id, *sparks;
        float wanted, rises, about;
    } cases[] = {{"anar", "Sparks", 0.5f, 0.6f, 0.25f},    {"anar", "Sparks", 2, 1.8f, 0.25f},
                 {"fountain_3", "Sparks", 5, 2.6f, 0.25f}, {"rockets", "Rocket_Launch", 0, 80, 1}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        auto& handle = Place(c.id, {.fountainHeight = c.wanted});
        const Emitter* sparks = handle.Root()->Child(c.sparks)->Get<Emitter>();
        const float from = sparks->object.Position().y;
        float highest = 0;
        handle.Ignite();
        world.Run(6, [&](double) {
            for (const auto& spark : sparks->All()) highest = std::max(highest, spark.position.y - from);
        });
        EXPECT_NEAR(highest, c.rises, c.about);
        Destroy(handle.object);
    }
}

TEST_F(FireworksTest, FallsSilentWithItsLastSparks)
{
    for (const char* id : {"anar", "spinner_2"}) {
        auto& handle = Place(id, {.fountainHeight = id == std::string("anar") ? 2.3f : 0});
        handle.Ignite();
        double last = 0, heard = 0;
        while (!handle.IsFinished()) {
            world.Step(1 / 30.);
            for (const Emitter* emitter : lawn.AllBelow<Emitter>())
                if (emitter->Count() && emitter->film && emitter->film->heat > 0) last = world.clock.Now();
            for (const auto* sound : lawn.AllBelow<Audio::Sound>())
                if (sound->Playing()) heard = world.clock.Now();
        }
        EXPECT_NEAR(heard, last, 1.5) << id;
        Destroy(handle.object);
    }
}

TEST_F(FireworksTest, ShellsOfACakeBurstWhereAndWhenTheyAreMeantTo)
{
    auto& handle = Place("sky_cake_10");
    auto& cake = *handle.Root()->Get<MultiShotCake>();
    const Vec3 first = cake.tubes[0]->Position();
    auto& ears = world.Add<Ears>();
    cake.ShellBurst.Add<&Ears::Opened>(ears);
    handle.Ignite();
    world.Run(3.5);
    ASSERT_EQ(cake.ShotsLaunched(), 1);
    EXPECT_LT(Distance(cake.Shells()[0].at, first + Vec3{-11, cake.burstHeight - 8, -2}), 0.01f);
    Vec3 last;
    world.Run(1.2, [&](double) {
        if (cake.BurstsTriggered() == 0 && cake.shells->Count()) last = cake.shells->All()[0].position;
    });
    EXPECT_EQ(cake.BurstsTriggered(), 1);
    EXPECT_LT(Distance(last, cake.Shells()[0].at), 1);
    EXPECT_EQ(ears.opened, (std::vector{std::pair{0, cake.Shells()[0].at}}));

    world.clock.scale = 0;
    world.Run(20);
    EXPECT_EQ(cake.ShotsLaunched(), 2);
    world.clock.scale = 1;
    world.Run(12);
    EXPECT_EQ(cake.BurstsTriggered(), 10);
}

TEST_F(FireworksTest, EveryFourthShellOfALargeCakeOnlySparkles)
{
    auto& handle = Place("sky_cake_50");
    const auto& cake = *handle.Root()->Get<MultiShotCake>();
    handle.Ignite();
    std::string patterns;
    int seen = 0;
    world.Run(12, [&](double) {
        if (cake.BurstsTriggered() > seen) seen++, patterns += std::to_string(cake.LastBurstPattern());
    });
    EXPECT_EQ(patterns.substr(0, 9), "012312032");
}

TEST_F(FireworksTest, EveryCometOfAPeacockOpensAndTwoShareTheirDetail)
{
    auto& handle = Place("peacock_mix");
    auto& other = Place("peacock_sweep");
    auto& peacock = *handle.Root()->Get<PeacockCake>();
    const Ref<PeacockCake> sweep(other.Root()->Get<PeacockCake>());
    EXPECT_EQ(PeacockCake::DetailDensity(), 1);
    auto& ears = world.Add<Ears>();
    peacock.ShotFired.Add<&Ears::Fired>(ears);
    peacock.TipOpened.Add<&Ears::Opened>(ears);
    handle.Ignite(), other.Ignite();
    world.Run(4);
    EXPECT_NEAR(PeacockCake::DetailDensity(), 0.71f, 0.01f);
    EXPECT_FALSE(peacock.Begin());
    int shots = 0, tips = 0, launches = 0, crackles = 0;
    while (!handle.IsFinished()) {
        shots = peacock.ShotsLaunched(), tips = peacock.TipsTriggered();
        launches = peacock.LaunchSounds(), crackles = peacock.CrackleSounds();
        if (sweep && sweep->ShotsLaunched() == 150) Destroy(other.object);
        world.Step(1 / 30.);
    }
    EXPECT_EQ(shots, 400);
    EXPECT_EQ(tips, 400);
    EXPECT_EQ(ears.fired, 400);
    std::ranges::sort(ears.opened, {}, [](const auto& tip) { return tip.first; });
    for (int i = 0; i < 400; i++) EXPECT_EQ(ears.opened.at(std::size_t(i)).first, i);
    EXPECT_GT(launches, crackles) << "which are farther apart";
    EXPECT_LT(launches, 400) << "volleys sound once";
    EXPECT_EQ(PeacockCake::DetailDensity(), 1);
}

TEST_F(FireworksTest, AChainHasAllItsCrackersBeforeItIsLitAndLosesThemOneByOne)
{
    auto& handle = Place("50_shots_chain");
    const Ref<ParticleSpeedController> chain(handle.Root()->Get<ParticleSpeedController>());
    const Emitter& crackers = *chain->particleSystem1;
    EXPECT_EQ(crackers.Count(), 50);
    world.Run(2);
    EXPECT_EQ(crackers.Count(), 50);
    EXPECT_EQ(chain->Burnt(), 0);
    handle.Ignite();
    int before = 50;
    world.Run(7, [&](double) {
        EXPECT_LE(before - crackers.Count(), 1);
        before = crackers.Count();
    });
    EXPECT_EQ(before, 0);
    EXPECT_FALSE(chain->IgniteFromGame());
}

TEST(ParticleLimit, FollowsTheMemory)
{
    EXPECT_EQ(PurchasedFireworkHandle::ParticleLimitFor(6500), 384);
    EXPECT_EQ(PurchasedFireworkHandle::ParticleLimitFor(6501), 768);
}
