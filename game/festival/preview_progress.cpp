#include "game/festival/preview_progress.h"

#include "engine/data/record.h"
#include "game/festival/cracker_catalog.h"

#include <algorithm>
#include <set>

namespace KelboGame::Festival {

using Engine::BadData;

namespace {

constexpr const char *Schema = "radodo-shop-preview-1", *Incomplete = "Unsupported or incomplete preview save.";
constexpr const char* First[] = {"anar", "chakri", "rockets", "skyshots", "sparklers", "crackers"};
constexpr std::int32_t LightsVersion = 1;
constexpr std::int32_t FirstCoins = 500;    // for a shop with a purse of its own

struct Kind {    // of a record, whatever else it holds
    std::string schema;

    FIELDS(Kind, schema)
};

void ExpectSchema(const std::string& schema)
{
    if (schema != Schema) throw UnsupportedSave("Unsupported preview save schema.");
}

/// Gives the ids.
std::set<std::string_view> ExpectStock(const std::vector<CrackerStock>& stock)
{
    std::set<std::string_view> ids;
    for (const CrackerStock& line : stock) {
        if (!line.id.empty() && !CrackerCatalog::Find(line.id)) throw UnsupportedSave("Unknown saved cracker ID.");
        const bool owned = line.quantity > 0 || line.adBonusClaimed;
        if (line.id.empty() || !ids.insert(line.id).second || line.quantity < 0 || line.quantity > CrackerStock::Most ||
            (owned && !line.everOwned))
            throw BadData("Invalid cracker inventory in preview save.");
    }
    return ids;
}

}

PreviewProgress PreviewProgress::New()
{
    PreviewProgress progress{Schema, FirstCoins, false, LightsVersion, true};
    for (const CrackerProduct& product : CrackerCatalog::All()) progress.stock.push_back({product.Id});
    return progress;
}

PreviewProgress PreviewProgress::Read(const std::string& text)
{
    Kind kind;
    if (!Engine::Read(text, kind, nullptr, "festival save")) throw BadData("Empty preview save.");
    ExpectSchema(kind.schema);
    PreviewProgress progress;
    Engine::Read(text, progress, nullptr, "festival save");
    return progress;
}

void PreviewProgress::MigrateCatalog()
{
    ExpectSchema(schema);
    if (houseLightSettingsVersion == 0) {    // from before there were lights
        houseLightSettingsVersion = LightsVersion;
        houseLightsOn = true;
        houseLightColour = 0;
    }
    if (coins < 0 || stock.empty()) throw BadData(Incomplete);
    const std::set<std::string_view> ids = ExpectStock(stock);
    if (!HasFirst()) throw BadData("Incomplete legacy preview inventory.");
    std::vector<CrackerStock> fresh;
    for (const CrackerProduct& product : CrackerCatalog::All())
        if (!ids.contains(product.Id)) fresh.push_back({product.Id});
    stock.insert(stock.end(), fresh.begin(), fresh.end());
}

void PreviewProgress::Validate() const
{
    ExpectSchema(schema);
    if (coins < 0 || stock.size() != CrackerCatalog::All().size()) throw BadData(Incomplete);
    if (houseLightSettingsVersion != LightsVersion) throw UnsupportedSave("Unsupported house light settings.");
    if (houseLightColour < 0 || houseLightColour >= HouseLightColours) throw BadData("Invalid house light settings.");
    ExpectStock(stock);
}

bool PreviewProgress::HasFirst() const
{
    return std::ranges::all_of(First, [this](const char* id) { return Find(id); });
}

const CrackerStock* PreviewProgress::Find(std::string_view id) const
{
    const auto found = std::ranges::find(stock, id, &CrackerStock::id);
    return found == stock.end() ? nullptr : &*found;
}

}
