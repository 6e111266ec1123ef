#include "game/base/mobile_play_update.h"

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/data/asset.h"
#include "engine/data/preferences.h"

namespace KelboGame {

using namespace Engine;

namespace {

constexpr double Patience = 8;    // seconds
constexpr const char* NothingHeard = "Update check timed out or unavailable.";
constexpr const char* NotChecked = "The store could not check this installation.";

/// A data asset: where the store shows what. Another store needs only other addresses.
struct StorePages {
    std::string game, gameOnWeb;    // the first one is for the store's own app
    std::string codesOnWeb;         // of the app with the codes

    FIELDS(StorePages, game, gameOnWeb, codesOnWeb)
};

void OpenPlayPage(World& world, const std::string& inStore, const std::string& onWeb)
{
    auto& device = Platform::Device::Of(world);
    try {
        device.OpenInStore(inStore);
    } catch (const IoError&) {    // no store here
        device.OpenOnWeb(onWeb);
    }
}

}

MobilePlayUpdate::Check::Check(World& world) : world(world)
{
    if (Platform::Device::Of(world).appId != ProductionPackage) return;
    try {
        Ask();
    } catch (const IoError& e) {
        result.error = e.what();
        Tell();
    }
}

void MobilePlayUpdate::Check::Ask()
{
    auto& device = Platform::Device::Of(world);
    result.installed = device.installedVersion;
    if (auto* store = world.Made<Preferences>()) result.available = store->Number(RequiredVersionKey);
    result.required = RequiresUpdate(result.installed, result.available);
    answer = device.AskStore();
    latest = world.clock.Real() + Patience;
}

bool MobilePlayUpdate::Check::Done()
{
    if (!answer) return true;
    if (!answer->done && world.clock.Real() < latest) return false;
    try {
        if (answer->done) Take();
    } catch (const IoError& e) {
        result.error = e.what();
    }
    if (!result.verified && result.error.empty()) result.error = NothingHeard;
    answer = nullptr;
    Tell();
    return true;
}

/// Only a version that this installation lacks is remembered, so that it stays required without a store.
void MobilePlayUpdate::Check::Take()
{
    if (!answer->succeeded) {
        result.error = NotChecked;
        return;
    }
    result.verified = answer->availability >= 1 && answer->availability <= 3;
    if (answer->availability != 2 && answer->availability != 3) return;
    result.available = std::max(result.available, answer->newestVersion);
    result.required = RequiresUpdate(result.installed, result.available);
    auto* store = world.Made<Preferences>();
    if (!result.required || !store) return;
    store->Set(RequiredVersionKey, result.available);
    store->Flush(RequiredVersionKey);
}

void MobilePlayUpdate::Check::Tell() const
{
    const auto word = [](bool yes) { return yes ? "True" : "False"; };
    Log::Development(std::string("[PlayUpdate] verified=") + word(result.verified) +
                     " required=" + word(result.required) + " installed=" + std::to_string(result.installed) +
                     " available=" + std::to_string(result.available) + " error=" + result.error);
}

void MobilePlayUpdate::OpenStore(World& world)
{
    if (const auto pages = Load<StorePages>("settings/store")) OpenPlayPage(world, pages->game, pages->gameOnWeb);
}

void MobilePlayUpdate::OpenCodewrenStore(World& world)
{
    if (const auto pages = Load<StorePages>("settings/store"))
        OpenPlayPage(world, pages->codesOnWeb, pages->codesOnWeb);
}

}
