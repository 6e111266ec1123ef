#include "engine/render/camera.h"
#include "game/vehicles/city_vehicle.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/speech/family_dialogue_voice.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "tests/street/pavement.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Street;

TEST(People, ReactInTimeAndNeverTwiceAlike)
{
    EXPECT_TRUE(PedestrianRules::ReactionDue(8, 5.4f));
    EXPECT_FALSE(PedestrianRules::ReactionDue(8, 5.5f));
    EXPECT_TRUE(PedestrianRules::ReactionDue(20, 12));
    EXPECT_FALSE(PedestrianRules::ReactionDue(1.3f, 0));
    using E = PedestrianEvasion;
    struct { int who, encounter; float speed; E does; } cases[] = {{0, 0, 10, E::StepAside}, {0, 0, 3, E::StepAside}, {1, 0, 10, E::HurryAway}, {1, 0, 3, E::Brace}, {4, 0, 6, E::HurryAway}, {4, 0, 9, E::HopAside}, {4, 1, 9, E::Brace}};
    for (const auto& c : cases) EXPECT_EQ(PedestrianRules::SelectEvasion(c.who, c.encounter, c.speed), c.does) << c.who << " at " << c.speed;
    const Vec3 thrown = PedestrianRules::ImpactVelocity({0, 0, 2.6f}), far = PedestrianRules::ImpactVelocity({60, 0, 0});
    EXPECT_NEAR(thrown.z, 1.352f, 0.001f);
    EXPECT_NEAR(thrown.y, 0.662f, 0.001f);
    EXPECT_NEAR(far.x, 21, 0.001f);
    EXPECT_NEAR(far.y, 4.5f, 0.001f);
}

TEST(People, GetOutOfTheWayOfACar)
{
    for (const float speed : {3.f, 8.f, 15.f}) {
        SCOPED_TRACE(speed);
        Pavement street;
        street.player.SetPosition({20, 0, 20});
        street.Open(false);
        Pavement::Walker& one = street.Add({0, 0, 0}, Right);
        one.Go({8, 0, 0});
        one.Rest = true;
        auto& car = Vehicles::Make(street, "tavren-velano", {{0.4f, 0.1f, -25}, {}});
        auto* body = car.object.Get<Physics::Body>();
        float nearest = 9, reactedAt = 0;
        street.Run(45 / speed, [&](double) {
            body->SetVelocity({0, body->Velocity().y, speed});
            if (one.Dodges() && reactedAt == 0) reactedAt = one.object.Position().z - car.object.Position().z - 2.5f;
            nearest = std::min(nearest, Distance(car.object.Get<Physics::Collider>()->Closest(one.object.Position() + Up), one.object.Position() + Up));
        });
        EXPECT_GT(one.Dodges(), 0);
        EXPECT_GT(reactedAt, PedestrianRules::ReactionReach(speed) - speed * 0.2f - 0.6f);
        EXPECT_GT(nearest, 0.1f) << "it ran him over";
        one.Rest = false;
        street.Run(12);
        EXPECT_LT(Distance(one.object.Position(), {8, 0, 0}), 0.5f) << "and then he goes on";
    }
}

TEST(People, LetACarPassBeforeTheyCross)
{
    Pavement street;
    street.player.SetPosition({20, 0, 20});
    street.Open(false);
    Pavement::Walker& one = street.Add({0, 0, -4}, Forward);
    one.Go({0, 0, 8});
    auto& car = Vehicles::Make(street, "tavren-velano", {{-24, 0.1f, 0}, Turn(90, Up)});
    auto* body = car.object.Get<Physics::Body>();
    street.Run(7, [&](double) {
        body->SetVelocity({8, body->Velocity().y, 0});
        if (car.object.Position().x < 0) {
            EXPECT_LT(one.object.Position().z, -1.2f);
        }
    });
    EXPECT_EQ(one.Dodges(), 0);
    street.Run(9);
    EXPECT_LT(Distance(one.object.Position(), {0, 0, 8}), 0.5f);
}

