#pragma once

#include "engine/core/component.h"

namespace KelboGame::House {

/// Tells the hour of the day, as the light does.
class WallClock final : public Engine::Component {
public:
    // set in the scene; both point to twelve
    Engine::Ref<Engine::Object> hourHand, minuteHand;

    void Frame() override;

private:
    int shown = -1;    // minutes of the day

public:
    FIELDS(WallClock, hourHand, minuteHand)
};

}
