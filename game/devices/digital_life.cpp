#include "game/devices/digital_life.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "game/base/advertisements.h"
#include "game/character/third_person_motor.h"
#include "game/devices/creator/drone_flight.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/creator/upload_notice.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/shell/device_page.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Devices {

using namespace Engine;
using Character::Busy;
using Character::PhoneMode;

COMPONENT(DigitalLife)

namespace {

constexpr std::int32_t FirstCoins = 25000;    // where there is no town
constexpr int ToneRate = 22050;
constexpr float RingShare = 0.24f, NoticeShare = 0.5f;    // of the phone's volume
constexpr Busy Errand = Busy::Shop | Busy::Repair | Busy::Recovery | Busy::Activity;

}

/// The phone's state, as a hand knows it that raises and lowers the phone.
class DigitalLife::Held final : public DeviceState {
public:
    explicit Held(DigitalLife& life) : DeviceState(life.Clock(), *life.library, *life.codes), life(life) {}

    void OpenApp(std::string app, bool remember) override
    {
        if (life.tripod && life.tripod->Busy()) return;
        const bool shade = app == "Quick" || app == "Notifications";
        if (shade && !life.LaptopOpen()) return life.shell->shade.Open(app == "Quick");
        if (life.shell) life.shell->shade.Reset();
        DeviceState::OpenApp(std::move(app), remember);
    }
    void Back() override
    {
        if (life.shell->shade.IsOpen()) life.shell->shade.Dismiss();
        else if (!life.shell->Back()) DeviceState::Back();
    }
    void ClosePhone() override
    {
        if (life.tripod && life.tripod->Busy()) return;
        life.Close();
        DeviceState::ClosePhone();
    }

private:
    Return Bookmark() override
    {
        DevicePage* const page = life.shell ? life.shell->PageOf(CurrentApp()) : nullptr;
        return page ? page->Bookmark() : Return();
    }
    void Turned(const std::string&) override { life.Turn(); }
    void Redraw() override
    {
        if (life.shell) life.shell->Render();
    }
    void UploadChanged() override { life.shell->UploadChanged(); }
    bool Writes() const override { return life.Typing(); }
    void Uploaded() override
    {
        UploadNotice::Show(*life.shell);
        life.speaker->PlayOnce(Load<Audio::Clip>("sounds/phone/notification"), NoticeShare * library.data.volume);
    }
    void AfterAd(const char* reward, const char* placement, std::function<void()> then) override
    {
        const auto go = [life = Ref(life), then] {
            if (life) then();
        };
        Ads::Earn(life.world, {reward, placement, [] { return true; }, go, go});
    }
    void Ring() override { life.speaker->PlayOnce(life.ring, RingShare * library.data.volume); }

    DigitalLife& life;
};

DigitalLife::DigitalLife() = default;
DigitalLife::~DigitalLife()
{
    if (camera) camera->library = nullptr;
}

void DigitalLife::Started()
{
    auto* store = world.Made<Preferences>();
    if (!player || !phone || !art) Log::Error("Digital life references missing", &object);
    if (!player || !phone || !art || !store) return SetEnabled(false);    // without a store nobody plays
    controls = player->object.Get<Character::PlayerControls>();
    speaker = object.Add<Audio::Sound>();
    speaker->placed = 0;
    click = Asset(Tone(800, 0.035f));
    ring = Asset(Tone(440, 0.45f));

    const auto& device = Platform::Device::Of(world);
    library.emplace(device.dataFolder + "/" + DeviceLibrary::Folder);
    damage = library->error;
    codes.emplace(*store, VehicleCodeServer::Endpoint(*store, device.development));
    state = std::make_unique<Held>(*this);
    clips.emplace(*state, *library);
    internet = object.Add<DeviceWebBrowser>();
    FindTown(*store);
    shell = std::make_unique<DeviceShell>(*this);
    Enabled();

    auto& moment = Character::Moment::Of(world);
    moment.Ask(*this, Busy::Phone, [this] { return PhoneOpen(); });
    moment.Ask(*this, Busy::Laptop, [this] { return LaptopOpen(); });
    WatchPose();
}

void DigitalLife::FindTown(Preferences& store)
{
    auto* town = world.First<Town::CityCommerce>();
    if (!town) ownWallet.emplace(store, Town::CityWallet::DefaultKey, FirstCoins);
    state->wallet = town ? town->Wallet() : &*ownWallet;
    state->delivery = world.First<Town::VehicleDelivery>();
    state->roadside = world.First<Town::RoadsideHelp>();
    errands = world.First<Town::Errands>();
    tripod = world.First<TripodCameraExperiment>();
    drone = world.First<DroneFlight>();
    camera = world.First<VlogCamera>();
    if (!camera) return;
    camera->library = &*library;
    camera->Message.Add<&DigitalLife::Notify>(*this);
}

