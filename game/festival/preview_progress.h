#pragma once

#include "engine/data/json.h"
#include "engine/fields.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// What the player has of the festival.
namespace KelboGame::Festival {

/// A record that another version of the game may understand. It must stay as it is: no backup may take its place.
class UnsupportedSave : public Engine::BadData {
public:
    using BadData::BadData;
};

struct CrackerStock {
    static constexpr std::int32_t Most = 999;

    std::string id;
    std::int32_t quantity = 0;
    bool adBonusClaimed = false, everOwned = false;

    FIELDS(CrackerStock, id, quantity, adBonusClaimed, everOwned)
    bool operator==(const CrackerStock&) const = default;
};

struct PreviewProgress {
    static constexpr int HouseLightColours = 6;

    static PreviewProgress New();

    // What a stored record doesn't have reads as these.
    std::string schema;
    std::int32_t coins = 0;
    bool appInstalled = false;    // the shop's app, on the phone
    std::int32_t houseLightSettingsVersion = 0;
    bool houseLightsOn = false;
    std::int32_t houseLightColour = 0;
    std::vector<CrackerStock> stock;    // one line for each product

    static PreviewProgress Read(const std::string& text);    // as it was written; migrate and validate it next
    void MigrateCatalog();                                   // to the crackers and lights of today
    void Validate() const;                                   // throws when it can't be

    bool HasFirst() const;                                  // the crackers that every version of the game knows
    const CrackerStock* Find(std::string_view id) const;    // none when it has no such line
    CrackerStock& Line(std::string_view id) { return const_cast<CrackerStock&>(*Find(id)); }    // of a known product

    FIELDS(PreviewProgress, schema, coins, appInstalled, houseLightSettingsVersion, houseLightsOn, houseLightColour,
           stock)
    bool operator==(const PreviewProgress&) const = default;
};

}
