#include "game/family/voice/family_hindi_tts.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "game/family/voice/family_viseme_track.h"

#include <cstring>
#include <filesystem>
#include <random>

namespace KelboGame::Family {

using namespace Engine;
using Platform::Speaker;

COMPONENT(FamilyHindiTts)

namespace {

constexpr const char* Language = "hi-IN";
constexpr double AtFirst = 12, Usually = 6;    // seconds that a line may take
constexpr int FirstLines = 3;
constexpr std::size_t ShortestFile = 44, LongestFile = 32 << 20;    // bytes

/// Numbers in sound files are little-endian, as here.
template<class T> T At(std::string_view file, std::size_t at)
{
    T value{};
    if (at + sizeof value <= file.size()) std::memcpy(&value, file.data() + at, sizeof value);
    return value;
}

/// What a game has left that crashed.
void RemoveOldLines(const std::string& folder)
{
    using namespace std::filesystem;
    std::error_code error;
    for (const auto& file : directory_iterator(folder, error)) {
        const std::string name = file.path().filename();
        const bool old = file.last_write_time(error) < file_time_type::clock::now() - std::chrono::hours(1);
        if (name.starts_with("fb-") && name.ends_with(".wav") && old) remove(file.path(), error);
    }
}

}

FamilyHindiTts& FamilyHindiTts::Ensure(World& world)
{
    if (auto* there = world.First<FamilyHindiTts>()) return *there;
    Object& home = world.Create("Family Hindi TTS");
    world.scenes.Keep(home);
    return home.Add<FamilyHindiTts>();
}

void FamilyHindiTts::Created()
{
    const std::string& folder = Platform::Device::Of(world).cacheFolder;
    files = folder + "/fb-" + std::to_string(std::random_device()()) + "-";    // several games may run
    std::error_code ignored;                                                   // without a folder lines are only read
    std::filesystem::create_directories(folder, ignored);
    RemoveOldLines(folder);
    if (Speaker::program.empty()) Speaker::program = Assets::folder + "/make/voices/speak";
    speaker = Speaker::Create(Language, {.ready =
                                             [to = reports](bool able) {
                                                 const std::lock_guard lock(to->mutex);
                                                 to->able = able;
                                             },
                                         .written =
                                             [to = reports](const std::string& file) {
                                                 const std::lock_guard lock(to->mutex);
                                                 to->written.push_back(file);
                                             }});
    if (!speaker) status = "tts unavailable";
}

void FamilyHindiTts::Frame()
{
    std::vector<std::string> written;
    std::optional<bool> able;
    {
        const std::lock_guard lock(reports->mutex);
        written.swap(reports->written);
        able.swap(reports->able);
    }
    if (able) Begin(*able);
    for (const std::string& file : written) Finish(file);
    TimeoutJobs();
}

void FamilyHindiTts::Begin(bool able)
{
    ready = able;
    status = able ? Language : "hindi voice missing";
    Log::Message("[FamilyTTS] " + status);
    Request("हम्म", 1, 1, [](const auto& clip, const auto&) { Release(clip); });    // the first line takes longest
}

bool FamilyHindiTts::Request(const std::string& text, float pitch, float rate, SpeechDone done)
{
    if (!ready || Text::Blank(text)) return false;
    const std::string file = files + std::to_string(++serial) + ".wav";
    jobs[file] = {text, Clock().Real(), std::move(done)};
    if (speaker->Write(text, {pitch, rate}, file)) return true;
    jobs.erase(file);
    return false;
}

void FamilyHindiTts::Finish(const std::string& file)
{
    const auto job = jobs.extract(file);
    Asset<Audio::Clip> clip;
    FamilySpeechTrack track;
    try {
        const auto written = Files::Read(file, LongestFile);
        Files::Delete(file);    // also when nobody waits any more
        if (job.empty()) return;
        if (const auto sound = written ? Wav(*written) : std::nullopt) {
            track = FamilyVisemeTrack::Build(job.mapped().text, sound->samples, sound->rate);
            clip = Asset<Audio::Clip>(Audio::Clip("family tts", sound->rate, 1, sound->samples));
        }
    } catch (const std::runtime_error& error) {
        Log::Warning(std::string("[FamilyTTS] ") + error.what());
    }
    if (!job.empty()) job.mapped().done(clip, std::move(track));
}

void FamilyHindiTts::TimeoutJobs()
{
    const double since = Clock().Real() - (serial < FirstLines ? AtFirst : Usually);
    std::vector<SpeechDone> late;    // whoever hears of it may ask for more
    for (auto job = jobs.begin(); job != jobs.end();) {
        const auto next = std::next(job);
        if (job->second.since < since) late.push_back(std::move(jobs.extract(job).mapped().done));
        job = next;
    }
    for (const SpeechDone& done : late) done({}, {});
}

std::optional<FamilyHindiTts::Sound> FamilyHindiTts::Wav(std::string_view file)
{
    if (file.size() < ShortestFile || file[0] != 'R' || file[8] != 'W') return {};
    int channels = 1, bits = 16;
    Sound sound;
    for (std::size_t at = 12; at + 8 <= file.size();) {
        const std::string_view id = file.substr(at, 4);
        const std::size_t size = At<std::uint32_t>(file, at + 4), body = at + 8;
        if (id == "fmt ") {
            channels = At<std::int16_t>(file, body + 2);
            sound.rate = At<std::int32_t>(file, body + 4);
            bits = At<std::int16_t>(file, body + 14);
        } else if (id == "data") {
            if (bits != 16 || channels <= 0 || sound.rate <= 0) return {};
            const std::size_t frame = 2 * std::size_t(channels);
            sound.samples.resize(std::min(size, file.size() - body) / frame);
            for (std::size_t i = 0; i < sound.samples.size(); i++)
                sound.samples[i] = float(At<std::int16_t>(file, body + i * frame)) / 32768;
            return sound.samples.empty() ? std::nullopt : std::optional(std::move(sound));
        }
        at = body + size + size % 2;
    }
    return {};
}

}
