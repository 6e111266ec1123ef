#pragma once

#include "engine/render/texture.h"
#include "game/devices/creator/vlog_archive.h"
#include "game/devices/device_library.h"

#include <map>

namespace KelboGame::Devices {

class DeviceState;

/// Shows recordings: the one that is watched, and the first picture of each.
class ClipPlayer {
public:
    ClipPlayer(DeviceState& state, const DeviceLibrary& library) : state(state), library(library) {}

    void View(Shared<DeviceClip> clip, bool asVideo);    // opens the player's page; asVideo: on the video site
    std::function<bool()> Bookmark();                    // back to where the one is that is watched; false: it is gone
    void Stop();
    void TogglePlayback();
    void Seek(float share);    // 0 to 1
    void Frame(double seconds);

    const Shared<DeviceClip>& Selected() const { return selected; }    // none: nothing is watched
    bool Playing() const { return playing; }
    float Time() const { return time; }    // seconds
    const Engine::TextureRef& Picture() const { return picture; }

    bool deleting = false;    // he is asked whether he means it; forgotten with the selection

    Engine::TextureRef Thumbnail(const DeviceClip& clip);    // none when it can't be read

private:
    bool Load(const Shared<DeviceClip>& clip, float from);    // false: he is told why not, and nothing has changed
    void Refresh();

    DeviceState& state;
    const DeviceLibrary& library;
    Shared<DeviceClip> selected;
    std::unique_ptr<VlogArchive> archive;
    int shown = -1;    // picture of it
    float time = 0;
    bool playing = false;
    std::function<bool()> leaves;    // back to the one before, while another one opens
    Engine::TextureRef picture;
    std::map<std::string, Engine::TextureRef> thumbnails;    // by clip
};

}
