/*
 * Answers questions about the player from the stored age range and the ads service. While a
 * StoredEligibility lives, it is what `Player` points to, and its service is the phone from which
 * the privacy flags are read; both are set and cleared together.
 */
#include "game/ads/max_ad_eligibility.h"

#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/data/preferences.h"
#include "game/ads/max_privacy_flags.h"

namespace KelboGame::Ads {

using namespace Engine;

namespace {

constexpr const char* AgeKey = "Ads.Max.AgeChoice.v1";

}

StoredEligibility::StoredEligibility(World& world, Platform::Advertising& service) : world(world), service(service)
{
    Player = this;
    MaxPrivacyFlags::phone = &service;
}

StoredEligibility::~StoredEligibility()
{
    if (Player != this) return;    // a new start of the game has taken over already
    Player = nullptr;
    MaxPrivacyFlags::phone = nullptr;
}

MaxAdEligibility::Age StoredEligibility::Choice() const
{
    auto* store = world.Made<Preferences>();
    const std::int32_t stored = store ? store->Number(AgeKey) : 0;
    // A number outside the enum, such as 7 or -1, counts as Unknown instead of becoming an Age
    // that doesn't exist.
    return stored >= 0 && stored <= std::int32_t(Age::Undisclosed) ? Age(stored) : Age::Unknown;
}

/// What can't be stored counts until the game ends.
void StoredEligibility::Save(Age age)
{
    auto& store = *world.Made<Preferences>();
    // Set before the guarded Flush, so Choice gives the new age even if the writing fails.
    store.Set(AgeKey, std::int32_t(age));
    Log::Guarded("The age range", [&] { store.Flush(AgeKey); });
}

}
