#include "engine/audio/mixer.h"

#include "engine/audio/output.h"
#include "engine/audio/sound.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine::Audio {

namespace {

constexpr float Silent = 0.001f;
constexpr float Jump = 100;                  // m/s; who comes or goes faster was put elsewhere
constexpr float Clear = 20000, Dull = 40;    // Hz that come from nearby; metres that swallow half of them
constexpr float Fade = 0.1f;                 // the last share of the way to `max`

/// How loud a volume is heard, speech aside. Small speakers swallow what is soft, so 0.1 is heard as 0.15; what is loud
/// leaves room for more at the same time, so 1 is heard as 0.9.
float Lifted(float volume) { return 2 * volume / (1.2f + volume); }

// While somebody speaks nearby, all that lasts stays together this much quieter than he.
constexpr float BesideSpeech = 0.4f;
constexpr float Mumbles = 0.1f,
                Speaks = 0.5f;                // volumes: nobody listens below the first, everybody from the second on
constexpr float Hears = 9, Forgets = 1.6f;    // share of the way in a second

}

/// A voice that could be heard now.
struct Mixer::Candidate {
    Sound* sound;
    std::size_t voice;
    float gain;
    Vec3 towards;    // from the listener
    float pitch;
};

bool Mixer::Open()
{
    plays = true;
    output = Output::Speakers();
    return bool(output);
}

void Mixer::Record(int rate, Listening to)
{
    output = Output::Recorder(rate);
    recordedRate = rate;
    listening = std::move(to);
}

void Mixer::Add(Sound& sound)
{
    if (std::find(sounds.begin(), sounds.end(), Ref<Sound>(sound)) == sounds.end()) sounds.push_back(sound);
}

void Mixer::Save()
{
    if (output && !listening) output->Hold(true);    // the device stands still in the background
}

/// A headset that is pulled out, or a sound server that starts anew, takes the device away. All goes on where it was.
void Mixer::FindDevice(double seconds)
{
    if (output && output->Lost()) {
        for (const Ref<Sound>& sound : sounds)
            if (sound)
                for (Sound::Voice& voice : sound->playing) voice.source = nullptr;
        output = nullptr;
    }
    if (output || !plays || (waited += seconds) < patience) return;
    waited = 0;
    patience = Open() ? FirstPatience : std::min(2 * patience, LongestPatience);    // the library complains each time
}

void Mixer::Sample()
{
    const double seconds = world.clock.UnscaledDelta();
    FindDevice(seconds);
    if (output) output->Sweep();
    if (output && !listening) output->Hold(false);
    if (listening) {
        recorded += seconds * recordedRate;
        std::vector<std::int16_t> stereo(std::size_t(recorded) * 2);
        recorded -= std::floor(recorded);
        if (!stereo.empty()) output->Render(stereo);
        listening(stereo);
    }
    for (std::size_t i = 0; i < sounds.size(); i++)
        if (sounds[i]) Advance(*sounds[i], seconds);
    std::erase_if(sounds, [](const Ref<Sound>& sound) { return !sound || sound->playing.empty(); });
}

void Mixer::Advance(Sound& sound, double seconds)
{
    const bool runs = !paused && !sound.held;
    std::erase_if(sound.playing, [&](Sound::Voice& voice) {
        if (!voice.clip || voice.clip->Now() == Clip::State::Failed) return true;
        if (voice.travels > 0) {
            if (runs) voice.travels -= seconds;
            return false;
        }
        const auto length = double(voice.clip->Samples());
        if (voice.source) {
            voice.at = double(voice.source->At());
            return voice.source->Over();
        }
        if (!runs || (voice.waits && output)) return false;
        voice.at += seconds * voice.clip->Rate() * sound.pitch;
        if (sound.loop && !voice.once) voice.at = std::fmod(voice.at, length);
        return voice.at >= length;
    });
}

float Mixer::Gain(const Sound& sound, float distance) const
{
    const auto falls = [&] {
        switch (sound.falloff) {
        case Sound::Falloff::Linear:
            return 1 - Hold01((distance - sound.min) / std::max(sound.max - sound.min, 0.001f));
        case Sound::Falloff::Own: return sound.ownFalloff.At(distance / sound.max);
        default: return sound.min / std::max(distance, sound.min) * Hold01((1 - distance / sound.max) / Fade);
        }
    };
    return 1 + (falls() - 1) * sound.placed;
}

