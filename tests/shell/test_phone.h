#pragma once

#include "game/base/phone_notices.h"
#include "game/character/moment.h"

#include <string>
#include <vector>

/// The player's phone: open when a test says so; it keeps what it was to tell him.
struct TestPhone final : Engine::Component, KelboGame::PhoneNotices {
    bool open = false, festivalPage = false;    // the second: on the page that the game's own phone hasn't
    std::vector<std::string> notices;

    void Created() override
    {
        using namespace KelboGame::Character;
        Moment::Of(world).Ask(*this, Busy::Phone, [this] { return open; });
    }
    bool Ready() const override { return true; }
    void Notify(const std::string& text) override { notices.push_back(text); }
    bool SuspendFirecrackersPhone() override { return festivalPage && std::exchange(open, false); }
    bool ResumeFirecrackersPhone() override { return open = festivalPage; }
};
