#pragma once

#include "engine/audio/clip.h"
#include "engine/maths/vector.h"

#include <AL/alc.h>

namespace Engine::Audio {

/// The library behind the mixer: a device or a recorder, and the sources that sound on it.
class Output : public std::enable_shared_from_this<Output> {
public:
    static std::shared_ptr<Output> Speakers();            // none when the machine has no sound
    static std::shared_ptr<Output> Recorder(int rate);    // IoError when the library can't
    ~Output();

    struct Setting {
        float gain = 1, pitch = 1;
        Vec3 direction = Forward;    // seen by the listener
        float cutoff = 0;            // Hz; 0: all comes through
    };

    class Source {
    public:
        ~Source();
        void Set(const Setting& setting);
        std::int64_t At() const;
        bool Over() const;

    private:
        friend Output;
        std::shared_ptr<Output> output;
        Clip::Data data;
        std::uint32_t source = 0, filter = 0;
        bool begun = false;
    };
    /// Begins when it is first set. None when the library has no more of them.
    std::shared_ptr<Source> Start(const Clip& clip, bool placed, bool loop, std::int64_t at);

    bool Lost() const;     // its device is gone, and with it all that sounded there
    void Hold(bool on);    // the device itself, in the background
    void Sweep();          // removes the sources that have faded
    void Render(std::span<std::int16_t> stereo);

private:
    struct Buffer {
        std::weak_ptr<const std::vector<std::int16_t>> data;
        const void* of;
        bool oneChannel;
        std::uint32_t number;
    };

    struct Fading {
        std::uint32_t source, filter;
        Clip::Data data;
        std::int64_t since;    // nanoseconds of the device
    };

    explicit Output(ALCdevice* device, std::span<const int> wishes);
    void Use() const;
    std::int64_t Now() const;
    std::uint32_t BufferOf(const Clip& clip, const Clip::Data& data, bool oneChannel);

    ALCdevice* device;
    ALCcontext* context;
    std::vector<Buffer> buffers;
    std::vector<Fading> fading;
    bool held = false;
    bool ears = false;    // the library models a head for headphones, and knows what directions do to it
};

}
