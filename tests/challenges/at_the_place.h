#pragma once

#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/physics/space.h"
#include "engine/ui/screens.h"
#include "game/challenges/city_activities.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

/// The game's own town without its people, and its player in the family's car at one of the places for challenges.
struct AtThePlace : TestWorld {
    const TempFolder folder;

    explicit AtThePlace(const char* place) : TestWorld(Source())
    {
        Use<Engine::Preferences>(folder / "store");
        Engine::Physics::Space::Of(*this);
        Engine::Ui::Screens::Of(*this);
        scenes.Open("HouseRefinementV9");
        Step(0);
        auto& man = commerce().player->object;
        for (auto* person : All<Engine::Physics::Walker>()) person->object.SetActive(&person->object == &man);
        spot = Find(place)->Get<KelboGame::Challenges::ActivityPoint>();
        car = Find("family-trekker")->Get<KelboGame::Vehicles::CityVehicle>();
        car->object.SetPlace({spot->object.Position() + Engine::Up * 0.1f, {}});
        man.SetPosition(car->object.ToWorld().Point({-2, 0, 0}));
        Run(0.5);
        EXPECT_TRUE(commerce().TryEnterVehicle(*car));
        Run(0.3);
    }
    KelboGame::Town::CityCommerce& commerce() { return *First<KelboGame::Town::CityCommerce>(); }
    KelboGame::Challenges::CityActivities& director() { return *First<KelboGame::Challenges::CityActivities>(); }
    KelboGame::Character::PlayerControls& controls()
    {
        return *commerce().player->object.Get<KelboGame::Character::PlayerControls>();
    }
    std::int32_t Coins() { return commerce().Wallet()->data.coins; }
    void Press(Engine::Key key)
    {
        for (const bool down : {true, false}) Use<Engine::Input>().Feed(key, down), Run(0.04);
    }

    KelboGame::Challenges::ActivityPoint* spot = nullptr;
    KelboGame::Vehicles::CityVehicle* car = nullptr;

private:
    static std::shared_ptr<const Engine::SceneSource> Source()
    {
        auto files = std::make_shared<Engine::SceneFiles>(MADE);
        files->onlyKnown = true;
        return files;
    }
};
