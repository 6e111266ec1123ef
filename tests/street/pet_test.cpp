#include "game/family/pet/family_pet.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/family/household.h"
#include "tests/street/road.h"

using namespace Engine;
using namespace KelboGame;

TEST(Traffic, StopsForTheDogWhoHasNoBody)
{
    Household home;
    home.Solid({0, -1, 0}, {400, 1.99f, 400});
    home.Member("dadi", home.Place("home", FamilyActivity::Leisure, {-12, 0, 12}));
    home.life.AutoConversations = false;
    auto& town = home.Add<Town::CityCommerce>();
    town.player = *home.life.player;
    town.object.Add<Town::DriveCompanions>();
    Object& dog = home.Create("Pibo");
    dog.SetActive(false);
    auto& figure = home.Create("Model", &dog).Add<Animation::Figure>();
    figure.model = "motions/pibo", figure.motions = "motions/dog";
    auto& pet = dog.Add<FamilyPet>();
    pet.family = home.life, pet.animator = figure, pet.homePoints = {home.life.points.front()->approach};
    home.Open();
    dog.SetActive(true);

    const auto lanes = Road::Publish({Road::Way(0, 1, {{0, 0, -100}, {0, 0, 50}}, {1}), Road::Way(1, 2, {{0, 0, 54}, {0, 0, 100}})});
    Object& street = home.Create("Traffic");
    street.SetActive(false);
    auto& traffic = street.Add<Street::CityTraffic>();
    traffic.network = "town/test", traffic.player = home.man, traffic.population = 1, traffic.spawnEnabled = false;
    traffic.carTemplates = {"Traffic/saloon"}, traffic.driverTemplates = {"Traffic/People/teacher"};
    street.SetActive(true);
    home.man.SetPlace({{1.9f, 0, 0}, Look(Right)});    // beside the lane, the dog at his heel
    dog.SetPosition({0.45f, 0, 0.72f});
    home.Run(0.5);
    ASSERT_TRUE(pet.InviteForRide());
    const auto& agent = Road::Start(traffic, 0, 0, 60);
    bool through = false;
    home.Run(12, [&](double) {
        through |= agent.Vehicle().HullBox().Contains(agent.object.PointToLocal(dog.Position() + Up * 0.5f));
    });
    EXPECT_FALSE(through);
    EXPECT_GT(agent.object.Position().z, -15) << "it has come";
}