void Mixer::Show()
{
    const Listener* listener = world.First<Listener>();
    const Engine::Place ear = listener ? listener->object.WorldPlace() : Engine::Place{};
    std::vector<Candidate> candidates;
    for (const Ref<Sound>& playing : sounds) {
        if (!playing) continue;
        Sound& sound = *playing;
        const Vec3 towards = sound.object.Position() - ear.position;
        const float distance = Length(towards), seconds = world.clock.UnscaledDelta();
        const float before = std::exchange(sound.distance, distance);
        const float speed = before < 0 || seconds <= 0 ? 0 : (distance - before) / seconds;
        const float shift = std::fabs(speed) > Jump ? 1 : SpeedOfSound / (SpeedOfSound + speed * sound.doppler);
        const bool silent = sound.mute || sound.held || paused;    // it fades, and goes on from where it was
        const float gain = silent ? 0 : sound.volume * Gain(sound, distance);
        for (std::size_t i = 0; i < sound.playing.size(); i++) {
            if (!sound.playing[i].clip || sound.playing[i].travels > 0) continue;
            const float own = gain * sound.playing[i].share;
            candidates.push_back({&sound, i, sound.speech ? own : Lifted(own), towards, sound.pitch * shift});
        }
    }
    GiveWay(candidates);
    for (Candidate& candidate : candidates) candidate.gain *= volume;
    std::stable_sort(candidates.begin(), candidates.end(), [](const Candidate& a, const Candidate& b) {
        if ((a.gain > Silent) != (b.gain > Silent)) return a.gain > Silent;
        return a.sound->priority != b.sound->priority ? a.sound->priority < b.sound->priority : a.gain > b.gain;
    });
    heard = 0;
    for (const Candidate& candidate : candidates)
        if (candidate.gain > Silent && heard < MostHeard && output) heard += Sounds(candidate, ear.rotation);
        else {
            Sound::Voice& unheard = candidate.sound->playing[candidate.voice];
            unheard.source = nullptr;
            unheard.waits = false;    // it counts on
        }
}

/// Speech is heard through engines and markets, and needn't shout. A crash or a horn is over before it hides a word.
void Mixer::GiveWay(std::vector<Candidate>& candidates)
{
    const auto lasts = [](const Candidate& candidate) {
        return candidate.sound->loop && !candidate.sound->playing[candidate.voice].once;
    };
    float voice = 0, rest = 0;
    for (const Candidate& candidate : candidates) {
        const float level = candidate.gain * candidate.sound->playing[candidate.voice].clip->Level();
        if (lasts(candidate)) rest += level * level;
        if (!candidate.sound->speech || level <= 0 || candidate.gain < voice) continue;
        voice = candidate.gain;
        spoken = level;
    }
    const float wanted = InverseLerp(Mumbles, Speaks, voice);
    listens = Lerp(listens, wanted, Ease(wanted > listens ? Hears : Forgets, world.clock.UnscaledDelta()));
    const float most = BesideSpeech * spoken, share = rest > most * most ? most / std::sqrt(rest) : 1;
    for (Candidate& candidate : candidates)
        if (lasts(candidate)) candidate.gain *= Lerp(1, share, listens);
}

/// Gives a voice its part of the output. False while its clip is on its way.
bool Mixer::Sounds(const Candidate& candidate, Quat ear)
{
    const Sound& sound = *candidate.sound;
    Sound::Voice& voice = candidate.sound->playing[candidate.voice];
    if (!voice.source) {
        voice.clip->Load();
        voice.waits = !voice.clip->Loaded();
        if (voice.waits) return false;
        voice.source = output->Start(*voice.clip, sound.placed > 0, sound.loop && !voice.once, std::int64_t(voice.at));
        if (!voice.source) return false;
    }
    Output::Setting setting;
    setting.gain = candidate.gain;
    setting.pitch = candidate.pitch;
    setting.direction = Normal(Forward * (1 - sound.placed) + Inverse(ear) * Normal(candidate.towards) * sound.placed);
    setting.cutoff = sound.muffled ? sound.cutoff : sound.late ? Clear / (1 + Length(candidate.towards) / Dull) : 0;
    voice.source->Set(setting);
    return true;
}

}