TEST(People, StepBackFromACarThatCrawlsByThem)
{
    Pavement street;
    street.player.SetPosition({20, 0, 20});
    street.Open(false);
    Pavement::Walker& one = street.Add({1.1f, 0, 0}, Right);
    auto& car = Vehicles::Make(street, "tavren-velano", {{0, 0.1f, -5}, {}});
    const auto* hull = car.object.Get<Physics::Collider>();
    float nearest = 9;
    street.Run(8, [&](double) {
        car.object.Get<Physics::Body>()->SetVelocity({0.1f, 0, 1.2f});
        nearest = std::min(nearest, Distance(hull->Closest(one.object.Position() + Up), one.object.Position() + Up));
    });
    EXPECT_GT(nearest, 0.1f);
    EXPECT_FALSE(one.Fallen());
}

TEST(People, AskThePlayerToMakeRoom)
{
    Pavement street;
    street.player.SetPosition({3, 0, 0});
    street.Open(false);
    Pavement::Walker& one = street.Add({0, 0, 0}, Right);
    one.Go({8, 0, 0});
    street.Run(5);
    EXPECT_LT(one.object.Position().x, 2.1f);
    ASSERT_FALSE(street.ears.heard.empty());
    EXPECT_EQ(street.ears.heard[0].second, StreetVoiceEvent::Blocked);
    const double stood = street.ears.heard[0].first;
    EXPECT_GT(stood, 1.5);
    street.player.SetPosition({3, 0, 9});
    street.Run(8);
    EXPECT_LT(Distance(one.object.Position(), {8, 0, 0}), 0.5f);
}

TEST(People, FindBackToWhereOneMayWalk)
{
    Pavement street;
    street.player.SetPosition({20, 0, 20});
    street.Open(false);
    Pavement::Walker& one = street.Add({28, 0, 0}, Right);
    one.object.SetPosition({32, 0, 0});    // pushed off
    street.Run(3);
    EXPECT_TRUE(one.OnMesh());
    EXPECT_LT(one.object.Position().x, 30.1f);
    EXPECT_TRUE(one.Go({20, 0, 0}));
}

TEST(People, StandBesideWhoeverWasThereFirst)
{
    Pavement street;
    street.player.SetPosition({20, 0, 20});
    street.Open(false);
    Pavement::Walker &first = street.Add({-6, 0, 0}, Right), &second = street.Add({7, 0, 0.2f}, -Right, 1);
    for (auto* one : {&first, &second}) one->Go({0, 0, 0});
    street.Run(9);
    EXPECT_TRUE(first.Reached({0, 0, 0}, 0.75f));
    EXPECT_TRUE(second.Reached({0, 0, 0}, 0.75f));
    float turned = 0;
    Quat before[] = {first.object.Rotation(), second.object.Rotation()};
    street.Run(10, [&](double) {
        turned += Angle(std::exchange(before[0], first.object.Rotation()), first.object.Rotation());
        turned += Angle(std::exchange(before[1], second.object.Rotation()), second.object.Rotation());
    });
    EXPECT_LT(turned, 90);
}

TEST(People, WalkRoundAPlayerWhoStays)
{
    Pavement street;
    street.player.SetPosition({3, 0, 0.2f});
    street.Open(false);
    Pavement::Walker& one = street.Add({0, 0, 0}, Right);
    one.Go({8, 0, 0});
    float nearest = 9;
    street.Run(18, [&](double) { nearest = std::min(nearest, Distance(one.object.Position(), street.player.Position())); });
    EXPECT_LT(Distance(one.object.Position(), {8, 0, 0}), 0.5f);
    EXPECT_GT(nearest, 0.45f);
}

