#pragma once

#include "engine/audio/clip.h"
#include "engine/audio/mixer.h"
#include "engine/audio/output.h"
#include "engine/core/component.h"
#include "engine/maths/curve.h"

namespace Engine::Audio {

/// Where one listens: on the camera.
class Listener final : public Component {
public:
    static constexpr bool OnePerObject = true;
};

/// Plays clips from where its object is. All fields may change while it plays.
class Sound final : public Component {
public:
    enum class Falloff { Logarithmic, Linear, Own };

    Asset<Clip> clip;
    bool loop = false;
    bool atOnce = false;    // plays whenever its object comes into play
    bool mute = false;
    float volume = 1;
    float pitch = 1;
    int priority = 128;     // 0 to 255; small ones are kept when too many play
    bool speech = false;    // whatever lasts, and is loud, gives way to it

    float placed = 1;            // 0: at the ear, 1: in the world, and all between
    float min = 1, max = 500;    // metres: full up to the first, silent from the second on
    Falloff falloff = Falloff::Logarithmic;
    Curve ownFalloff;        // volume by share of `max`
    float doppler = 0;       // 0 to 1
    bool late = false;       // what begins is heard as late, and as dull, as it is far away
    bool muffled = false;    // lets nothing through above the cutoff
    float cutoff = 22000;    // Hz

    void Play();                                                 // from the start
    void PlayOnce(const Asset<Clip>& other, float share = 1);    // beside all that plays; follows this sound
    void Pause();
    void Resume();
    void Stop();

    /// From Play to the end, to Stop or to its own Pause. The pause of everything and a silent device leave it true.
    bool Playing() const { return !held && !playing.empty(); }
    std::int64_t At() const;    // sample
    void SetAt(std::int64_t sample);

    void Enabled() override;
    void Disabled() override { Stop(); }

private:
    friend class Mixer;
    struct Voice {
        Asset<Clip> clip;
        float share = 1;    // of the volume
        bool once = false;
        double at = 0;                             // samples
        double travels = 0;                        // seconds until it has come to the listener
        std::shared_ptr<Output::Source> source;    // while it is heard
        bool waits = true;                         // for the output to begin
    };
    const Voice* Main() const;    // of Play; it stands first
    double Way() const;           // seconds from here to the listener

    std::vector<Voice> playing;
    bool held = false;
    float distance = -1;    // from the listener, a frame ago

public:
    FIELDS(Sound, clip, loop, atOnce, mute, volume, pitch, priority, speech, placed, min, max, falloff, ownFalloff,
           doppler, late, muffled, cutoff, Playing, At)
};

}
