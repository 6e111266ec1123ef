#pragma once

namespace KelboGame {

/// How much life the streets may have on this device.
class LifeBudget {
public:
    virtual ~LifeBudget() = default;
    virtual int Tier() const = 0;    // 0 to 2; -1: as much as the town has
};

}
