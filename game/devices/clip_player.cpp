#include "game/devices/clip_player.h"

#include "game/devices/device_state.h"

namespace KelboGame::Devices {

namespace {

Engine::TextureRef Decode(VlogArchive& archive, int index)
{
    auto picture = std::make_shared<Engine::Texture>(Engine::Texture::Decode(archive.Read(index)));
    picture->onlyShown = true;
    return picture;
}

}

void ClipPlayer::View(Shared<DeviceClip> clip, bool asVideo)
{
    if (!clip) return;
    leaves = Bookmark();
    const bool opens = Load(clip, 0);
    if (opens) playing = !clip->photo;
    state.OpenApp(!opens ? "Gallery" : asVideo && clip->published && playing ? "Watch" : "Player", true);
    leaves = nullptr;
}

bool ClipPlayer::Load(const Shared<DeviceClip>& clip, float from)
{
    try {
        auto file = std::make_unique<VlogArchive>(library.ClipPath(clip->id));
        const int first = file->FrameAt(from);
        auto decoded = Decode(*file, first);
        Stop();
        archive = std::move(file);
        picture = std::move(decoded);
        shown = first;
    } catch (const std::exception& e) {
        state.Notify(std::string("Cannot open media: ") + e.what());
        return false;
    }
    selected = clip;
    time = from;
    return true;
}

std::function<bool()> ClipPlayer::Bookmark()
{
    if (leaves) return leaves;
    return [this, clip = selected, from = time, ran = playing] {
        if (std::ranges::count(library.data.clips, clip) == 0 || !Load(clip, from)) return false;
        playing = ran;
        return true;
    };
}

void ClipPlayer::Stop()
{
    selected.reset();
    archive.reset();
    picture.reset();
    playing = deleting = false;
    time = 0;
    shown = -1;
}

void ClipPlayer::TogglePlayback()
{
    if (!selected || selected->photo) return;
    if (time >= selected->duration) Seek(0);
    playing = !playing;
}

void ClipPlayer::Seek(float share)
{
    if (!selected) return;
    time = Engine::Hold01(share) * selected->duration;
    Refresh();
}

void ClipPlayer::Frame(double seconds)
{
    if (!playing) return;
    time += float(seconds);
    if (time >= selected->duration) {
        time = selected->duration;
        playing = false;
    }
    Refresh();
}

void ClipPlayer::Refresh()
{
    try {
        const int next = archive->FrameAt(time);
        if (next == shown) return;
        picture = Decode(*archive, next);
        shown = next;
    } catch (const std::exception& e) {
        playing = false;
        state.Notify(std::string("Playback stopped: ") + e.what());
    }
}

Engine::TextureRef ClipPlayer::Thumbnail(const DeviceClip& clip)
{
    if (const auto known = thumbnails.find(clip.id); known != thumbnails.end()) return known->second;
    std::erase_if(thumbnails, [this](const auto& entry) {    // of what is deleted
        return std::ranges::find(library.data.clips, entry.first, &DeviceClip::id) == library.data.clips.end();
    });
    try {
        VlogArchive file(library.ClipPath(clip.id));
        return thumbnails[clip.id] = Decode(file, 0);
    } catch (const std::exception& e) {
        Engine::Log::Warning("No picture of " + clip.title + ": " + e.what());
        return nullptr;
    }
}

}
