#include "engine/data/preferences.h"
#include "game/town/city_wallet.h"
#include "tools/ledger/command.h"

namespace {

using KelboGame::Town::CityWallet;

int Errand(const Command::Arguments& words)
{
    if (words.empty()) return 2;
    const auto number = [&](std::size_t at, float otherwise) {
        return at < words.size() ? std::stof(words[at]) : otherwise;
    };
    Engine::Preferences store(words[0] + "/preferences");
    CityWallet wallet(store, CityWallet::DefaultKey, 25'000);
    auto& car = wallet.VehicleState("family-trekker");
    car.hasFuelState = true;
    car.fuelLevel = number(1, 0.055f);
    car.condition = 0.6f;
    car.dirt = 0.8f;
    car.dents = {{.point = {-0.8f, 0.8f, 1.2f}, .direction = {1, 0, 0}, .strength = 0.8f}};
    if (words.size() > 3) {
        car.hasPosition = true;
        car.position = {number(2, 0), 0.15f, number(3, 0)};
        car.yaw = number(4, 0);
    }
    wallet.Save();
    return 0;
}

const Command errand("errand",
                     "FOLDER [TANK [X Z YAW]]  leaves a save in which the family's car needs fuel, garage and wash",
                     Errand);

}
