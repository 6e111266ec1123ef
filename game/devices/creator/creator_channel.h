#pragma once

#include "game/devices/device_save.h"
#include "game/town/city_wallet.h"

namespace KelboGame::Devices {

class DeviceLibrary;

/// The player's channel on the video site: how many people watch, and what that earns.
class CreatorChannel {
public:
    static constexpr double SecondsPerDay = 120;
    static constexpr double OldestAge = 365 * SecondsPerDay;    // nobody finds an older video
    static constexpr std::int32_t MostAudience = 1'000'000;

    explicit CreatorChannel(DeviceLibrary& library);    // catches up since the last time
    CreatorChannel(DeviceLibrary& library, std::int64_t utc);

    const std::vector<Shared<CreatorVideo>>& Videos() const;    // the oldest first
    std::int32_t Views() const { return Sum(&CreatorVideo::views); }
    std::int32_t Subscribers() const { return Sum(&CreatorVideo::subscribers); }
    std::int32_t Earned() const { return Sum(&CreatorVideo::earned); }
    double WatchSeconds() const;
    std::int32_t LikesFor(const CreatorVideo* video) const;    // with the player's own

    void Tick(double seconds);    // in every frame, of real time
    void Flush(bool persist);     // what Tick has gathered happens now
    void Advance(double seconds, bool persist);
    void Advance(double seconds, bool persist, std::int64_t utc);

    std::int32_t Available(const Town::CityWallet* wallet) const;    // coins to be claimed
    Town::BankAnswer Claim(Town::CityWallet* wallet);                // done when any were paid

    static CreatorVideo Create(const DeviceClip& clip, std::int32_t audience);    // as it is published now
    static void Normalize(CreatorVideo& video);                                   // what was stored
    static std::int32_t ViewsAt(const CreatorVideo& video, double age);

private:
    static CreatorVideo CreateStats(const DeviceClip& clip, std::int32_t audience, std::int64_t utc);
    static float Interest(const DeviceClip& clip);
    static void GrowAudience(CreatorVideo& video, double seconds);

    void UpdateVideos(double seconds, bool persist, std::int64_t utc, bool useWallClock);
    std::int32_t Sum(std::int32_t CreatorVideo::*count) const;

    DeviceLibrary& library;
    double pendingSeconds = 0;
    double saveElapsed = 0;    // seconds that grew since a save was asked for
};

}
