#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace KelboGame::Festival {

enum class CrackerCategory : std::int32_t {
    Fountains,
    Spinners,
    Rockets,
    SkyShots,
    Sparklers,
    Crackers,
    Chains,
    Bees,
    PeacockSkyshots,
};

struct CrackerProduct {
    std::string Id, Name, Description;
    std::int32_t CoinPrice = 0;
    int AtlasColumn = 0, AtlasRow = 0;    // of its picture, one of 3 by 2
    CrackerCategory Category = CrackerCategory::Fountains;
    std::string PrefabName;     // of what stands in the stall; may be empty
    bool IsAvailable = true;    // else only old saves have it: it is never sold or lit
};

/// All crackers there are. Ids stand in saves, and new stock is listed in this order.
namespace CrackerCatalog {

const std::vector<CrackerProduct>& All();
const std::vector<const CrackerProduct*>& SaleProducts();
const CrackerProduct* Find(std::string_view id);    // none when unknown
std::string CategoryName(CrackerCategory category);

}

}
