#pragma once

#include "engine/core/component.h"
#include "engine/data/preferences.h"
#include "game/devices/device_state.h"
#include "tests/temp_folder.h"

#include <cstdio>

/// A player's phone and purse in a folder that goes with them. It tells what the phone says.
class Pocket {
    struct Street final : KelboGame::Town::VehicleDelivery {
        Answer TrySpawnCodeVehicle(const std::string& number) override
        {
            return TrySpawnCodeVehicleById("code " + number);
        }
        Answer TrySpawnCodeVehicleById(const std::string& id) override { return {true, id + " stands before you."}; }
    };

public:
    explicit Pocket(const std::string& codeServer = "", std::int32_t coins = 25'000)
        : store(folder / ""),
          wallet(store, KelboGame::Town::CityWallet::DefaultKey, coins),
          library(folder / KelboGame::Devices::DeviceLibrary::Folder),
          codes(store, codeServer),
          phone(world.clock, library, codes)
    {
        phone.wallet = &wallet;
        phone.delivery = &street;
    }

    void Run(double seconds)
    {
        constexpr double Frame = 1 / 60.;
        for (const double end = world.clock.Unscaled() + seconds - Frame / 2; world.clock.Unscaled() < end;)
            Step(Frame);
    }
    void Step(double seconds)
    {
        world.Step(seconds);
        phone.Frame();
        Listen();
    }
    void Listen()
    {
        if (phone.Toast() != heard && !phone.Toast().empty()) Say("\"" + phone.Toast() + "\"");
        heard = phone.Toast();
    }
    void Say(const std::string& what) const { std::printf("%7.2f s  %s\n", world.clock.Unscaled(), what.c_str()); }

    const TempFolder folder;
    Engine::World world;
    Engine::Preferences store;
    KelboGame::Town::CityWallet wallet;
    KelboGame::Devices::DeviceLibrary library;
    KelboGame::Devices::VehicleCodeServer codes;
    Street street;
    KelboGame::Devices::DeviceState phone;
    std::string heard;    // the toast that was told last
};
