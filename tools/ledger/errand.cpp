#include "engine/data/preferences.h"
#include "game/town/city_wallet.h"
#include "tools/ledger/command.h"

namespace {

using KelboGame::Town::CityWallet;

int Errand(const Command::Arguments& words)
{
    if (words.empty()) throw std::runtime_error("errand needs a folder");
    const auto word = [&](std::size_t at, const char* otherwise) { return at < words.size() ? words[at] : otherwise; };
    const std::string id = word(2, "family-trekker");
    Engine::Preferences store(words[0] + "/preferences");
    CityWallet wallet(store, CityWallet::DefaultKey, 25'000);
    if (!id.starts_with("family-")) wallet.data.owned = {wallet.data.vehicleId = id};
    auto& car = wallet.VehicleState(id);
    car.hasFuelState = true;
    car.fuelLevel = std::stof(word(1, "0.055"));
    car.condition = 0.6f;
    car.dirt = 0.8f;
    car.dents = {{.point = {-0.5f, 0.8f, 1.8f}, .direction = {0.3f, 0, -1}, .strength = 1},
                 {.point = {-0.85f, 0.85f, 1.2f}, .direction = {1, 0, -0.2f}, .strength = 1},
                 {.point = {-0.85f, 0.7f, -0.2f}, .direction = {1, 0, 0}, .strength = 0.8f}};
    for (const char* part : {"windscreen", "front lamp left", "bumper_front"})
        car.parts.push_back({.id = part, .damage = 0.8f, .strike = {-0.4f, 0.9f, 1.2f}});
    if (words.size() > 5) {
        car.hasPosition = true;
        car.position = {std::stof(words[3]), 0.15f, std::stof(words[4])};
        car.yaw = std::stof(words[5]);
    }
    wallet.Save();
    return 0;
}

const Command
    errand("errand",
           "FOLDER [TANK [VEHICLE [X Z YAW]]]  leaves a save in which it needs fuel, garage and wash; only the "
           "family's cars stand where one likes",
           Errand);

}