void DigitalLife::Enabled()
{
    if (!state) return;
    keys.emplace(phone, &Character::PhonePerformance::readKeyboard, false);
    internet->SetEnabled(true);
    shell->Show(true);
}

void DigitalLife::Disabled()
{
    if (!state) return;
    shell->Show(false);
    if (tripod) tripod->ResetMount();
    state->DropCodeCheck();
    state->EndCall();
    if (PhoneOpen()) state->ClosePhone();
    LeaveLaptop();
    internet->SetEnabled(false);
    Keep();
    keys.reset();
}

bool DigitalLife::PhoneOpen() const { return phone && phone->Mode() != PhoneMode::Hidden && !LaptopOpen(); }

bool DigitalLife::Typing() const
{
    const Ui::Control* at = Ui::Screens::Of(world).focus.On();
    if (!PhoneOpen() && !LaptopOpen()) return false;
    return (at && at->Writes()) || internet->InputFocused();
}

bool DigitalLife::Recording() const { return camera && camera->Recording(); }

bool DigitalLife::MayOpenPhone() const
{
    const auto& moment = Character::Moment::Of(world);
    const bool free = player->IsEnabled() || moment.Is(Busy::Driving);
    return free && controls->readDevices && !moment.Is(Errand | Busy::Loading);
}

void DigitalLife::TogglePhone()
{
    if (!state) return;
    if (PhoneOpen()) return state->ClosePhone();
    if (!MayOpenPhone()) return;
    controls->ResetInput();
    state->Home();
    if (tripod && tripod->Mounted()) state->OpenApp("Camera", false);
}

void DigitalLife::ClosePhone()
{
    if (PhoneOpen()) state->ClosePhone();
}

std::optional<float> DigitalLife::PhoneLeftEdge() const { return PhoneOpen() ? shell->PhoneLeftEdge() : std::nullopt; }

void DigitalLife::KeepLeftOf(std::optional<float> panel)
{
    if (shell) shell->panelLeft = panel;
}

bool DigitalLife::OffersBelow() const { return shell && shell->OffersBelow(); }

bool DigitalLife::SuspendFirecrackersPhone()
{
    if (!PhoneOpen() || App() != DeviceState::FestivalApp) return false;
    shell->shade.Reset();
    Hide();
    shell->Render();
    return true;
}

bool DigitalLife::ResumeFirecrackersPhone()
{
    constexpr Busy Elsewhere = Errand | Character::AnyDevice | Busy::Driving | Busy::Settings | Busy::Advertisement;
    if (App() != DeviceState::FestivalApp || !MayOpenPhone() || Character::Moment::Of(world).Is(Elsewhere))
        return false;
    controls->ResetInput();
    phone->SetMode(PhoneMode::UsePhone);
    lastMode = PhoneMode::UsePhone;
    shell->Render();
    return true;
}

bool DigitalLife::MayUseLaptop() const
{
    return laptop && !PhoneOpen() && !LaptopOpen() && player->IsEnabled() && MayOpenPhone() &&
           !Character::Moment::Of(world).Is(Busy::Talk) && laptop->Nearby(player->object);
}

void DigitalLife::UseLaptop()
{
    if (!state || !MayUseLaptop() || !laptop->Enter(*player)) return;
    atLaptop = true;
    shell->desktop.Show(true);
    state->Home();
}

void DigitalLife::LeaveLaptop()
{
    if (laptop) laptop->Exit();
    if (!std::exchange(atLaptop, false)) return;
    shell->desktop.Show(false);
    state->ClosePhone();
}

/// Others may have made him get up.
void DigitalLife::WatchLaptop()
{
    if (atLaptop && !LaptopOpen()) LeaveLaptop();
    if (!MayUseLaptop()) return;
    const float distance = Distance(player->object.Position(), laptop->seat->Position());
    if (Character::Moment::Of(world).Offers(*laptop, distance)) UseLaptop();
}

bool DigitalLife::OpenAt(const char* app)
{
    if (!PhoneOpen()) TogglePhone();
    if (PhoneOpen()) state->OpenApp(app, true);
    return PhoneOpen() && App() == app;
}