TEST(People, WalkRoundACarThatIsParked)
{
    Pavement street;
    street.player.SetPosition({20, 0, 20});
    street.Open(false);
    auto& car = Vehicles::Make(street, "tavren-velano", {{0, 0.1f, 0}, {}});
    Pavement::Walker& one = street.Add({-0.5f, 0, -8}, Forward);
    street.Run(2);
    one.Go({0.5f, 0, 8});
    float nearest = 9;
    street.Run(22, [&](double) {
        const Vec3 chest = one.object.Position() + Up;
        nearest = std::min(nearest, Distance(car.object.Get<Physics::Collider>()->Closest(chest), chest));
    });
    EXPECT_LT(Distance(one.object.Position(), {0.5f, 0, 8}), 0.5f);
    EXPECT_GT(nearest, 0.15f);
}

TEST(People, WalkInGroupsAsLargeAsTheDeviceAllows)
{
    struct Budget final : Component, LifeBudget {
        int Tier() const override { return tier; }
        int tier = 0;
    };
    Pavement street;
    auto& budget = street.TestWorld::Add<Budget>();
    street.player.SetPosition({0, 0, 200});
    for (const auto& [tier, people] : {std::pair{0, 18u}, {1, 25u}, {2, 33u}}) {
        budget.tier = tier;
        if (tier == 0) street.Open(true);
        street.Run(1);
        EXPECT_EQ(street.city.People().size(), people);
    }
    EXPECT_FALSE(street.city.StartupReady());
    street.player.SetPosition({0, 0, 60});
    street.Run(60);
    EXPECT_TRUE(street.city.StartupReady());
    EXPECT_GT(street.city.ActiveGroups(), 4);
    street.player.SetPosition({0, 0, 400});
    street.Run(1);
    EXPECT_EQ(street.city.ActiveGroups(), 0) << "nobody sees them any more";
}

TEST(People, LeaveTheirChildrenAtHomeInTheEvening)
{
    Pavement street;
    auto& life = street.TestWorld::Add<KelboGame::Family::FamilyLife>();
    life.SetEnabled(false);    // only its clock is asked
    street.city.templates = {"Street/schoolgirl", "Street/teacher"};
    street.player.SetPosition({0, 0, 60});
    const auto children = [&] {
        return std::ranges::count_if(street.city.People(), [](const auto& one) { return one->child && one->object.InPlay(); });
    };
    life.gameMinutes = 21 * 60;
    street.Open(true);
    street.Run(30);
    EXPECT_EQ(children(), 0);
    EXPECT_TRUE(std::ranges::any_of(street.city.People(), [](const auto& one) { return one->GroupId() % 3 && one->object.InPlay(); })) << "their company goes without them";
    life.gameMinutes = 9 * 60;
    street.Run(30);
    EXPECT_GT(children(), 0);
    auto& camera = street.Create("Camera").Add<Render::Camera>();
    camera.object.SetPlace({{0, 30, 60}, Look({0, -0.5f, -1})});
    life.gameMinutes = 19.95 * 60;
    street.Run(1);
    const auto seen = children();
    EXPECT_GT(seen, 0);
    life.gameMinutes = 20.05 * 60;
    street.Run(1);
    EXPECT_EQ(children(), seen) << "they vanished before his eyes";
    camera.object.SetRotation(Look(Up));
    street.Run(1);
    EXPECT_EQ(children(), 0) << "nobody looks";
    life.gameMinutes = 9 * 60;
    street.Run(30);
    EXPECT_GT(children(), 0);
    camera.object.SetRotation(Look({0, -0.5f, -1}));
    life.gameMinutes = 23 * 60;
    street.Run(0.02);
    EXPECT_EQ(children(), 0) << "he was away for hours";
}

