#pragma once

#include "engine/core/event.h"
#include "engine/core/job.h"
#include "game/devices/device_save.h"

#include <optional>

namespace KelboGame::Devices {

/// Keeps what the devices remember, and the clips, in one folder.
class DeviceLibrary {
public:
    static constexpr const char* Folder = "DigitalLife-v1";    // in the folder of the player's data
    static constexpr std::int64_t Capacity = 128 << 20;        // bytes for clips
    static constexpr std::size_t MaxClips = 24;

    explicit DeviceLibrary(std::string root);    // reads what is there, or what is left of it

    DeviceSave data;
    const std::string root;
    std::string error;    // for the player; empty when the last thing went well

    Engine::Event<> Changed;    // on the disk

    bool Save();         // what the player does is saved before he goes on
    void QueueSave();    // beside the game; what changes while one runs is saved after it
    void PollSave();     // in every frame
    void CompletePendingSave(bool notify = true);

    std::string ClipPath(const std::string& id) const;    // throws for anything else
    std::int64_t UsedBytes() const;
    bool HasSpace() const;    // for one more recording

    // Undone when they can't be saved.
    bool Add(Shared<DeviceClip> clip);
    bool Delete(const Shared<DeviceClip>& clip);
    bool Publish(const Shared<DeviceClip>& clip, const std::string& title);

private:
    struct Writing {
        Engine::Job<std::string> error;
        std::string snapshot;
    };

    void ClearUnfinished() const;
    static DeviceSave ReadSave(const std::string& path);
    std::string Recover(const std::string& path);    // gives what was wrong
    void KeepDamaged();
    std::string Snapshot() const;
    bool Committed(const std::string& snapshot) const;
    static std::string WriteSnapshot(const std::string& path, const std::string& snapshot, bool keepBackup);

    std::string file;
    std::vector<std::string> damaged;    // files that must stand elsewhere before anything is saved
    bool keepBackup = true;    // it is the only good one after a start from it, so the first save leaves it alone
    std::optional<Writing> writing;
    bool saveRequested = false;
    std::string committedSnapshot;
};

}
