#pragma once

#include "engine/data/record.h"
#include "game/devices/creator/creator_video.h"
#include "game/devices/creator/vlog_content_profile.h"

/// What the phone and the laptop remember.
namespace KelboGame::Devices {

using Engine::Shared;

/// A video or a photo.
struct DeviceClip {
    std::string id;    // names its file
    std::string title;
    std::string created;    // UTC, as Dates::Write has it
    std::string lens;       // "Front" or "Rear"
    float duration = 0;     // seconds
    std::int32_t frames = 0, width = 480, height = 270;
    std::int64_t bytes = 0;
    bool photo = false, published = false;
    Shared<VlogContentProfile> content;    // none for photos

    FIELDS(DeviceClip, id, title, created, lens, duration, frames, width, height, bytes, photo, published, content)
};

struct DeviceContact {
    std::string name, number;

    FIELDS(DeviceContact, name, number)
    bool operator==(const DeviceContact&) const = default;
};

struct DeviceCall {
    std::string name, time;    // local, "dd MMM HH:mm"
    std::string result;        // "Outgoing" or "Cancelled"
    std::int32_t seconds = 0;

    FIELDS(DeviceCall, name, time, result, seconds)
    bool operator==(const DeviceCall&) const = default;
};

struct DeviceSave {
    static constexpr std::int32_t Version = 1;
    static constexpr float Darkest = 0.15f;    // brightness that one can choose
    static constexpr std::size_t MostCalls = 30, MostContacts = 40, MostVideos = 1000;

    std::int32_t version = Version;
    bool wifi = true, airplane = false;
    bool dark = false;
    bool cameraLandscape = false;
    float brightness = 1, volume = 0.65f;
    std::string notes, laptopNotes;
    std::vector<Shared<DeviceClip>> clips;    // the newest first
    std::vector<DeviceContact> contacts{{"Home", "5550101"}, {"Mirvan", "5550102"}, {"Manager", "5550103"}};
    std::vector<DeviceCall> calls;                // the newest first
    std::vector<std::string> folders;             // of the file explorer
    std::vector<std::string> bookmarks;           // addresses
    std::vector<Shared<CreatorVideo>> channel;    // the oldest first
    std::vector<std::string> likedVideos;
    std::string channelUpdated;    // UTC, as Dates::Write has it

    bool Online() const { return wifi && !airplane; }

    FIELDS(DeviceSave, version, wifi, airplane, dark, cameraLandscape, brightness, volume, notes, laptopNotes, clips,
           contacts, calls, folders, bookmarks, channel, likedVideos, channelUpdated)
};

}
