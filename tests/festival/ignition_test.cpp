#include "game/festival/ignition/firework_preview_player.h"
#include "game/festival/ignition/held_lighter.h"
#include "game/festival/ignition/tavren_ignition_cinematic.h"
#include "tests/character/in_person.h"

using namespace Engine;
using namespace KelboGame::Festival;

namespace {

/// He stands before a firework, the lighter in his hand.
class AtTheFuse : public InPerson {
public:
    explicit AtTheFuse(float height = 0.1f) : fuse{0.12f, height, 0.35f}
    {
        Object& lighter = Create("Lighter", &model);
        Object& flame = Create("Flame", &lighter);
        scene.lighter = lighter.Add<HeldLighter>();
        scene.lighter->flame = flame.Add<Particles::Line>();
        scene.lighter->shine = flame.Add<Render::Light>();
        lighter.SetActive(false);
        Appear();
        Run(1);
        scene.PreparationActive = true;
        Run(0.2);
    }
    bool Begin(int variant = 0)
    {
        return scene.Begin(
            fuse, variant, [this] { litAt = clock.Unscaled() - began; },
            [this](bool burns) { ended = clock.Unscaled() - began, lit = burns; });
    }
    void Light(double seconds)
    {
        began = clock.Unscaled();
        ASSERT_TRUE(Begin());
        Run(seconds);
    }

    TavrenIgnitionCinematic& scene = model.Add<TavrenIgnitionCinematic>();
    const Vec3 fuse;
    double began = 0, litAt = 0, ended = 0;
    std::optional<bool> lit;
};

}

TEST(TavrenIgnitionCinematic, BringsTheFlameToFusesOfAnyHeight)
{
    for (const float height : {0.02f, 0.1f, 0.3f, 0.5f, 0.7f}) {
        SCOPED_TRACE(height);
        AtTheFuse world(height);
        world.Light(2.1);
        EXPECT_LT(world.scene.IgnitionContactError(), 0.005f);
        EXPECT_NEAR(world.litAt, 1.88, 0.03);
        EXPECT_NEAR(world.ended, 2, 0.03);
        EXPECT_EQ(world.lit, true);
        EXPECT_FALSE(world.scene.lighter->flame->object.InPlay());
        EXPECT_LT(world.man.Position().z, -0.3f) << "he has stepped back";
    }
}

/// One foot steps back, he kneels on it, and then the other one follows.
TEST(TavrenIgnitionCinematic, StandsOnHisFeetWhileHeStepsBack)
{
    const struct {
        Animation::Role foot;
        double from, to;
    } stands[] = {{Animation::Role::LeftToes, 0, 1.3}, {Animation::Role::RightToes, 0.5, 2.5}, {Animation::Role::LeftToes, 1.75, 2.5}};
    for (const auto& s : stands) {
        SCOPED_TRACE(s.from);
        AtTheFuse world;
        std::optional<Vec3> stood;
        ASSERT_TRUE(world.Begin());
        world.Run(2.6, [&](double t) {
            if (t < s.from || t > s.to) return;
            const Vec3 now = world.figure.Bone(s.foot)->Position();
            if (!stood) stood = now;
            EXPECT_LT(Distance(now, *stood), 0.03f) << t;
        });
    }
}

TEST(TavrenIgnitionCinematic, TellsWhetherTheFuseBurnsWhenItIsInterrupted)
{
    const struct {
        double after;
        bool burns;
    } cases[] = {{1, false}, {1.92, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.after);
        AtTheFuse world;
        const Place eye = world.eye.WorldPlace();
        world.Light(c.after);
        EXPECT_FALSE(world.Begin()) << "one at a time";
        EXPECT_FALSE(world.camera.IsEnabled());
        world.Pause(true);
        EXPECT_EQ(world.lit, c.burns);
        EXPECT_TRUE(world.camera.IsEnabled());
        EXPECT_LT(Distance(world.eye.Position(), eye.position), 0.001f);
        world.Pause(false);
        world.Run(0.5);
        EXPECT_EQ(world.figure.Now().state, "Idle");
        EXPECT_TRUE(world.Begin()) << "and again";
    }
}

