#pragma once

#include "engine/core/component.h"

namespace KelboGame::Devices {

/// What others ask about the player's phone and laptop.
class DigitalLife : public Engine::Component {
public:
    virtual bool Ready() const = 0;    // what was saved is there
    virtual bool PhoneOpen() const = 0;
    virtual bool LaptopOpen() const = 0;
    virtual void Notify(const std::string&) {}    // a line on the phone, for some seconds
    virtual bool CommerceOpen() const = 0;    // a screen of the town's shops
};

}
