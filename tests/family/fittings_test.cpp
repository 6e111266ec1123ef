#include "game/family/house/house_curtain_motor.h"
#include "game/family/house/house_lift.h"
#include "game/family/house/house_media_screen.h"
#include "game/family/house/house_tv_lift.h"
#include "game/family/house/studio_sunroof_control.h"
#include "tests/family/household.h"

namespace {

using namespace Engine;
using namespace KelboGame::House;
using Phase = HouseLiftV7::Phase;

constexpr float Level[] = {-2.8f, 0.5f, 4, 7.5f};

/// The lift in its shaft, and somebody who may ride it.
class Lift : public TestWorld {
public:
    Lift()
    {
        Physics::Space::Of(*this);
        man.Add<Physics::Walker>().SetCapsule(0.28f, 1.75f, {0, 0.875f, 0});
        Object& shaft = Create("House lift");
        shaft.SetActive(false);
        lift = shaft.Add<HouseLiftV7>();
        lift->rider = man.Get<Physics::Walker>();
        lift->cabin = Create("Cabin", &shaft);
        lift->cabinDoor = Door(*lift->cabin);
        for (int floor = 0; floor < 4; floor++) lift->landingDoors.push_back(Door(shaft));
        shaft.SetActive(true);
    }

    HouseLiftV7::DoorSet Door(Object& parent)
    {
        HouseLiftV7::DoorSet door;
        door.panels = {Create("West", &parent), Create("East", &parent)};
        door.travel = {-0.55f, 0.55f};
        door.barrier = Create("Barrier", &parent).Add<Physics::Collider>();
        return door;
    }

    double Until(Phase state, int floor)
    {
        for (double t = 0; t < 30; t += Frame) {
            if (lift->State() == state && lift->CurrentFloor() == floor) return t;
            Step(Frame);
            EXPECT_TRUE(lift->SafetyInterlocksHold());
        }
        ADD_FAILURE() << "it never came";
        return 0;
    }

