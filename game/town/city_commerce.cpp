#include "game/town/city_commerce.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/moment.h"
#include "game/character/touch_disc.h"
#include "game/town/coming_ground.h"
#include "game/town/phone_in_car.h"
#include "game/ui/layers.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;

COMPONENT(CityCommerce)

namespace {

constexpr double BetweenSaves = 20, FeedbackLasts = 1.5;    // seconds
constexpr Busy Elsewhere =
    Busy::Loading | Busy::Stopped | Busy::Advertisement | Busy::Talk | Busy::PetTalk | Character::AnyDevice;

}

/// Phone and wardrobe look for the wallet when they start.
void CityCommerce::Created()
{
    if (auto* store = world.Made<Preferences>()) wallet.emplace(*store, saveKey, FirstCoins);
}

void CityCommerce::Started()
{
    if (!player) {
        Log::Error("The town finds nobody who could pay or drive", &object);
        return SetEnabled(false);
    }
    controls = player->object.Get<Character::PlayerControls>();
    capsule = player->object.Get<Physics::Walker>();
    orbit = player->orbit;
    phone = world.First<PhoneInCar>();
    ground = world.First<ComingGround>();
    Moment::Of(world).Ask(*this, Busy::Driving, [this] { return drive.has_value(); });
    BuildScreen();
    DressPlayer();
    RestoreVehicles();
}

void CityCommerce::BuildScreen()
{
    screen = world.Create("City commerce UI", &object).Add<Ui::Canvas>();
    screen->order = Layer::Town;
    Ui::Box& safe = screen->box.New("Safe area").Fill();
    safe.Add<Character::TouchSafeArea>();
    prompt.Build(safe, [this] {
        if (drive) TryExitVehicle();
        else if (Vehicle* vehicle = NearestVehicle()) TryEnterVehicle(*vehicle);
    });
}

void CityCommerce::Frame()
{
    const Moment& moment = Moment::Of(world);
    if (moment.Is(Busy::Activity | Busy::Map | Busy::Recovery)) return prompt.Hide();
    KeepSaving();
    if (drive && !(drive->vehicle && drive->vehicle->Live())) return EndDrive(drive->entry);
    if (drive) OfferToLeave();
    else OfferWhatIsNear();
}

void CityCommerce::OfferWhatIsNear()
{
    Moment& moment = Moment::Of(world);
    Vehicle* vehicle = controls->readDevices && player->Live() && !moment.Is(Elsewhere) ? NearestVehicle() : nullptr;
    if (Clock().Unscaled() < feedbackUntil) prompt.Show(feedback, "info", false);
    else if (!vehicle) return prompt.Hide();
    else if (NeedsPass(*vehicle)) prompt.Show("Unlock driving\n" + vehicle->DisplayName(), "play", false);
    else prompt.Show("Drive " + vehicle->DisplayName(), "car-door", false);
    if (vehicle && moment.Offers(*this, Distance(player->object.Position(), vehicle->object.Position())))
        TryEnterVehicle(*vehicle);
}

/// The button for it belongs to the driving controls.
void CityCommerce::OfferToLeave()
{
    if (Clock().Unscaled() < feedbackUntil) prompt.Show(feedback, "info", true);
    else prompt.Hide();
    if (!drive->pose) player->object.SetPosition(drive->vehicle->object.Position());    // where the world looks for him
    if (controls->readDevices && Moment::Of(world).Offers(*this, 0)) TryExitVehicle();
}

void CityCommerce::Feedback(std::string_view message)
{
    feedback = message;
    feedbackUntil = Clock().Unscaled() + FeedbackLasts;
}

void CityCommerce::KeepSaving()
{
    if (!drive || Clock().Unscaled() < nextSave) return;
    nextSave = Clock().Unscaled() + BetweenSaves;
    Save();
}

void CityCommerce::Enabled()
{
    if (screen) screen->object.SetActive(true);
}

void CityCommerce::Disabled()
{
    if (drive) {
        Save();
        EndDrive(drive->entry);
    }
    if (screen) screen->object.SetActive(false);
}

void CityCommerce::Paused(bool on)
{
    if (on) Save();
}

void CityCommerce::Quitting() { Save(); }

}
