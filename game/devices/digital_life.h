#pragma once

#include "engine/audio/sound.h"
#include "game/base/phone_notices.h"
#include "game/character/laptop_station.h"
#include "game/character/moment.h"
#include "game/character/phone_performance.h"
#include "game/devices/clip_player.h"
#include "game/devices/device_state.h"
#include "game/devices/device_web_browser.h"
#include "game/town/phone_in_car.h"
#include "game/ui/device_art.h"
#include "game/vehicles/brake_hold.h"

namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Town {
class Errands;
}

namespace KelboGame::Devices {

class DeviceShell;
class DroneFlight;
class TripodCameraExperiment;
class VlogCamera;

/// Tavren's phone and his laptop: which of them he uses, what his other devices and hands do meanwhile, and all that
/// they keep.
class DigitalLife final : public Engine::Component, public PhoneNotices, public Town::PhoneInCar {
public:
    // set in the scene
    Engine::Ref<Character::ThirdPersonMotor> player;
    Engine::Ref<Character::PhonePerformance> phone;
    Engine::Ref<DeviceArt> art;
    Engine::Ref<Character::LaptopStation> laptop;    // none: there is only the phone

    bool Ready() const override { return state != nullptr; }    // else there is none of what follows
    DeviceState& State() { return *state; }
    DeviceLibrary& Library() { return *library; }
    ClipPlayer& Clips() { return *clips; }
    VlogCamera* Camera() const { return camera.Get(); }                // none in scenes without one
    TripodCameraExperiment* Tripod() const { return tripod.Get(); }    // the same
    DroneFlight* Drone() const { return drone.Get(); }
    DeviceShell& Shell() { return *shell; }
    DeviceWebBrowser& Internet() { return *internet; }
    void Notify(const std::string& text) override
    {
        if (state) state->Notify(text);
    }

    std::string App() const { return state ? state->CurrentApp() : ""; }
    std::string Toast() const { return state ? state->Toast() : ""; }
    bool PhoneOpen() const;
    bool MayOpenPhone() const;    // nothing else has the player
    bool Typing() const;          // into one of them
    bool Recording() const;
    void TogglePhone() override;
    void ClosePhone() override;
    std::optional<float> PhoneLeftEdge() const override;
    void KeepLeftOf(std::optional<float> panel) override;
    bool OffersBelow() const override;
    bool SuspendFirecrackersPhone() override;
    bool ResumeFirecrackersPhone() override;
    bool CallsForHelp() const override { return PhoneOpen() && App() == "Roadside"; }
    bool OpenForHelp() override { return OpenAt("Roadside"); }
    void OpenCamera() { OpenAt("Camera"); }

    bool LaptopOpen() const { return laptop && laptop->Occupied(); }
    bool MayUseLaptop() const;    // he stands before it and has time
    void UseLaptop();
    void LeaveLaptop();
    void ClickSound();

    static Engine::Audio::Clip Tone(float hertz, float seconds);

    DigitalLife();
    ~DigitalLife() override;
    static constexpr int Order = -50;
    static constexpr bool OnePerObject = true;
    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Paused(bool inBackground) override;
    void Quitting() override { Paused(true); }
    void Disabled() override;

private:
    class Held;
    bool OpenAt(const char* app);    // the phone
    void FindTown(Engine::Preferences& store);
    void TakeKeys();
    void WatchPose();
    void WatchLaptop();
    void HoldStill();
    void Turn();    // to another app
    void Close();
    void Hide();    // the phone, whatever it shows
    void Keep();

    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Town::Errands> errands;
    Engine::Ref<VlogCamera> camera;
    Engine::Ref<TripodCameraExperiment> tripod;
    Engine::Ref<DroneFlight> drone;
    Engine::Ref<DeviceWebBrowser> internet;
    Engine::Ref<Engine::Audio::Sound> speaker;
    Engine::Asset<Engine::Audio::Clip> click, ring;

    std::optional<DeviceLibrary> library;
    std::string damage;    // of it, that he is told about once he sees something
    std::optional<VehicleCodeServer> codes;
    std::optional<Town::CityWallet> ownWallet;    // where there is no town
    std::unique_ptr<DeviceState> state;
    std::optional<ClipPlayer> clips;
    std::unique_ptr<DeviceShell> shell;

    Character::PhoneMode lastMode = Character::PhoneMode::Hidden;
    bool atLaptop = false;
    std::optional<Character::TakenOver> still;    // while he types
    std::optional<Vehicles::BrakeHold> brake;     // so that nobody types and drives
    Engine::Ref<Vehicles::CityVehicle> braked;
    std::optional<Engine::Restore<bool>> keys;    // of the pose, which has them where there is no phone to use

public:
    FIELDS(DigitalLife, player, phone, art, laptop, Ready, PhoneOpen, LaptopOpen, App, Toast, Typing)
};

}
