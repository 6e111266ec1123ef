#include "game/family/pet/family_pet.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/family/household.h"
#include "tests/street/road.h"

using namespace Engine;
using namespace KelboGame;

namespace {

void ExpectNobodyDrivesThroughHim(bool parked)    // whether a car passes another one where he stands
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
    if (parked) Vehicles::Make(home, "tavren-velano", {{-0.7f, 0.1f, -5}, {}});
    const auto stand = [&](float x) {    // the dog at his heel
        home.man.SetPlace({{x, 0, 0}, Look(Right)});
        dog.SetPosition({x - 1.45f, 0, -0.72f});
    };
    stand(parked ? 9 : 1.9f);
    home.Run(0.5);
    ASSERT_TRUE(pet.InviteForRide());
    const auto& agent = Road::Start(traffic, 0, 0, 60);
    bool through = false, passes = false;
    const auto watch = [&](double) {
        through |= agent.Vehicle().HullBox().Contains(agent.object.PointToLocal(dog.Position() + Up * 0.5f));
        if (parked && !std::exchange(passes, agent.object.Position().z > -14) && passes) stand(3.2f);
    };
    home.Run(15, watch);
    EXPECT_GT(agent.object.Position().z, -15) << "it has come";
    EXPECT_LT(agent.object.Position().z, 0) << "it waits";
    stand(9);
    home.Run(15, watch);
    EXPECT_GT(agent.object.Position().z, 5) << "it drives on";
    EXPECT_FALSE(through);
}

}

TEST(Traffic, StopsForTheDogWhoHasNoBody) { ExpectNobodyDrivesThroughHim(false); }
TEST(Traffic, PassesAParkedCarOnceTheDogHasGone) { ExpectNobodyDrivesThroughHim(true); }
