#include "game/festival/cracker_catalog.h"

#include <algorithm>

namespace KelboGame::Festival {

namespace {

using enum CrackerCategory;

/// Variants that differ by their number only.
struct Series {
    std::string id, name, kind, prefab;
    int first, last;
    std::int32_t price, priceOfEach;    // the second for each number
    int column, row;
    CrackerCategory category;

    void AddTo(std::vector<CrackerProduct>& all) const
    {
        for (int i = first; i <= last; i++) {
            const std::string number = std::to_string(i);
            all.push_back({id + number, name + " " + number, kind + " / variant " + number, price + i * priceOfEach,
                           column, row, category, prefab + number});
        }
    }
};

void AddChains(std::vector<CrackerProduct>& all)
{
    for (const auto& [shots, price] : {std::pair{24, 200}, {50, 350}, {100, 550}, {150, 750}}) {
        const std::string size = std::to_string(shots);
        all.push_back({size + "_shots_chain", size + " Shots Chain", "Sequential cracker chain", price, 0, 1, Chains,
                       size + "_Shots_Chain"});
        all.push_back({size + "_rapid_chain", size + " Rapid Chain", "Rapid cracker chain", price + 50, 0, 1, Chains,
                       size + "_Rapid_Chain"});
    }
}

std::vector<CrackerProduct> Build()
{
    std::vector<CrackerProduct> all{
        {"anar", "Anar 1", "Fountain / variant 1", 60, 0, 0, Fountains, "Fountain_1"},
        {"chakri", "Chakri 1", "Spinner / variant 1", 40, 1, 0, Spinners, "Spinner_1"},
        {"rockets", "Rocket 1", "Rocket / variant 1", 100, 2, 0, Rockets, "Rocket_1"},
        {"skyshots", "Sky Shot 1", "Sky shot / variant 1", 150, 0, 1, SkyShots, "Skyshot_1"},
        {"sparklers", "Legacy Sparklers", "Saved from the earlier preview / not in this pack", 30, 1, 1, Sparklers, "",
         false},
        {"crackers", "Bomb 1", "Bomb / variant 1", 50, 2, 1, Crackers, "Bomb_1"},
    };
    Series{"fountain_", "Anar", "Fountain", "Fountain_", 2, 3, 40, 20, 0, 0, Fountains}.AddTo(all);
    Series{"spinner_", "Chakri", "Spinner", "Spinner_", 2, 2, 20, 20, 1, 0, Spinners}.AddTo(all);
    Series{"rocket_", "Rocket", "Rocket", "Rocket_", 2, 5, 80, 20, 2, 0, Rockets}.AddTo(all);
    Series{"skyshot_", "Sky Shot", "Sky shot", "Skyshot_", 2, 5, 110, 40, 0, 1, SkyShots}.AddTo(all);
    all.insert(
        all.end(),
        {
            {"sky_cake_10", "10 Shot Sky Cake", "One fuse / ten automatic coloured sky shots", 500, 0, 1, SkyShots,
             "SkyCake_10"},
            {"sky_cake_25", "25 Shot Sky Cake", "One fuse / twenty-five mixed aerial effects", 1000, 0, 1, SkyShots,
             "SkyCake_25"},
            {"sky_cake_50", "50 Shot Sky Cake", "One fuse / fifty mixed aerial effects", 1800, 0, 1, SkyShots,
             "SkyCake_50"},
            {"peacock_sweep", "Peacock Sweep 300", "300 shots / sweeping gold trails and coloured glitter", 3000, 0, 1,
             PeacockSkyshots, "Peacock_Sweep"},
            {"peacock_parallel", "Peacock Parallel 300", "300 shots / fan volleys, crossing comets and sky blooms",
             3300, 0, 1, PeacockSkyshots, "Peacock_Parallel"},
            {"peacock_mix", "Peacock Mix 400", "400 shots / six patterns, sparkle curtains and a finale", 4200, 0, 1,
             PeacockSkyshots, "Peacock_Mix"},
        });
    Series{"bomb_", "Bomb", "Bomb", "Bomb_", 2, 14, 40, 10, 2, 1, Crackers}.AddTo(all);
    all.push_back({"bee_cracker", "Bee Cracker", "Spinning bee cracker", 80, 1, 0, Bees, "Bee_Cracker"});
    AddChains(all);
    return all;
}

}

const std::vector<CrackerProduct>& CrackerCatalog::All()
{
    static const std::vector<CrackerProduct> all = Build();
    return all;
}

const std::vector<const CrackerProduct*>& CrackerCatalog::SaleProducts()
{
    static const std::vector<const CrackerProduct*> sold = [] {
        std::vector<const CrackerProduct*> products;
        for (const CrackerProduct& product : All())
            if (product.IsAvailable) products.push_back(&product);
        return products;
    }();
    return sold;
}

const CrackerProduct* CrackerCatalog::Find(std::string_view id)
{
    const auto found = std::ranges::find(All(), id, &CrackerProduct::Id);
    return found == All().end() ? nullptr : &*found;
}

std::string CrackerCatalog::CategoryName(CrackerCategory category)
{
    switch (category) {
    case Fountains: return "Anar";
    case Spinners: return "Chakri";
    case Rockets: return "Rockets";
    case SkyShots: return "Sky Shots";
    case Sparklers: return "Sparklers";
    case Crackers: return "Bombs";
    case Chains: return "Cracker Chains";
    case Bees: return "Bee Crackers";
    case PeacockSkyshots: return "Peacock Skyshots";
    }
    return std::to_string(int(category));
}

}
