#include "engine/audio/output.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <utility>

namespace Engine::Audio {

namespace {

/// The library's filter is a shelf round 5000 Hz. Lowered enough it is a low-pass: its corner wanders down with the
/// square root of its setting.
float HighTones(float cutoff)
{
    const float corner = std::min(cutoff / 5000, 1.f);
    return corner * corner;
}

/// The library silences one speaker for whatever stands 60 degrees aside. Through headphones that feels like a deaf
/// ear: a head leaves the far one about 10 dB less. So all directions lie on a narrow arc ahead.
Vec3 InFront(Vec3 direction)
{
    constexpr float Widest = 0.43f;
    const float side = Widest * direction.x;
    return {side, 0, std::sqrt(1 - side * side)};
}

}

std::shared_ptr<Output> Output::Speakers()
{
    std::error_code hidden;    // phones have this folder and show it to nobody
    if (!std::filesystem::exists("/dev/snd", hidden) && !hidden)
        setenv("ALSOFT_DRIVERS", "pulse", 0);    // the others complain at length
    ALCdevice* device = alcOpenDevice(nullptr);
    const int wishes[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};    // as a recorder has it: much at once isn't cut off
    if (!device) return nullptr;
    try {
        return std::shared_ptr<Output>(new Output(device, wishes));
    } catch (const IoError&) {    // it went while it was opened
        return nullptr;
    }
}

std::shared_ptr<Output> Output::Recorder(int rate)
{
    ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
    const int wishes[] = {ALC_FORMAT_CHANNELS_SOFT,
                          ALC_STEREO_SOFT,
                          ALC_FORMAT_TYPE_SOFT,
                          ALC_SHORT_SOFT,
                          ALC_FREQUENCY,
                          rate,
                          ALC_HRTF_SOFT,
                          ALC_FALSE,
                          0};
    if (!device) throw IoError("No sound can be recorded here.");
    return std::shared_ptr<Output>(new Output(device, wishes));
}

Output::Output(ALCdevice* device, std::span<const int> wishes)
    : device(device), context(alcCreateContext(device, wishes.data()))
{
    if (!context) {
        alcCloseDevice(device);
        throw IoError("The sound device refuses its work.");
    }
    Use();
    alDistanceModel(AL_NONE);    // distance is the mixer's business
    ALCint heads = ALC_FALSE;
    alcGetIntegerv(device, ALC_HRTF_SOFT, 1, &heads);
    ears = heads == ALC_TRUE;
}

Output::~Output()
{
    Use();
    for (const Fading& source : fading) alDeleteSources(1, &source.source), alDeleteFilters(1, &source.filter);
    for (const Buffer& buffer : buffers) alDeleteBuffers(1, &buffer.number);
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

void Output::Use() const
{
    if (alcGetCurrentContext() != context) alcMakeContextCurrent(context);
}

bool Output::Lost() const
{
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
    return connected == ALC_FALSE;
}

void Output::Hold(bool on)
{
    if (std::exchange(held, on) == on) return;
    if (on) alcDevicePauseSOFT(device);
    else alcDeviceResumeSOFT(device);
}

std::int64_t Output::Now() const
{
    ALCint64SOFT now = 0;
    alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &now);
    return now;
}

void Output::Sweep()
{
    if (fading.empty()) return;
    Use();
    std::erase_if(fading, [now = Now()](const Fading& source) {
        if (source.since == now) return false;
        alDeleteSources(1, &source.source);
        alDeleteFilters(1, &source.filter);
        return true;
    });
}

void Output::Render(std::span<std::int16_t> stereo)
{
    alcRenderSamplesSOFT(device, stereo.data(), ALCsizei(stereo.size() / 2));
}

std::uint32_t Output::BufferOf(const Clip& clip, const Clip::Data& data, bool oneChannel)
{
    for (const Buffer& buffer : buffers)
        if (buffer.of == data.get() && buffer.oneChannel == oneChannel && !buffer.data.expired()) return buffer.number;
    std::erase_if(buffers, [](const Buffer& buffer) {    // of clips that nobody has loaded any more
        return buffer.data.expired() && (alDeleteBuffers(1, &buffer.number), true);
    });

    ALuint number;
    alGenBuffers(1, &number);
    if (oneChannel && clip.Channels() == 2) {    // the library places no other
        std::vector<std::int16_t> mixed(data->size() / 2);
        for (std::size_t i = 0; i < mixed.size(); i++)
            mixed[i] = std::int16_t(((*data)[2 * i] + (*data)[2 * i + 1]) / 2);
        alBufferData(number, AL_FORMAT_MONO16, mixed.data(), ALsizei(mixed.size() * 2), clip.Rate());
    } else {
        const ALenum format = clip.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16;
        alBufferData(number, format, data->data(), ALsizei(data->size() * 2), clip.Rate());
    }
    buffers.push_back({data, data.get(), oneChannel, number});
    return number;
}

std::shared_ptr<Output::Source> Output::Start(const Clip& clip, bool placed, bool loop, std::int64_t at)
{
    Use();
    alGetError();
    ALuint number;
    alGenSources(1, &number);
    if (alGetError() != AL_NO_ERROR) return nullptr;
    const auto source = std::make_shared<Source>();
    source->output = shared_from_this();
    source->data = clip.Loaded();
    source->source = number;
    alGenFilters(1, &source->filter);
    alFilteri(source->filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
    alSourcei(number, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(number, AL_BUFFER, ALint(BufferOf(clip, source->data, placed)));
    alSourcei(number, AL_LOOPING, loop);
    // The library fades in what begins in its middle. A loop has no beginning, so its first sample would click, too.
    alSourcei(number, AL_SAMPLE_OFFSET, ALint(loop && at == 0 ? 1 : at));
    return source;
}

/// The library stops a source within one sample, which clicks, but takes its time to change a gain.
Output::Source::~Source()
{
    if (!output) return;
    output->Use();
    alSourcef(source, AL_GAIN, 0);
    output->fading.push_back({source, filter, std::move(data), output->Now()});
}

void Output::Source::Set(const Setting& setting)
{
    output->Use();
    alSourcef(source, AL_GAIN, setting.gain);
    alSourcef(source, AL_PITCH, setting.pitch);
    const Vec3 from = output->ears ? setting.direction : InFront(setting.direction);
    alSource3f(source, AL_POSITION, from.x, from.y, -from.z);    // right-handed
    if (setting.cutoff > 0) alFilterf(filter, AL_LOWPASS_GAINHF, HighTones(setting.cutoff));
    alSourcei(source, AL_DIRECT_FILTER, setting.cutoff > 0 ? ALint(filter) : AL_FILTER_NULL);
    if (!std::exchange(begun, true)) alSourcePlay(source);
}

std::int64_t Output::Source::At() const
{
    output->Use();
    ALint at;
    alGetSourcei(source, AL_SAMPLE_OFFSET, &at);
    return at;
}

bool Output::Source::Over() const
{
    output->Use();
    ALint state;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
}

}
