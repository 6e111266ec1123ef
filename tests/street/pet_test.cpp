#include "game/family/pet/family_pet.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/family/household.h"
#include "tests/street/road.h"

using namespace Engine;
using namespace KelboGame;

namespace {

/// A lane beside the house, and the dog, who has no body that a car could see.
struct DogAtTheRoad : Household {
    DogAtTheRoad()
    {
        Solid({0, -1, 0}, {400, 1.99f, 400});
        Member("dadi", Place("home", FamilyActivity::Leisure, {-12, 0, 12}));
        life.AutoConversations = false;
        auto& town = Add<Town::CityCommerce>();
        town.player = *life.player;
        town.object.Add<Town::DriveCompanions>();
        dog.SetActive(false);
        auto& figure = Create("Model", &dog).Add<Animation::Figure>();
        figure.model = "motions/pibo", figure.motions = "motions/dog";
        pet.family = life, pet.animator = figure, pet.homePoints = {life.points.front()->approach};
        Open();
        dog.SetActive(true);

        traffic.network = "town/test", traffic.player = man, traffic.population = 1, traffic.spawnEnabled = false;
        traffic.carTemplates = {"Traffic/saloon"}, traffic.driverTemplates = {"Traffic/People/teacher"};
        traffic.object.SetActive(true);
    }

    Street::CityTraffic& AddTraffic()
    {
        Object& street = Create("Traffic");
        street.SetActive(false);
        return street.Add<Street::CityTraffic>();
    }
    void Watch(double seconds, const std::function<void()>& meanwhile = [] {})
    {
        bool through = false;
        Run(seconds, [&](double) {
            through |= agent->Vehicle().HullBox().Contains(agent->object.PointToLocal(dog.Position() + Up * 0.5f));
            meanwhile();
        });
        EXPECT_FALSE(through);
    }
    float Comes() const { return agent->object.Position().z; }

    const Asset<Town::TrafficNetwork> lanes = Road::Publish({Road::Way(0, 1, {{0, 0, -100}, {0, 0, 50}}, {1}), Road::Way(1, 2, {{0, 0, 54}, {0, 0, 100}})});
    Object& dog = Create("Pibo");
    FamilyPet& pet = dog.Add<FamilyPet>();
    Street::CityTraffic& traffic = AddTraffic();
    Ref<Street::TrafficAgent> agent;
};

void ExpectNobodyDrivesThroughHim(bool parked)    // whether a car passes another one where he stands
{
    DogAtTheRoad road;
    if (parked) Vehicles::Make(road, "tavren-velano", {{-0.7f, 0.1f, -5}, {}});
    const auto stand = [&](float x) {    // the dog at his heel
        road.man.SetPlace({{x, 0, 0}, Look(Right)});
        road.dog.SetPosition({x - 1.45f, 0, -0.72f});
    };
    stand(parked ? 9 : 1.9f);
    road.Run(0.5);
    ASSERT_TRUE(road.pet.InviteForRide());
    road.agent = Road::Start(road.traffic, 0, 0, 60);
    bool passes = false;
    road.Watch(15, [&] {
        if (parked && !std::exchange(passes, road.Comes() > -14) && passes) stand(3.2f);
    });
    EXPECT_GT(road.Comes(), -15) << "it has come";
    EXPECT_EQ(road.Comes() < 0, !parked) << "it waits until he has gone";
    stand(9);
    road.Watch(15);
    EXPECT_GT(road.Comes(), 5) << "it drives on";
}

}

TEST(Traffic, StopsForTheDogWhoHasNoBody) { ExpectNobodyDrivesThroughHim(false); }
TEST(Traffic, PassesAParkedCarOnceTheDogHasGone) { ExpectNobodyDrivesThroughHim(true); }

TEST(Traffic, MakesTheDogGetUpWhereHeWaitsInItsWay)
{
    struct { const char* name; Vec3 dog; bool parked; float wall; } cases[] = {
        {"on the kerb, where a car passes another one", {-2.1f, 0, -40}, true, -9},
        {"between a wall and the kerb", {-2.1f, 0, -40}, true, -3.65f},
        {"on the road", {0, 0, -40}, false, -9}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        DogAtTheRoad road;
        Object& asphalt = road.Create("Lane asphalt road");
        asphalt.SetPosition({1.4f, -0.49f, -40});
        asphalt.Add<Physics::Collider>().SetBox({6.2f, 1, 120});
        if (c.parked) Vehicles::Make(road, "tavren-velano", {{0, 0.1f, -40}, {}});
        for (const float x : {2.3f, c.wall}) road.Solid({x, 1, -40}, {0.5f, 2, 12});
        road.man.SetPosition({12, 0, -40});
        road.Run(0.5);
        road.dog.Get<Navigation::Agent>()->SetEnabled(false);    // as where he was told to stay
        road.dog.SetPosition(c.dog);
        road.Run(15);
        road.agent = Road::Start(road.traffic, 0, 0, 20);
        road.Watch(25);
        EXPECT_GT(road.Comes(), -20) << "it has passed";
        EXPECT_EQ(road.agent->Collisions(), 0);
    }
}
