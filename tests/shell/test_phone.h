#pragma once

#include "game/devices/digital_life.h"

#include <string>
#include <vector>

/// The player's phone: open when a test says so; it keeps what it was to tell him.
struct TestPhone final : KelboGame::Devices::DigitalLife {
    bool open = false;
    std::vector<std::string> notices;

    bool Ready() const override { return true; }
    bool PhoneOpen() const override { return open; }
    bool LaptopOpen() const override { return false; }
    bool CommerceOpen() const override { return false; }
    void Notify(const std::string& text) override { notices.push_back(text); }
};
