#pragma once

#include <string>

namespace KelboGame::House {

/// What the player has bought to wear. A component.
class OwnedClothes {
public:
    virtual ~OwnedClothes() = default;
    virtual bool OwnsOutfit(const std::string& id) const = 0;
    virtual bool OwnsEyewear(const std::string& id) const = 0;
    virtual bool EquipEyewear(const std::string& id) = 0;    // saved; false: it couldn't be
};

}
