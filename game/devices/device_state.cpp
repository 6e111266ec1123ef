#include "game/devices/device_state.h"

#include "engine/data/text.h"

namespace KelboGame::Devices {

namespace {

constexpr double ToastLasts = 4, UploadLasts = 4, SuccessShows = 1.6;    // seconds

}

bool DeviceState::IsPassing(std::string_view app)
{
    static constexpr std::string_view pages[] = {"Home",   "Recent", "Lock",   "Apps", "Quick",   "Notifications",
                                                 "Player", "Watch",  "Upload", "Call", "Explorer"};
    return std::ranges::find(pages, app) != std::end(pages);
}

DeviceState::DeviceState(const Engine::Clocks& clock, DeviceLibrary& library, VehicleCodeServer& codes)
    : Creator(library), clock(clock), library(library), codes(codes)
{}

void DeviceState::Frame()
{
    Creator.Tick(clock.UnscaledDelta());
    StepUpload();
    StepCall();
    StepCode();
    if (clock.Unscaled() >= toastUntil) toast.clear();
}

void DeviceState::Notify(std::string message)
{
    toast = std::move(message);
    toastUntil = clock.Unscaled() + ToastLasts;
}

void DeviceState::OpenApp(std::string app, bool remember)
{
    if (app == "VideoSite") app = VideoApp;
    if (app == FestivalApp) {
        std::erase(recentApps, app);
        Home();
        return;
    }
    if (app == "Home") history.clear();
    else if (remember && app != currentApp) history.push_back({currentApp, Bookmark()});
    const std::string before = std::exchange(currentApp, std::move(app));
    if (!IsPassing(currentApp)) {
        std::erase(recentApps, currentApp);
        recentApps.insert(recentApps.begin(), currentApp);
        if (recentApps.size() > MostRecentApps) recentApps.pop_back();
    }
    Turned(before);
    Redraw();
}

void DeviceState::Back()
{
    if (currentApp == "Home" || currentApp == "Lock") return;
    while (!history.empty()) {
        const Visit visit = std::move(history.back());
        history.pop_back();
        if (visit.app != currentApp && (!visit.again || visit.again())) return OpenApp(visit.app, false);
    }
    Home();
}

void DeviceState::Home() { OpenApp("Home", false); }

void DeviceState::ClearRecent()
{
    recentApps.clear();
    Home();
}

void DeviceState::ClosePhone()
{
    EndCall();
    history.clear();
    currentApp = "Home";
    library.Save();
    Redraw();
}

bool DeviceState::SaveSettings()
{
    const bool saved = library.Save();
    if (!saved) Notify(library.error);
    return saved;
}

void DeviceState::SettingsChanged()
{
    if (library.data.airplane) EndCall();
    SaveSettings();
}

bool DeviceState::CanPublish(const Shared<DeviceClip>& clip, const std::string& title) const
{
    return clip && !clip->photo && std::ranges::find(library.data.clips, clip) != library.data.clips.end() &&
           !Engine::Text::Trimmed(title).empty();
}

void DeviceState::UploadWithAd(Shared<DeviceClip> clip, const std::string& title)
{
    if (Uploading() || UploadJustCompleted() || !CanPublish(clip, title) || clip->published)
        return Notify("Select an unpublished video and enter a title first.");
    if (!library.data.Online()) return Notify("Connect to Wi-Fi to upload.");
    AfterAd("Publish this video", "video_publish", [this, clip, title] { Upload(clip, title); });
}

bool DeviceState::Upload(Shared<DeviceClip> clip, const std::string& title)
{
    const char* refusal = Uploading() || UploadJustCompleted() ? "An upload is already in progress."
                          : !library.data.Online()             ? "Connect to Wi-Fi to upload."
                          : !CanPublish(clip, title)           ? "Select a video and enter a title."
                                                               : nullptr;
    if (refusal) {
        Notify(refusal);
        return false;
    }
    uploadClip = std::move(clip);
    uploadTitle = title;
    uploadStarted = clock.Unscaled();
    uploadProgress = 0;
    Redraw();
    return true;
}

void DeviceState::CancelUpload()
{
    uploadClip.reset();
    Notify("Upload cancelled");
    Redraw();
}

void DeviceState::FinishUpload()
{
    if (!Uploading()) return;
    uploadStarted -= UploadLasts;
    StepUpload();
}

void DeviceState::StepUpload()
{
    if (Uploading() && !library.data.Online()) {
        uploadClip.reset();
        Notify("Upload stopped. No connection.");
        UploadChanged();
    } else if (Uploading()) {
        uploadProgress = Engine::Hold01(float((clock.Unscaled() - uploadStarted) / UploadLasts));
        if (uploadProgress == 1) {
            const bool published = library.Publish(std::exchange(uploadClip, nullptr), uploadTitle);
            if (published) uploadSuccessUntil = clock.Unscaled() + SuccessShows;
            else Notify(library.error);
            UploadChanged();
            if (published) Uploaded();
        }
    }
    if (uploadSuccessUntil > 0 && !UploadJustCompleted()) {
        uploadSuccessUntil = 0;
        if (currentApp != "Upload") return;
        if (Writes()) return UploadChanged();    // the next one's title
        history.clear();
        OpenApp(VideoApp, false);
    }
}

void DeviceState::DeleteClip(const Shared<DeviceClip>& clip)
{
    if (clip && clip == uploadClip) return Notify("Cancel the upload before deleting this clip.");
    if (!library.Delete(clip)) return Notify(library.error);
    Notify("Media deleted");
    OpenApp("Gallery", true);
}

void DeviceState::TransferCoins(const std::string& contact, std::int32_t amount)
{
    if (!library.data.Online()) return Notify("Connect to Wi-Fi to transfer game coins.");
    if (std::ranges::find(library.data.contacts, contact, &DeviceContact::name) == library.data.contacts.end())
        return Notify("Choose a saved contact.");
    if (!wallet) return Notify("Bank is starting. Try again.");
    Notify(wallet->Transfer(contact, amount).message);
    Redraw();
}

void DeviceState::ClaimEarnings()
{
    Notify(Creator.Claim(wallet).message);
    Redraw();
}

}
