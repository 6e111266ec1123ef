#pragma once

#include "engine/core/world.h"
#include "engine/maths/rotation.h"

#include <functional>
#include <span>

namespace Engine::Audio {

class Output;
class Sound;

/// Makes the sounds of a world heard. Without a device their time goes on all the same.
class Mixer final : public System {
public:
    explicit Mixer(World& world) : world(world) {}
    static Mixer& Of(World& world) { return world.Use<Mixer>(world); }

    static constexpr float SpeedOfSound = 343;    // m/s

    bool paused = false;    // every sound; whoever sets it gives back what he found
    float volume = 1;       // 0 to 1

    // One of the two, once.
    bool Open();    // the machine's speakers; false while it has none
    using Listening = std::function<void(std::span<const std::int16_t> stereo)>;
    void Record(int rate, Listening to);    // in the time of the world, for tests and tours

    int Heard() const { return heard; }    // that really sound; the others only count on

    void Sample() override;
    void Show() override;
    void Save() override;

private:
    friend Sound;
    static constexpr int MostHeard = 32;
    static constexpr double FirstPatience = 1, LongestPatience = 60;    // seconds
    struct Candidate;

    void Add(Sound& sound);
    void FindDevice(double seconds);
    void Advance(Sound& sound, double seconds);
    float Gain(const Sound& sound, float distance) const;
    void GiveWay(std::vector<Candidate>& candidates);
    bool Sounds(const Candidate& candidate, Quat ear);

    World& world;
    std::shared_ptr<Output> output;
    Listening listening;
    int recordedRate = 0;
    double recorded = 0;               // samples still owed, a part of one
    std::vector<Ref<Sound>> sounds;    // that play
    int heard = 0;
    float listens = 0, spoken = 0;                  // how much one listens to somebody, 0 to 1; his level
    bool plays = false;                             // through speakers, if there are any
    double waited = 0, patience = FirstPatience;    // seconds, for new ones
};

}
