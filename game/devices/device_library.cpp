#include "game/devices/device_library.h"

#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/text.h"
#include "game/devices/creator/creator_channel.h"
#include "game/devices/device_web_browser.h"

#include <filesystem>
#include <numeric>
#include <set>
#include <utility>

namespace KelboGame::Devices {

using Engine::BadData;
namespace Files = Engine::Files;

namespace {

constexpr std::int64_t Reserve = 4 << 20;    // bytes that a recording may need
constexpr std::size_t LongestTitle = 80;
const std::string CouldNotSave = "Could not save: ";

void UpgradeBookmarks(std::vector<std::string>& bookmarks)
{
    for (std::size_t i = bookmarks.size(); i-- > 0;) {
        const std::string upgraded = DeviceWebBrowser::UpgradeVideoAddress(bookmarks[i]);
        if (upgraded == bookmarks[i]) continue;
        if (std::ranges::find(bookmarks, upgraded) == bookmarks.end()) bookmarks[i] = upgraded;
        else bookmarks.erase(bookmarks.begin() + std::ptrdiff_t(i));
    }
}

/// Clips whose recording or deletion was killed. Those older than a damaged record stay: it may have known them.
void ClearForgotten(const std::string& root, const DeviceSave& data)
{
    std::set<std::string> known;
    for (const auto& clip : data.clips) known.insert(clip->id);
    std::vector<std::filesystem::directory_entry> forgotten;
    auto damaged = std::filesystem::file_time_type::min();
    for (const auto& entry : std::filesystem::directory_iterator(root)) {
        const std::string name = entry.path().filename();
        if (name.find(".damaged-") != name.npos) damaged = std::max(damaged, entry.last_write_time());
        if (name.ends_with(".tkv") && !known.contains(entry.path().stem())) forgotten.push_back(entry);
    }
    std::error_code later;    // what can't be deleted now is found again at the next start
    for (const auto& clip : forgotten)
        if (clip.last_write_time() > damaged) std::filesystem::remove(clip, later);
}

}

DeviceLibrary::DeviceLibrary(std::string folder) : root(std::move(folder)), file(root + "/library.json")
{
    try {
        std::filesystem::create_directories(root);
        ClearUnfinished();
        const bool saved = std::filesystem::exists(file), backup = std::filesystem::exists(file + ".bak");
        const bool whole = saved && Recover(file).empty();
        if (whole) ClearForgotten(root, data);
        if (whole || (!saved && !backup)) return;
        error = "Recovered media library. Original save retained.";
        keepBackup = false;
        const std::string wrong = backup ? Recover(file + ".bak") : "";
        KeepDamaged();
        if (!wrong.empty()) throw BadData(wrong);
    } catch (const std::filesystem::filesystem_error& e) {
        error = "Storage unavailable: " + e.code().message();
    } catch (const std::exception& e) {
        error = std::string("Storage unavailable: ") + e.what();
    }
}

/// Recordings during which the game was killed. Nobody can see them, but they take the room of others.
void DeviceLibrary::ClearUnfinished() const
{
    std::vector<std::string> unfinished;
    for (const auto& entry : std::filesystem::directory_iterator(root))
        if (entry.path().extension() == ".pending") unfinished.push_back(entry.path());
    for (const std::string& path : unfinished) Files::Delete(path);
}

std::string DeviceLibrary::Recover(const std::string& path)
{
    try {
        data = ReadSave(path);
        return "";
    } catch (const std::exception& e) {
        Engine::Log::Error(path + ": " + e.what());
        damaged.push_back(path);
        return e.what();
    }
}

DeviceSave DeviceLibrary::ReadSave(const std::string& path)
{
    DeviceSave save;
    Engine::Reading reading(path);
    reading.finite = true;
    const bool found = Engine::Read(Files::Read(path).value_or(""), save, reading);
    const bool vital = std::ranges::any_of(reading.gaps, [](const std::string& gap) {
        return gap == "version" || gap == "clips" || gap == "contacts" || gap == "calls";
    });
    if (!found || vital || save.version != DeviceSave::Version) throw BadData("Unsupported library data");
    for (const auto& clip : save.clips)
        if (!clip || !Engine::Id::Is(clip->id)) throw BadData("Invalid media ID");

    UpgradeBookmarks(save.bookmarks);
    std::erase_if(save.channel, [](const auto& video) { return !video || !Engine::Id::Is(video->id); });
    for (const auto& video : save.channel) CreatorChannel::Normalize(*video);
    return save;
}

void DeviceLibrary::KeepDamaged()
{
    while (!damaged.empty()) {
        const std::string& path = damaged.back();
        if (const auto bytes = Files::Read(path))
            Files::Replace(path + ".damaged-" + std::to_string(Engine::Dates::Utc()), *bytes);
        damaged.pop_back();
    }
}

std::string DeviceLibrary::Snapshot() const
{
    const Engine::Marker timing("Kelbo.DeviceSave.Snapshot");
    return Engine::Write(data);
}

bool DeviceLibrary::Committed(const std::string& snapshot) const
{
    return snapshot == committedSnapshot && std::filesystem::exists(file);
}

/// On any thread.
std::string DeviceLibrary::WriteSnapshot(const std::string& path, const std::string& snapshot, bool keepBackup)
{
    try {
        if (keepBackup) Files::ReplaceKeepingBackup(path, snapshot);
        else Files::Replace(path, snapshot);
        return "";
    } catch (const std::exception& e) {
        return CouldNotSave + e.what();
    }
}

bool DeviceLibrary::Save()
{
    CompletePendingSave(false);
    saveRequested = false;
    try {
        const std::string snapshot = Snapshot();
        error.clear();
        if (!Committed(snapshot)) {
            const Engine::Marker timing("Kelbo.DeviceSave.Commit");
            KeepDamaged();
            error = WriteSnapshot(file, snapshot, keepBackup);
            if (!error.empty()) return false;
            keepBackup = true;
            committedSnapshot = snapshot;
        }
        Changed();
        return true;
    } catch (const std::exception& e) {
        error = CouldNotSave + e.what();
        return false;
    }
}

void DeviceLibrary::QueueSave()
{
    saveRequested = writing && !writing->error.Done();
    if (saveRequested) return;
    CompletePendingSave();
    try {
        std::string snapshot = Snapshot();
        if (Committed(snapshot)) return;
        KeepDamaged();
        const auto write = [file = file, snapshot, keepBackup = keepBackup] {
            return WriteSnapshot(file, snapshot, keepBackup);
        };
        writing = {Engine::Background(write), std::move(snapshot)};
    } catch (const std::exception& e) {
        error = CouldNotSave + e.what();
    }
}

void DeviceLibrary::PollSave()
{
    if (writing && !writing->error.Done()) return;
    CompletePendingSave();
    if (saveRequested) QueueSave();
}

void DeviceLibrary::CompletePendingSave(bool notify)
{
    if (!writing) return;
    const Writing finished = *std::exchange(writing, std::nullopt);
    error = finished.error.Wait();
    if (!error.empty()) return;
    keepBackup = true;
    committedSnapshot = finished.snapshot;
    if (!notify) return;
    try {
        Changed();
    } catch (const std::exception& e) {
        error = std::string("Could not refresh saved library: ") + e.what();
    }
}

std::string DeviceLibrary::ClipPath(const std::string& id) const
{
    if (!Engine::Id::Is(id)) throw std::invalid_argument("Invalid media ID");
    return root + "/" + id + ".tkv";
}

std::int64_t DeviceLibrary::UsedBytes() const
{
    return std::accumulate(data.clips.begin(), data.clips.end(), std::int64_t(0), [](auto sum, const auto& clip) {
        return sum + std::clamp(clip->bytes, std::int64_t(0), Capacity);
    });
}

bool DeviceLibrary::HasSpace() const { return data.clips.size() < MaxClips && UsedBytes() < Capacity - Reserve; }

bool DeviceLibrary::Add(Shared<DeviceClip> clip)
{
    data.clips.insert(data.clips.begin(), std::move(clip));
    if (Save()) return true;
    data.clips.erase(data.clips.begin());
    return false;
}

bool DeviceLibrary::Delete(const Shared<DeviceClip>& clip)
{
    const auto found = std::ranges::find(data.clips, clip);
    if (found == data.clips.end()) return false;
    const Shared<DeviceClip> kept = clip;
    const auto place = found - data.clips.begin();
    data.clips.erase(found);
    if (!Save()) {
        data.clips.insert(data.clips.begin() + place, kept);
        return false;
    }
    try {
        const std::string path = ClipPath(kept->id);
        if (!std::filesystem::exists(path)) throw Engine::IoError("There is no such file.");
        Files::Delete(path);
    } catch (const std::exception& e) {
        error = std::string("Media removed; file cleanup failed: ") + e.what();
    }
    return true;
}

bool DeviceLibrary::Publish(const Shared<DeviceClip>& clip, const std::string& title)
{
    const std::string_view trimmed = Engine::Text::Trimmed(title);
    if (!data.Online() || !clip || clip->photo || trimmed.empty() ||
        std::ranges::find(data.clips, clip) == data.clips.end())
        return false;
    auto video =
        std::ranges::find(data.channel, clip->id, [](const auto& known) -> const std::string& { return known->id; });
    const bool isNew = video == data.channel.end();
    if (isNew && data.channel.size() >= DeviceSave::MostVideos) {
        error = "Channel capacity reached.";
        return false;
    }

    const std::string oldTitle = clip->title, oldVideoTitle = isNew ? "" : (*video)->title;
    const bool wasPublished = std::exchange(clip->published, true);
    clip->title = Engine::Text::Cut(trimmed, LongestTitle);
    if (isNew) {
        std::int64_t subscribers = 0;
        for (const auto& known : data.channel) subscribers += known->subscribers;
        const auto audience = std::int32_t(std::min<std::int64_t>(subscribers, CreatorChannel::MostAudience));
        data.channel.push_back(std::make_shared<CreatorVideo>(CreatorChannel::Create(*clip, audience)));
        video = data.channel.end() - 1;
    }
    (*video)->title = clip->title;
    if (Save()) return true;

    clip->title = oldTitle;
    clip->published = wasPublished;
    (*video)->title = oldVideoTitle;
    if (isNew) data.channel.pop_back();
    return false;
}

}
