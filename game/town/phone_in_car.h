#pragma once

#include <optional>

namespace KelboGame::Town {

/// The phone, as whoever drives has it beside the wheel. A component.
class PhoneInCar {
public:
    virtual ~PhoneInCar() = default;
    virtual void TogglePhone() = 0;
    virtual void ClosePhone() = 0;
    virtual std::optional<float> PhoneLeftEdge() const = 0;    // pixels; none while it is put away
    virtual bool CallsForHelp() const = 0;                     // its page for the roadside is open
    virtual bool OpenForHelp() = 0;                            // that page; false: he can't now
};

}
