#pragma once

#include <cstdint>

namespace KelboGame::Ads {

/// What others ask about the player's age range and consent. While nobody answers, both are unknown.
class MaxAdEligibility {
public:
    enum class Age : std::int32_t { Unknown, Under18, Adult, Undisclosed };
    enum class Consent : std::int32_t { Unknown, NotRequired, Required, Obtained };

    virtual ~MaxAdEligibility() = default;
    virtual Age Choice() const = 0;
    virtual Consent Status() const = 0;
    virtual bool CanRequestAds() const = 0;

    static inline const MaxAdEligibility* Player = nullptr;
};

}
