#include "game/character/laptop_hands.h"
#include "game/character/laptop_station.h"
#include "tests/character/in_person.h"

using Engine::Vec3;
using Engine::Animation::Role;
using KelboGame::Character::LaptopHands;
using KelboGame::Character::LaptopStation;

namespace {

/// He stands 1.2 m behind a chair, and looks at the desk.
class AtDesk : public InPerson {
public:
    AtDesk()
    {
        model.Add<LaptopHands>();
        Appear();
        const auto place = [this](const char* name, Vec3 at) -> Engine::Object& {
            Engine::Object& made = Create(name);
            made.SetPosition(at);
            return made;
        };
        station.seat = place("Seat", {0, 0, 1.2f});
        station.view = place("View", {0, 0.98f, 1.54f});
        station.keyboardLeft = place("Left", {-0.08f, 0.79f, 1.8f});
        station.keyboardRight = place("Right", {0.08f, 0.79f, 1.8f});
        Run(1);
    }

    LaptopStation& station = Add<LaptopStation>();
};

}

TEST(LaptopStation, IsNearOnItsOwnFloor)
{
    AtDesk world;
    struct { const char* name; Vec3 from; bool near; } cases[] = {
        {"just near enough", {0, 0, -1.79f}, true}, {"just too far", {0, 0, -1.8f}, false},
        {"a floor below", {1, -1.4f, 0}, false}, {"on a step", {1, 0.3f, 0}, true}};
    for (const auto& c : cases) {
        world.man.SetPosition(world.station.seat->Position() + c.from);
        EXPECT_EQ(world.station.Nearby(world.man), c.near) << c.name;
    }
}

TEST(LaptopStation, GivesEverythingBackHoweverHeGetsUp)
{
    struct { const char* name; void (*end)(AtDesk&); } cases[] = {
        {"he wants to", [](AtDesk& world) { world.station.Exit(); }},
        {"the desk is switched off", [](AtDesk& world) { world.station.SetEnabled(false); }},
        {"it goes", [](AtDesk& world) { Destroy(world.station.object); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtDesk world;
        const Engine::Place stood = world.man.WorldPlace();
        const float fieldOfView = world.lens.fieldOfView;
        ASSERT_TRUE(world.station.Enter(world.motor));
        EXPECT_FALSE(world.station.Enter(world.motor));
        EXPECT_FALSE(world.input.readDevices);

        world.Run(0.5);
        world.station.SetFocused(true);
        world.Run(0.1);
        EXPECT_LT(world.figure.Bone(Role::Head)->LocalScale().x, 0.01f);
        world.Run(0.4);
        EXPECT_NEAR(world.lens.fieldOfView, 34, 0.01f);
        EXPECT_NEAR(Engine::Distance(world.eye.Position(), world.station.view->Position()), 0.045f, 0.005f);
        const Vec3 hand = world.figure.Bone(Role::LeftHand)->Position();
        EXPECT_LT(Engine::Distance(hand, world.station.keyboardLeft->Position()), 0.02f);

        c.end(world);
        world.Step(TestWorld::Frame);
        EXPECT_LT(Engine::Distance(world.man.Position(), stood.position), 0.01f);
        EXPECT_TRUE(world.input.readDevices && world.motor.IsEnabled() && world.camera.IsEnabled());
        EXPECT_NEAR(world.lens.fieldOfView, fieldOfView, 0.5f);
        EXPECT_EQ(world.lens.vignette, 1);
        EXPECT_EQ(world.figure.Bone(Role::Head)->LocalScale().x, 1);
        EXPECT_EQ(world.figure.motions, "motions/person");
    }
}
