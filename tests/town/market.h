#pragma once

#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/character/on_foot.h"
#include "tests/temp_folder.h"

/// A man with coins at the door of a shop, and places for what he buys.
struct Market : OnFoot {
    const TempFolder folder;
    KelboGame::Town::CityPoint& shop = Add<KelboGame::Town::CityPoint>();
    KelboGame::Town::CityCommerce* town = nullptr;

    explicit Market(KelboGame::Town::CityPointKind kind = KelboGame::Town::CityPointKind::Cars) : OnFoot(Source())
    {
        Use<Engine::Preferences>(folder / "store");
        Engine::Object& room = Create("Room");
        shop.object.SetParent(&room);
        shop.title = "Velora Motors";
        shop.kind = kind;
        shop.offers = {{.id = "tavren-velano", .title = "Tavren Velano", .price = 14'500, .vehicleTemplate = "Vehicles/tavren-velano"},
                       {.id = "tavren-porvanta", .title = "Tavren Porvanta", .price = 85'000, .vehicleTemplate = "Vehicles/tavren-porvanta"}};
        Engine::Object& spot = Create("Delivery");
        spot.SetPlace({{20, 0, 0}, Engine::Turn(90, Engine::Up)});
        shop.delivery = spot;
        shop.deliveryOverflow = {{0, 7.5f}, {0, -7.5f}};
        Begin({});
    }
    void Begin(std::vector<Engine::Place> homes)    // the game starts, perhaps again
    {
        if (town) {
            Quit();
            Destroy(Engine::Ref<Engine::Object>(town->object));
            Run(0.05);
        }
        town = &Add<KelboGame::Town::CityCommerce>();
        town->player = motor;
        town->points = {shop};
        town->Own().homePurchaseParking = std::move(homes);
        Run(0.2);
    }
    KelboGame::Vehicles::CityVehicle* Bought(const std::string& id)
    {
        KelboGame::Vehicles::CityVehicle* found = nullptr;
        for (auto* car : All<KelboGame::Vehicles::CityVehicle>()) {
            if (car->offerId != id) continue;
            EXPECT_FALSE(std::exchange(found, car)) << "two of them";
        }
        return found;
    }
    bool Buy(const std::string& id) { return town->SelectOffer(id) && town->Purchase(); }
    void Press(const char* button) { Find(button)->Get<Engine::Ui::Button>()->Submit(); }
    std::string Shown(const char* label) { return Find(label)->Get<Engine::Ui::Label>()->text; }

private:
    static std::shared_ptr<const Engine::SceneSource> Source()
    {
        return std::make_shared<Engine::SceneFiles>(MADE);
    }
};
