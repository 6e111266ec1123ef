#pragma once

#include <optional>
#include <string>

namespace KelboGame {

/// The phone, as those see it who have a word for the player. A component.
class PhoneNotices {
public:
    virtual ~PhoneNotices() = default;
    virtual bool Ready() const = 0;                      // what was saved is there
    virtual void Notify(const std::string& text) = 0;    // a line for some seconds, in place of the last one
    virtual std::optional<float> PhoneLeftEdge() const { return {}; }    // pixels; none while it is put away
    virtual void KeepLeftOf(std::optional<float>) {}                     // pixels: a panel that notices leave free
    virtual bool OffersBelow() const { return false; }                   // buttons, where words would stand

    // Its page "Firecrackers" makes room for what he does with them, and comes back. False: that isn't open.
    virtual bool SuspendFirecrackersPhone() { return false; }
    virtual bool ResumeFirecrackersPhone() { return false; }
};

}
