#pragma once

#include "game/festival/yard/purchased_firework_world.h"

namespace KelboGame::Festival {

/// The player is busy with a firework for as long as it stands.
class PurchasedFireworkWorld::Acting {
public:
    explicit Acting(PurchasedFireworkWorld& owner) : owner(owner) { Set(true); }
    ~Acting() { Set(false); }
    Acting(const Acting&) = delete;

private:
    void Set(bool on)
    {
        owner.busy = on;
        owner.RefreshLock();
    }

    PurchasedFireworkWorld& owner;
};

}
