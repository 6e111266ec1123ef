#pragma once

#include "game/ads/ad_diagnostics.h"

namespace Engine {
class World;
}

namespace KelboGame::Ads {

/// One ad, from its request to its end, for whoever asks in each frame. Once it is dropped nobody hears of it again,
/// and an answer that still comes is thrown away.
class ServedAd {
public:
    using Format = AdDiagnostics::Format;

    ServedAd(Engine::World& world, Format format, const std::string& unit);    // what the service throws goes on
    ~ServedAd();
    ServedAd(const ServedAd&) = delete;

    bool Came() const;      // or it is known that none comes
    bool Usable() const;    // it can be shown
    std::string Error() const;

    void Show(std::function<void()> rewarded);    // called once, however often it is reported
    bool Displayed() const;
    bool Failed() const;    // to be shown
    bool Over();            // closed, or failed; also when it never says so

private:
    struct State;

    Engine::World& world;
    const std::shared_ptr<State> state;
    // as `Over` found it, in real time
    bool focused = true, seen = false, covered = false;    // the game; the ad; the game, by something
    double turned = 0, nextLook = 0, latest = 0;           // focus came or went; at the game's window; to open
};

}
