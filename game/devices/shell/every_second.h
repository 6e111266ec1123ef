#pragma once

#include "engine/ui/box.h"

#include <functional>

namespace KelboGame::Devices {

/// Lies on a part of a page and keeps it true while it is there.
class EverySecond final : public Engine::Component {
public:
    static void Do(Engine::Ui::Box& box, std::function<void()> what)    // at once, too
    {
        what();
        auto& other = box.Add<EverySecond>();
        other.what = std::move(what);
        other.due = other.world.clock.Unscaled() + 1;
    }

    void Frame() override
    {
        if (world.clock.Unscaled() < due) return;
        due = world.clock.Unscaled() + 1;
        what();
    }

private:
    std::function<void()> what;
    double due = 0;
};

}
