#pragma once

#include <algorithm>
#include <cstdint>

namespace KelboGame::Ads {

/// How often an ad comes that nobody has asked for.
struct ResumeAdPolicy {
    static constexpr std::int64_t AppOpenCooldownSeconds = 300;

    /// Both in Unix seconds. After a clock was set back, the whole time counts anew.
    static constexpr std::int64_t SecondsUntilNextAppOpen(std::int64_t now, std::int64_t lastAppOpen)
    {
        if (lastAppOpen <= 0) return 0;
        if (lastAppOpen >= now) return AppOpenCooldownSeconds;
        return std::max<std::int64_t>(0, lastAppOpen - now + AppOpenCooldownSeconds);
    }
};

}