void DigitalLife::Frame()
{
    if (!state) return;
    const auto& moment = Character::Moment::Of(world);
    if (!damage.empty() && !moment.Is(Busy::Loading)) Notify(std::exchange(damage, ""));
    if (!moment.Is(Busy::Advertisement)) {
        TakeKeys();
        WatchPose();
        WatchLaptop();
        internet->SetState(library->data.Online(), shell->InternetCovered() || !(PhoneOpen() || LaptopOpen()));
        HoldStill();
        state->Frame();
        clips->Frame(Clock().UnscaledDelta());
    }
    shell->Frame();
}

void DigitalLife::TakeKeys()
{
    auto& input = world.Use<Input>();
    if (Typing()) {
        if (input.Take(Key::Escape) || input.Take(Key::PadEast)) Ui::Screens::Of(world).focus.Set(nullptr);
        return;
    }
    if (LaptopOpen()) {
        if (input.Take(Key::V) || input.Take(Key::PadLookStick)) shell->desktop.TurnView();
        if ((input.Take(Key::Escape) || input.Take(Key::PadEast)) && !shell->Back()) LeaveLaptop();
        return;
    }
    if (input.Take(Key::P)) TogglePhone();
    if (input.Take(Key::C)) OpenCamera();
    if (!PhoneOpen() || !(input.Take(Key::Escape) || input.Take(Key::PadEast))) return;
    const bool atHome = App() == "Home" || App() == "Lock";
    if (atHome && !shell->shade.IsOpen()) state->ClosePhone();
    else state->Back();
}

/// Scenes, stands and others raise and lower it too.
void DigitalLife::WatchPose()
{
    const PhoneMode now = phone->Mode();
    if (now == lastMode || LaptopOpen()) return;
    const PhoneMode before = std::exchange(lastMode, now);
    if (now == PhoneMode::Hidden) return state->ClosePhone();
    controls->ResetInput();
    const bool films = App() == "Camera" || App() == "Drone";    // and has turned to another lens, or stopped
    if (before != PhoneMode::Hidden && films) return shell->Render();
    state->OpenApp(now == PhoneMode::UsePhone ? "Home" : "Camera", now == PhoneMode::UsePhone);
    phone->SetMode(now);
    lastMode = now;
}

void DigitalLife::Turn()
{
    if (App() != "Player" && App() != "Watch") clips->Stop();
    if (!phone || LaptopOpen()) return;    // none: the world ends
    if (drone && App() != "Drone") drone->Stow();
    const bool films = state->CurrentApp() == "Camera";
    phone->SetMode(films ? PhoneMode::SelfieVideo : PhoneMode::UsePhone);
    if (camera) films ? camera->Open(true) : camera->Close();
    lastMode = phone->Mode();
}

void DigitalLife::Close()
{
    state->EndCall();
    clips->Stop();
    if (drone) drone->Stow();
    if (camera) camera->Close();
    shell->shade.Reset();
    Hide();
}

void DigitalLife::Hide()
{
    phone->SetMode(PhoneMode::Hidden);
    lastMode = PhoneMode::Hidden;
    controls->ResetInput();
    Ui::Screens::Of(world).focus.Set(nullptr);
    HoldStill();
}

/// Letters neither walk nor steer, and who types in a vehicle stands.
void DigitalLife::HoldStill()
{
    const bool types = Typing();
    if (types && !still) still.emplace(*controls, Character::TakenOver::Input);
    if (!types) still.reset();

    Vehicles::CityVehicle* driven = types && errands ? errands->DrivingVehicle() : nullptr;
    if (braked.Get() == driven) return;
    brake.reset();
    if (driven) brake.emplace(*driven, "typing");
    braked = driven;
}

/// He may not come back, and has paid for the upload with an ad.
void DigitalLife::Paused(bool inBackground)
{
    if (!inBackground || !state) return;
    state->FinishUpload();
    Keep();
}

void DigitalLife::Keep()
{
    if (!state) return;
    state->Creator.Flush(false);
    if (camera) camera->StopRecording();
    library->Save();
}

void DigitalLife::ClickSound() { speaker->PlayOnce(click, library->data.volume); }

Audio::Clip DigitalLife::Tone(float hertz, float seconds)
{
    constexpr float Peak = 0.3f, Attack = 1 / 100.f, Release = 1 / 70.f;
    std::vector<float> samples(std::size_t(seconds * ToneRate));
    for (std::size_t i = 0; i < samples.size(); i++) {
        const float t = float(i) / ToneRate;
        const float loudness = std::min({1.f, t / Attack, (seconds - t) / Release});
        samples[i] = Peak * loudness * std::sin(2 * std::numbers::pi_v<float> * hertz * t);
    }
    return Audio::Clip("Device tone", ToneRate, 1, samples);
}

}