TEST(TavrenIgnitionCinematic, SkipsNothingInALongFrame)
{
    for (const double after : {0., 0.6, 0.8, 0.95, 1.7}) {
        SCOPED_TRACE(after);
        AtTheFuse world;
        ASSERT_TRUE(world.Begin());
        world.Run(after);
        world.Step(3);
        EXPECT_EQ(world.lit, std::nullopt);
        world.Run(2);
        EXPECT_EQ(world.lit, true);
        EXPECT_LT(world.scene.IgnitionContactError(), 0.02f);
    }
}

TEST(TavrenIgnitionCinematic, BeginsOnceHeStandsThere)
{
    AtTheFuse world;
    world.scene.PreparationActive = false;
    EXPECT_FALSE(world.Begin());
    world.scene.PreparationActive = true;
    world.figure.Fade("Walk", 0.1f);
    EXPECT_FALSE(world.Begin());
    EXPECT_EQ(world.lit, std::nullopt);
}

TEST(TavrenIgnitionCinematic, LastsAsLongAsAllowed)
{
    const struct {
        float wanted;
        double lasts;
    } cases[] = {{5, 2}, {1, 1.8}, {NAN, 2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.wanted);
        AtTheFuse world;
        world.scene.Duration = c.wanted;
        world.Light(2.1);
        EXPECT_NEAR(world.ended, c.lasts, 0.03);
    }
}

namespace {

class Led : public InPerson {
public:
    Led()
    {
        Appear();
        Run(0.5);
    }
    FireworkPreviewPlayer& player = man.Add<FireworkPreviewPlayer>();
};

}

TEST(FireworkPreviewPlayer, GivesBackTheInputAsItFoundIt)
{
    for (const bool before : {true, false}) {
        SCOPED_TRACE(before);
        Led world;
        world.input.readDevices = before;
        world.player.SetInputLocked(true);
        world.player.SetInputLocked(true);
        world.player.AllowCameraLook(true);
        EXPECT_FALSE(world.input.readDevices);
        EXPECT_EQ(world.input.CanLook(), before);
        world.player.SetEnabled(false);
        EXPECT_EQ(world.input.readDevices, before);
        EXPECT_FALSE(world.input.AllowLockedCameraLook);
    }
}

TEST(FireworkPreviewPlayer, WalksThereAndFacesTheFuse)
{
    Led world;
    const Vec3 target{0.3f, 0, 0.9f}, ahead = Normal(Vec3{-0.3f, 0, 1});
    EXPECT_EQ(world.player.StepScriptedWalk(target, target + ahead, 1), 0) << "not before it begins";
    world.player.BeginScriptedWalk();
    world.Run(1.5, [&](double) { world.player.StepScriptedWalk(target, target + ahead, 1); });
    EXPECT_LT(Length(Vec3{world.man.Position().x, 0, world.man.Position().z} - target), 0.018f);
    EXPECT_LT(Angle(world.man.Rotation() * Forward, ahead), 3);
    world.player.EndScriptedWalk();
    world.Run(0.5);
    EXPECT_EQ(world.figure.Now().state, "Idle");
}

TEST(FireworkPreviewPlayer, SetsDownWhatHeHolds)
{
    const struct {
        const char* name;
        Vec3 size;
        bool both;
    } cases[] = {{"a fountain hangs from one hand", {0.1f, 0.17f, 0.1f}, false},
                 {"a cake is between both", {0.5f, 0.24f, 0.34f}, true},
                 {"a chain is rolled up", {0.11f, 0.05f, 0.76f}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Led world;
        Object& firework = world.Create("Firework");
        const Vec3 there{0.12f, 0, 0.85f};
        firework.SetPosition(there);
        const auto hand = [&](Animation::Role role) { return Distance(world.figure.Bone(role)->Position(), firework.Position()); };
        world.player.BeginPlacementPose(firework, there, c.size);
        world.Run(0.3);
        EXPECT_LT(hand(Animation::Role::RightHand), 0.4f);
        EXPECT_EQ(hand(Animation::Role::LeftHand) < 0.4f, c.both);
        EXPECT_LT(firework.LocalScale().z * c.size.z, 0.4f);
        world.Run(FireworkPreviewPlayer::PlacementSeconds - 0.3);
        EXPECT_LT(Distance(firework.Position(), there), 0.0001f);
        world.player.EndPlacementPose();
        EXPECT_EQ(firework.LocalScale(), One);
        world.Run(0.5);
        EXPECT_EQ(world.figure.Now().state, "Idle");
    }
}
