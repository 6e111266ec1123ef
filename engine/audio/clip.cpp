#include "engine/audio/clip.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine::Audio {

namespace {

/// An Ogg Vorbis file that is open.
class Recording {
public:
    explicit Recording(const std::string& file) : path(file)
    {
        if (ov_fopen(file.c_str(), &stream) != 0) throw BadData(file + " is no recording");
        if (Info().channels < 1 || Info().channels > 2 || Info().rate < 1000 || Samples() <= 0) {
            ov_clear(&stream);
            throw BadData(file + " has no sound in one or two channels");
        }
    }
    ~Recording() { ov_clear(&stream); }
    Recording(const Recording&) = delete;

    const vorbis_info& Info() { return *ov_info(&stream, -1); }
    std::int64_t Samples() { return ov_pcm_total(&stream, -1); }

    std::vector<std::int16_t> Read()
    {
        std::vector<std::int16_t> samples(std::size_t(Samples() * Info().channels));
        char* next = reinterpret_cast<char*>(samples.data());
        char* const end = reinterpret_cast<char*>(samples.data() + samples.size());
        while (next < end) {
            int section;
            const auto room = int(std::min<std::ptrdiff_t>(end - next, 65536));
            const long read = ov_read(&stream, next, room, 0, 2, 1, &section);
            if (read <= 0) throw BadData(path + " breaks off");
            next += read;
        }
        return samples;
    }

private:
    std::string path;
    OggVorbis_File stream;
};

}

struct Clip::Parts {
    std::string file;              // none: made by the game
    int rate = 0, channels = 1;    // 0: nobody has asked yet
    std::int64_t samples = 0;
    struct Contents {
        Data data;
        float level = 0;
    } contents;
    Job<Contents> work;    // empty unless it is loading
    bool failed = false;

    static Contents Of(std::vector<std::int16_t> samples)
    {
        double power = 0;
        for (const double sample : samples) power += sample * sample;
        const double level = std::sqrt(power / double(std::max<std::size_t>(samples.size(), 1))) / 32768;
        return {std::make_shared<const std::vector<std::int16_t>>(std::move(samples)), float(level)};
    }

    /// Reads the file's head at the first question: a speaker has hundreds of lines and says few of them.
    const Parts& Known()
    {
        if (rate) return *this;
        try {
            Recording recording(file);
            channels = recording.Info().channels;
            samples = recording.Samples();
            rate = int(recording.Info().rate);
        } catch (const std::exception& e) {
            Log::Error(e.what());
            failed = true;
            rate = 22050;
        }
        return *this;
    }

    void Settle()    // takes what has come in the meantime
    {
        if (work.Empty() || !work.Done()) return;
        const Job<Contents> done = std::exchange(work, {});
        try {
            contents = done.Wait();
        } catch (const std::exception& e) {
            Log::Error(e.what());
            failed = true;
        }
    }
};

Clip::Clip(const std::string& name, int rate, int channels, std::span<const float> samples)
    : parts(std::make_shared<Parts>())
{
    if (rate < 1000 || channels < 1 || channels > 2 || samples.empty())
        throw BadData(name + ": a clip has some sound in one or two channels");
    std::vector<std::int16_t> data(samples.size());
    std::transform(samples.begin(), samples.end(), data.begin(),
                   [](float s) { return std::int16_t(std::lrint(std::clamp(s, -1.f, 1.f) * 32767)); });
    parts->rate = rate;
    parts->channels = channels;
    parts->samples = std::int64_t(samples.size()) / channels;
    parts->contents = Parts::Of(std::move(data));
}

Clip Clip::Open(const std::string& file)
{
    const auto parts = std::make_shared<Parts>();
    parts->file = file;
    return Clip(parts);
}

int Clip::Rate() const { return parts->Known().rate; }
int Clip::Channels() const { return parts->Known().channels; }
std::int64_t Clip::Samples() const { return parts->Known().samples; }

Clip::State Clip::Now() const
{
    parts->Settle();
    if (parts->contents.data) return State::Loaded;
    if (parts->failed) return State::Failed;
    return parts->work.Empty() ? State::Unloaded : State::Loading;
}

void Clip::Load() const
{
    if (Now() != State::Unloaded) return;
    parts->work = Background([file = parts->file] { return Parts::Of(Recording(file).Read()); });
}

void Clip::Unload() const
{
    if (parts->file.empty()) return;
    parts->work = {};
    parts->contents = {};
}

Clip::Data Clip::Loaded() const
{
    parts->Settle();
    return parts->contents.data;
}

float Clip::Level() const
{
    parts->Settle();
    return parts->contents.level;
}

}
