#include "engine/audio/sound.h"

#include "engine/data/scene_file.h"

namespace Engine::Audio {

COMPONENT(Listener)
COMPONENT(Sound)

void Sound::Enabled()
{
    if (atOnce) Play();
}

double Sound::Way() const
{
    const Listener* listener = late ? world.First<Listener>() : nullptr;
    return listener ? Distance(listener->object.Position(), object.Position()) / Mixer::SpeedOfSound : 0;
}

void Sound::Play()
{
    std::erase_if(playing, [](const Voice& voice) { return !voice.once; });
    held = false;
    if (!clip || !Live()) return;
    playing.insert(playing.begin(), Voice{.clip = clip, .travels = Way()});
    Mixer::Of(world).Add(*this);
}

void Sound::PlayOnce(const Asset<Clip>& other, float share)
{
    if (!other || !Live()) return;
    playing.push_back({.clip = other, .share = share, .once = true, .travels = Way()});
    Mixer::Of(world).Add(*this);
}

void Sound::Pause() { held = !playing.empty(); }

void Sound::Resume() { held = false; }

void Sound::Stop()
{
    playing.clear();
    held = false;
}

const Sound::Voice* Sound::Main() const { return playing.empty() || playing.front().once ? nullptr : &playing.front(); }

std::int64_t Sound::At() const { return Main() ? std::int64_t(Main()->at) : 0; }

void Sound::SetAt(std::int64_t sample)
{
    if (!Main()) return;
    Voice& voice = playing.front();
    voice.at = double(std::clamp<std::int64_t>(sample, 0, voice.clip ? voice.clip->Samples() - 1 : 0));
    voice.source = nullptr;    // starts anew from there
}

}