TEST(Market, ServesOneAfterTheOther)
{
    Pavement street;
    street.player.SetPosition({0, 0, 28});
    auto& market = street.city.object.Add<StreetMarketLife>();
    market.activeStallLimit = 1;
    market.stalls = {{street.Solid({0, 0.5f, 0}, {3, 1, 0.9f}), {0, 0, -1}, {0, 0, 1.1f}, {1.6f, 0, 2.8f}, {3, 0, 7}}};
    market.stalls.push_back({.prop = street.Create("Barrow"), .customer = {0, 0, -60}, .cover = street.Create("Sheet")});
    street.Open(false);
    street.Run(1);
    ASSERT_EQ(market.ActiveStalls(), 1);
    EXPECT_EQ(market.CustomerSpots().size(), 1u) << "a barrow isn't the market";
    const auto& actors = market.Actors();
    int both = 0;
    street.Run(120, [&](double) {
        int served = 0;
        for (const auto& one : actors) served += one->Activity == PedestrianActivity::Buying;
        both += served > 1;
    });
    EXPECT_EQ(both, 0);
    EXPECT_GT(market.CompletedSales(), 5);
    EXPECT_LT(market.CompletedSales(), 20);
    street.player.SetPosition({0, 0, 120});
    street.Run(1);
    EXPECT_EQ(market.ActiveStalls(), 0);
}

TEST(Market, ChildrenBuyNothingAtNight)
{
    Pavement street;
    auto& life = street.TestWorld::Add<KelboGame::Family::FamilyLife>();
    life.SetEnabled(false);
    street.city.templates = {"Street/teacher", "Street/grocer", "Street/hawker", "Street/schoolgirl"};
    street.player.SetPosition({0, 0, 28});
    auto& market = street.city.object.Add<StreetMarketLife>();
    market.activeStallLimit = 1;
    market.stalls = {{street.Solid({0, 0.5f, 0}, {3, 1, 0.9f}), {0, 0, -1}, {0, 0, 1.1f}, {1.6f, 0, 2.8f}, {3, 0, 7}}};
    const auto out = [&](bool child) {
        return std::ranges::count_if(market.Actors(), [&](const auto& one) { return one->child == child && one->object.InPlay(); });
    };
    life.gameMinutes = 23 * 60;
    street.Open(false);
    street.Run(40);
    EXPECT_EQ(out(true), 0);
    EXPECT_EQ(out(false), 2) << "vendor and one customer";
    EXPECT_GT(market.CompletedSales(), 0);
    life.gameMinutes = 9 * 60;
    street.Run(2);
    EXPECT_EQ(out(true), 1);
    life.gameMinutes = 20.5 * 60;
    street.Run(2);
    EXPECT_EQ(out(true), 0) << "nobody looks";
}

TEST(Market, NobodyAppearsUnderACar)
{
    Pavement street;
    street.player.SetPosition({0, 0, 28});
    auto& market = street.city.object.Add<StreetMarketLife>();
    market.activeStallLimit = 1;
    market.stalls = {{street.Solid({0, 0.5f, 0}, {3, 1, 0.9f}), {0, 0, -1}, {0, 0, 1.1f}, {1.6f, 0, 2.8f}, {3, 0, 7}}};
    auto& car = Vehicles::Make(street, "tavren-velano", {{3, 0.1f, 8}, {}});
    street.Open(false);
    street.Run(1);
    EXPECT_EQ(market.ActiveStalls(), 0);
    car.object.SetPosition({-20, 0.1f, 20});
    street.Run(1);
    EXPECT_EQ(market.ActiveStalls(), 1);
}

TEST(People, FallWhenTheyAreStruck)
{
    for (const float speed : {1.3f, 9.f}) {
        SCOPED_TRACE(speed);
        Pavement street;
        street.player.SetPosition({20, 0, 20});
        street.Open(false);
        Pavement::Walker& one = street.Add({0, 0, 0}, Right);
        auto& car = Vehicles::Make(street, "tavren-velano", {{0, 0.1f, -2.9f}, {}});    // too near to get away from
        street.Run(0.5, [&](double) { car.object.Get<Physics::Body>()->SetVelocity({0, 0, speed}); });
        EXPECT_EQ(one.Fallen(), speed > PedestrianRules::KnocksDown);
        if (!one.Fallen()) continue;
        EXPECT_NEAR(one.LastImpactSpeed(), speed, 1.5f);
        EXPECT_FALSE(one.Go({5, 0, 5}));
        one.object.SetActive(false);
        one.Begin({10, 0, 0}, Forward, 1);
        EXPECT_FALSE(one.Fallen());
        EXPECT_TRUE(one.Go({5, 0, 5}));
    }
}
