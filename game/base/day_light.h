#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"

#include <optional>

namespace KelboGame {

enum class TimeOfDayMode : std::int32_t { DeviceTime, Day, Night };    // plain numbers in the preferences

/// What others ask the light of the day.
class DayLight : public Engine::Component {
public:
    virtual bool Ready() const = 0;            // it lights the scene, and the game has begun
    virtual bool Transitioning() const = 0;    // from one time of the day to another, behind a black screen
    virtual float Hour() const = 0;            // 0 to 24
    virtual float NightAmount() const = 0;     // 0 day, 1 night
    virtual bool LeadsClockOf(const Engine::Component& household) const = 0;
    virtual std::optional<std::int64_t> DeviceDate() const = 0;    // local ticks, while it follows the device's clock

    virtual TimeOfDayMode Mode() const = 0;
    virtual bool RequestMode(TimeOfDayMode wanted) = 0;    // behind a short black; false while that can't be
    virtual bool GettingDeviceTime() const = 0;
    Engine::Event<> Changed;

    static inline Engine::Ref<DayLight> Instance;    // the active one
};

}
