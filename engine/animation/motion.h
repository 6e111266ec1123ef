#pragma once

#include "engine/animation/motion_set.h"
#include "engine/animation/overlay.h"

namespace Engine::Animation {

/// Steps the states of a motion set and blends their clips.
class Motion {
public:
    struct Playing {
        const MotionSet::State* state = nullptr;
        double share = 0;    // of its length; counts on past 1
    };
    struct Track {    // of a layer
        Playing now, next;
        float faded = 0, fade = 0;    // seconds
        float weight = 0;

        bool held = false;    // the fade leaves `start`, not the state `now`
        Stance start;
        std::vector<int> bones;    // empty: all
        float Way() const { return next.state ? faded / fade : 0; }
    };

    void Use(Asset<MotionSet> other, const Rig& rig);
    const MotionSet* Set() const { return set.Get(); }

    void Fade(const MotionSet::State& state, float seconds, std::size_t layer, float from);
    void Play(const MotionSet::State& state, std::size_t layer, float at);
    const MotionSet::State* Find(std::string_view state, int layer) const;    // "Idle" or "Base Layer.Idle"

    std::vector<Track> tracks;     // one for each layer
    std::vector<float> numbers;    // in the order of the set

    bool InAir() const;
    void Step(float seconds, float rate);
    void Sample(Stance& out);
    void Lay(const Overlay& overlay, Stance& out);    // over what was sampled

private:
    struct Gait {
        float slowly;    // share of the slow clip
        float speed;     // lengths a second
    };
    Gait GaitOf(const MotionSet::State& state) const;
    void Add(Stance& sum, const Playing& playing, float weight) const;
    void Blend(const Track& track, Stance& out) const;

    Asset<MotionSet> set;
    std::size_t bones = 0;
    Stance above;
};

}
