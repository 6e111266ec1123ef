#pragma once

#include "engine/core/component.h"

#include <optional>

namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::Shell {

/// What others ask the light of the day.
class DayNightCycle : public Engine::Component {
public:
    virtual bool Ready() const = 0;            // it lights the scene, and the game has begun
    virtual bool Transitioning() const = 0;    // from one time of the day to another, behind a black screen
    virtual float Hour() const = 0;            // 0 to 24
    virtual const Family::FamilyLife* Household() const = 0;       // whose hour it is
    virtual std::optional<std::int64_t> DeviceDate() const = 0;    // local ticks, while it follows the device's clock

    static inline Engine::Ref<DayNightCycle> Instance;    // the active one
};

}
