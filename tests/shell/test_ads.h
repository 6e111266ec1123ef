#pragma once

#include "game/base/advertisements.h"

#include <optional>

/// Advertisements that show until a test says how they end.
struct TestAds final : KelboGame::Ads::Advertisements {
    std::optional<Reward> shows;

    Reward End() { return *std::exchange(shows, {}); }

    bool Supported() const override { return true; }
    bool Busy() const override { return shows.has_value(); }
    void Watch(Reward reward) override { shows = std::move(reward); }
    void Offer(Reward reward) override { shows = std::move(reward); }
    void PrepareAtStartup() override {}
    bool PrivacyOptionsRequired() const override { return false; }
    void ShowPrivacyOptions() override {}
};
