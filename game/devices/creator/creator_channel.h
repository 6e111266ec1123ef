#pragma once

#include "game/devices/device_save.h"

namespace KelboGame::Devices {

/// The player's channel on the video site.
class CreatorChannel {
public:
    static constexpr std::int32_t MostAudience = 1'000'000;
    static constexpr double OldestAge = 43'800;    // seconds: 365 channel days

    static CreatorVideo Create(const DeviceClip& clip, std::int32_t audience);    // as it is published now
    static void Normalize(CreatorVideo& video);                                   // what was stored

private:
    static CreatorVideo CreateStats(const DeviceClip& clip, std::int32_t audience, std::int64_t utc);
    static float Interest(const DeviceClip& clip);
};

}
