#pragma once

#include <cstdint>
#include <optional>

namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::Shell {

/// What others ask the light of the day.
class DayNightCycle {
public:
    virtual ~DayNightCycle() = default;
    virtual float Hour() const = 0;                                // 0 to 24
    virtual const Family::FamilyLife* Household() const = 0;       // whose hour it is
    virtual std::optional<std::int64_t> DeviceDate() const = 0;    // local ticks, while it follows the device's clock

    static inline const DayNightCycle* Instance = nullptr;    // the active one
};

}
