#pragma once

#include "engine/platform/advertising.h"

namespace Engine {
class World;
}

namespace KelboGame::Ads {

/// What others ask about the player's age range and consent. While nobody answers, both are unknown.
class MaxAdEligibility {
public:
    enum class Age : std::int32_t { Unknown, Under18, Adult, Undisclosed };
    using Consent = Engine::Platform::Advertising::Consent;

    virtual ~MaxAdEligibility() = default;
    virtual Age Choice() const = 0;
    virtual Consent Status() const = 0;
    virtual bool CanRequestAds() const = 0;

    static inline const MaxAdEligibility* Player = nullptr;
};

/// The player of this device, as long as it lives. He is asked for his age range once.
class StoredEligibility final : public MaxAdEligibility {
public:
    StoredEligibility(Engine::World& world, Engine::Platform::Advertising& service);
    ~StoredEligibility() override;
    StoredEligibility(const StoredEligibility&) = delete;

    Age Choice() const override;
    void Save(Age age);
    Consent Status() const override { return service.Status(); }
    bool CanRequestAds() const override { return service.MayRequestAds(); }

private:
    Engine::World& world;
    const Engine::Platform::Advertising& service;
};

}
