#pragma once

#include "engine/core/clock.h"
#include "game/devices/creator/creator_channel.h"
#include "game/devices/device_library.h"
#include "game/devices/vehicle_code_server.h"
#include "game/town/city_wallet.h"
#include "game/town/roadside_help.h"
#include "game/town/vehicle_delivery.h"

namespace KelboGame::Devices {

/// What goes on in the phone and the laptop, whoever holds them and whatever draws them: apps, uploads, calls, codes.
class DeviceState {
public:
    static constexpr const char *VideoApp = "VIzev", *FestivalApp = "Firecrackers";    // the second has no page yet
    static constexpr std::size_t MostRecentApps = 6;

    DeviceState(const Engine::Clocks& clock, DeviceLibrary& library, VehicleCodeServer& codes);
    virtual ~DeviceState() = default;

    // of the town; whoever sets them takes them back before they go
    Town::CityWallet* wallet = nullptr;
    Town::VehicleDelivery* delivery = nullptr;
    Town::RoadsideHelp* roadside = nullptr;

    CreatorChannel Creator;

    void Frame();

    static bool IsPassing(std::string_view app);    // one doesn't come back to it by the phone's recent apps
    const std::string& CurrentApp() const { return currentApp; }
    const std::vector<std::string>& RecentApps() const { return recentApps; }    // the newest first
    virtual void OpenApp(std::string app, bool remember);
    virtual void Back();
    void Home();
    void ClearRecent();
    virtual void ClosePhone();

    const std::string& Toast() const { return toast; }
    void Notify(std::string message);

    void UploadWithAd(Shared<DeviceClip> clip, const std::string& title);    // he watches one first, if there is any
    bool Upload(Shared<DeviceClip> clip, const std::string& title);
    void CancelUpload();
    void FinishUpload();    // at once
    bool Uploading() const { return uploadClip != nullptr; }
    float UploadProgress() const { return uploadProgress; }
    bool UploadJustCompleted() const { return clock.Unscaled() < uploadSuccessUntil; }
    void DeleteClip(const Shared<DeviceClip>& clip);

    void Dial(const std::string& number);
    void Call(const std::string& name);
    void EndCall();
    void MuteCall() { microphoneMuted = !microphoneMuted; }
    bool Calling() const { return !callName.empty(); }
    const std::string& CallName() const { return callName; }
    const char* CallStatus() const;
    int CallSeconds() const;
    bool MicrophoneMuted() const { return microphoneMuted; }
    bool CheckingCode() const { return check.has_value(); }
    void DropCodeCheck() { check.reset(); }
    void SaveContact(const std::string& name, const std::string& number);

    void TransferCoins(const std::string& contact, std::int32_t amount);
    void ClaimEarnings();
    bool SaveSettings();       // false: the player was told why not
    void SettingsChanged();    // a switch was turned: it counts at once, and is saved

    std::string RoadsideVehicleName() const;
    bool RoadsideIsBike() const { return roadside && roadside->RoadsideIsBike(); }
    bool GarageTowCredit() const { return roadside && wallet && wallet->data.garageAdCredit; }
    bool GarageAdAvailable() const { return roadside && wallet && !wallet->data.garageAdUsed; }
    void RequestRoadside(bool toGarage);
    void RequestFuelTow();
    void WatchGarageTow();

protected:
    // for those who hold it, draw and sound
    using Return = std::function<bool()>;
    virtual Return Bookmark() { return {}; }      // for `Back`, of what the present page shows: see device_page.h
    virtual void Turned(const std::string&) {}    // from that app to the present one
    virtual void Redraw() {}
    virtual void UploadChanged() {}    // by itself, whatever he does meanwhile
    virtual void Uploaded() {}
    virtual bool Writes() const { return false; }    // he does, and wants to go on
    virtual void AfterAd(const char*, const char*, std::function<void()> then) { then(); }    // reward, placement
    virtual void Ring() {}

    const Engine::Clocks& clock;
    DeviceLibrary& library;

private:
    struct Visit {
        std::string app;
        Return again;
    };
    struct CodeCheck {
        std::string code;
        Engine::Net::Request request;
    };

    void StepUpload();
    void StepCall();
    void StepCode();
    bool CanPublish(const Shared<DeviceClip>& clip, const std::string& title) const;
    double Connected() const;    // seconds; below 0 while it rings
    void DialVehicleCode(const std::string& code);
    void CodeChecked(const std::string& code, const VehicleCodeServer::Result& result);
    void Deliver(const Town::VehicleDelivery::Answer& answer);

    VehicleCodeServer& codes;

    std::string currentApp = "Home";
    std::vector<Visit> history;    // since he was at home
    std::vector<std::string> recentApps;
    std::string toast;
    double toastUntil = 0;

    Shared<DeviceClip> uploadClip;
    std::string uploadTitle;
    double uploadStarted = 0, uploadSuccessUntil = 0;
    float uploadProgress = 0;

    std::string callName;
    double callStarted = 0, nextRing = 0;
    bool microphoneMuted = false;
    std::optional<CodeCheck> check;
};

}