    Object& man = Create("Tavren");
    Ref<HouseLiftV7> lift;
};

TEST(HouseLift, CarriesItsRiderWithoutLettingHimFall)
{
    Lift world;
    world.man.SetPosition({6.6f, Level[1], 22.5f});
    ASSERT_TRUE(world.lift->RequestFloor(3));
    world.Until(Phase::Moving, 1);
    EXPECT_NEAR(world.Until(Phase::Opening, 3), 5, 0.05);
    EXPECT_NEAR(world.man.Position().y, Level[3], 0.001f);
    EXPECT_TRUE(world.lift->IsRiding());
}

TEST(HouseLift, ServesEveryRequestOnceAndInOrder)
{
    Lift world;
    EXPECT_FALSE(world.lift->RequestFloor(-1));
    EXPECT_FALSE(world.lift->RequestFloor(4));
    world.lift->RequestFloor(3);
    world.Until(Phase::Moving, 1);
    for (const int floor : {0, 3, 0}) EXPECT_TRUE(world.lift->RequestFloor(floor));
    EXPECT_EQ(world.lift->PendingRequests(), 1);
    world.Until(Phase::Open, 3);
    world.Until(Phase::Open, 0);
    EXPECT_EQ(world.lift->PendingRequests(), 0);
}

TEST(HouseLift, WaitsForWhoeverStandsInTheDoorway)
{
    Lift world;
    world.lift->RequestFloor(2);
    world.Until(Phase::Closing, 1);
    world.Run(0.2);
    world.man.SetPosition({6.9f, Level[1], 21.3f});
    world.Run(3);
    EXPECT_EQ(world.lift->State(), Phase::Open);
    EXPECT_FALSE(world.lift->landingDoors[1].barrier->IsEnabled());
    world.man.SetPosition({6.9f, Level[1], 18});
    world.Until(Phase::Open, 2);
    EXPECT_TRUE(world.lift->landingDoors[1].barrier->IsEnabled());
    world.lift->SetEnabled(false);
    EXPECT_TRUE(world.lift->landingDoors[2].barrier->IsEnabled());    // nobody falls into a lift that is off
}

TEST(HouseCurtains, MeetWhenClosedAndTurnRoundHalfway)
{
    TestWorld world;
    auto& curtains = world.Add<HouseCurtainMotor>();
    curtains.leftPanel = world.Create("Left"), curtains.rightPanel = world.Create("Right");
    const auto edge = [&](const Ref<Object>& panel, float side) {
        return panel->Position().x + side * panel->LocalScale().x / 2;
    };
    curtains.SetOpening(0);
    EXPECT_NEAR(edge(curtains.leftPanel, 1) - edge(curtains.rightPanel, -1), 0.09f, 0.001f);
    EXPECT_NEAR(edge(curtains.leftPanel, -1), 9.62f, 0.001f);
    curtains.Toggle();
    world.Run(1.2);
    EXPECT_NEAR(curtains.opening, 0.5f, 0.02f);
    curtains.Toggle();
    world.Run(1.3);
    EXPECT_EQ(curtains.opening, 0);
}

TEST(HouseTelevision, RisesOnlyUnderAnOpenLid)
{
    TestWorld world;
    auto& tv = world.Add<HouseTvLift>();
    tv.television = world.Create("Television"), tv.hingedLid = world.Create("Lid");
    struct {
        float extension, height, lid;
    } cases[] = {{0, 4.04f, 0}, {0.125f, 4.04f, 41}, {0.25f, 4.04f, 82}, {0.3f, 4.0548f, 82}, {1, 5.2f, 82}};
    for (const auto& c : cases) {
        tv.SetExtension(c.extension);
        EXPECT_NEAR(tv.television->Position().y, c.height, 0.001f) << c.extension;
        EXPECT_NEAR(Angle(tv.hingedLid->LocalRotation(), {}), c.lid, 0.1f) << c.extension;
        EXPECT_EQ(tv.targetRaised, c.extension == 1);
    }
}

TEST(HouseMediaScreen, PlaysOnlyForWhoeverSitsThereAndOnlyInSight)
{
    TestWorld world;
    Object& eye = world.Create("Camera");
    auto& camera = eye.Add<Render::Camera>();
    eye.SetPosition({0, 1, -3});
    auto& screen = world.Add<Render::Model>();
    screen.object.SetPosition({0, 1, 0});
    auto& media = world.Add<HouseMediaScreen>();
    media.viewer = camera;
    media.screens.push_back(screen);
    media.phaseOffset = 0.76f;    // frame 9
    const auto shows = [&](const char* name) { return screen.values.Get(name).value_or(Render::Value{}); };

    world.Step(0);
    EXPECT_EQ(media.ShownFrame(), 9);
    EXPECT_EQ(shows("_BaseMap_ST"), Render::Value(Colour{0.125f, 0.125f, 0.125f, 0.75f}));
    EXPECT_EQ(shows("_BaseColor").x, 0.88f);

    media.desk = world.Add<KelboGame::Family::FamilyActivityPoint>();
    world.Run(0.1);
    EXPECT_EQ(media.ShownFrame(), 0);
    EXPECT_EQ(shows("_BaseColor").x, 0.25f);

    media.desk = nullptr;
    eye.SetPlace({{0, 1, 3}, Turn(180, Up)});    // behind it
    world.Run(1);
    EXPECT_FALSE(media.Animating());
}

TEST(StudioSunroof, SlidesItsShadesApart)
{
    TestWorld world;
    Object& roof = world.Create("Studio sunroof");
    roof.SetActive(false);
    auto& sunroof = roof.Add<StudioSunroofControl>();
    sunroof.leftShade = world.Create("Left"), sunroof.rightShade = world.Create("Right");
    sunroof.leftShade->SetPosition({1.95f, 0, 0}), sunroof.rightShade->SetPosition({3.15f, 0, 0});
    roof.SetActive(true);
    sunroof.Toggle();    // nobody is there
    EXPECT_FALSE(sunroof.RequestedOpen());
    sunroof.SetOpennessForPreview(0.5f);
    EXPECT_NEAR(sunroof.leftShade->Position().x, 1.95f - 0.74f, 0.001f);
    sunroof.SetOpen(true);
    world.Run(0.8);
    EXPECT_EQ(sunroof.Openness(), 1);
    EXPECT_NEAR(sunroof.rightShade->Position().x, 3.15f + 1.48f, 0.001f);
}

}
